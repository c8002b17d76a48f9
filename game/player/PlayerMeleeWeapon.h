#pragma once

#include "engine/scene/Component.h"
#include "game/player/melee/ScrollingBlade.h"

class Animator;
class ClipPlayer;
class ParticleEmitter;
class Renderer;
struct WeaponWargearAttachData;

// The blade or fist on a knight's left arm, which is drawn for a duel and sheathed after it.
class PlayerMeleeWeapon final : public Component {
public:
    static void Describe(Fields<PlayerMeleeWeapon>& f);

    void SetActive(bool enable, float delay);  // drawn or sheathed, after so many seconds; the latest call holds
    bool IsDrawn() const { return m_weaponActive; }

    // A fist's fingers are moved by the duel's clips, and otherwise by its own Animator. A blade has neither.
    void SwitchToLegacyAnimMode() { HandFistToDuel(true); }
    void SwitchToAnimatorMode() { HandFistToDuel(false); }
    bool IsPowerFist() const { return m_PowerFistAnimation != nullptr; }
    ClipPlayer* GetPowerFistAnimationComponent() const { return m_PowerFistAnimation; }
    Animator* GetPowerFistAnimatorComponent() const { return m_PowerFistAnimator; }

    void OnAttach(const WeaponWargearAttachData& data);

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void HandFistToDuel(bool inDuel);

    Ref<SceneObject> m_InactiveObject, m_ActiveObject;
    Ref<ParticleEmitter> m_ExhaustSmoke;
    Ref<Renderer> m_UVScrollingBlade;
    float m_UVScrollRate = 2;  // texture lengths per second
    Ref<ClipPlayer> m_PowerFistAnimation;
    Ref<Animator> m_PowerFistAnimator;

    bool m_weaponActive = false;
    ScrollingBlade m_vUVScroll;
    bool m_delayedToggleState = false;
    float m_delayTimer = 0;  // seconds; 0 when no change is waiting
};
