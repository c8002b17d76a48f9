#pragma once

#include "engine/scene/Component.h"

// Whether the device has any network, asked once a second of game time. It does not say that a server answers.
class ZRInternet final : public Component {
public:
    static constexpr float conTestPeriod = 1;  // seconds

    static void Describe(Fields<ZRInternet>& f);

    static bool IsConnected();   // the last answer; the first call makes the component
    static bool IsConnected_();  // asks the device now

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Poll();

    static inline Ref<ZRInternet> instance;

    bool isConnected_flag = false;
    float timer = 0;  // seconds since the last poll
};
