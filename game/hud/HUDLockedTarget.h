#pragma once

#include "game/foundation/runtime/ZRPoolable.h"

class AttackableObjectReference;
class CanvasGroup;
class TextLabel;

// The carapace weapon's mark on a unit that it has locked. It stays until the weapon releases it.
class HUDLockedTarget final : public ZRPoolable {
public:
    static void Describe(Fields<HUDLockedTarget>& f);

    void Init(std::shared_ptr<AttackableObjectReference> target);
    void Pulse(int numLocks);  // for a further lock on the same unit
    void Release();

    void OnLateFrame(float dt) override;

private:
    Ref<SceneObject> ScaleNode;
    Ref<CanvasGroup> Group;
    Ref<TextLabel> LockCounter;

    std::shared_ptr<AttackableObjectReference> m_AtkRef;
    float m_fFade = 0;
    float m_fPulse = 0;
};
