#pragma once

#include "engine/scene/Component.h"

class ZRTweener;

// Says that a checkpoint was reached. It comes and goes by the tweener on its object.
class HUDCheckpointNotification final : public Component {
public:
    static constexpr float c_fDeactivateTime = 2;  // seconds

    static void Describe(Fields<HUDCheckpointNotification>& f);

    void Show();

    void OnLoaded() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

private:
    Ref<ZRTweener> m_Tweener;
    float m_fDeactivateTimer = 0;
};
