#pragma once

#include <limits>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;

// A flash by which to time an event against a recording. It is switched off: it destroys its object at once.
class UIDebugEventFlash final : public Component {
public:
    static void Describe(Fields<UIDebugEventFlash>& f);
    static void TriggerNow() {}

    void TriggerNow_();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<Image> m_image;
    float m_flashDuration = 1;  // real seconds
    Color m_mainColor = {0, 1, 0, 1};

    bool m_visible = false;
    bool m_isWhite = false;
    double m_timeStarted = std::numeric_limits<float>::lowest();
};
