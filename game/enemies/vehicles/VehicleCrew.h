#pragma once

#include <string>

#include "engine/scene/Component.h"

class AttackableObject;
class ZRKeyframeAnim;

// A figure that rides on a vehicle and cannot be hit by itself. It plays one clip, and is gone when the vehicle dies.
class VehicleCrew final : public Component {
public:
    static void Describe(Fields<VehicleCrew>& f);

    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    void Show(bool alive);

    Ref<AttackableObject> ParentObject;
    Ref<ZRKeyframeAnim> KeyframeAnimator;
    std::string AnimID;

    bool m_bAlive = false;
};
