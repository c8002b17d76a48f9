#pragma once

#include <optional>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class AttackableObject;
class CanvasGroup;
class Image;
class MeleeEnemy;

// The ring over an enemy that is about to shoot, which a tap blocks; or over one that offers a duel, which a tap
// begins. Its owner takes it from the HUD, starts it, calls UpdateState in every frame, and lets go with
// OnThreatEliminated. Until then it is the owner's, even after it has faded and hidden itself.
class HUDThreatIndicator final : public ZRPoolable {
public:
    static constexpr float k_fHoldTime = 0.5f;  // seconds after the shot in which a tap still blocks it

    static void Describe(Fields<HUDThreatIndicator>& f);
    static const std::vector<Ref<HUDThreatIndicator>>& ActiveInstances();  // out of the pool, the oldest first
    static void OnAttackReachedPlayerShield(int npcAttackID);              // too late to block that one

    void OnThreatStart(int npcAttackID, float duration);
    void OnMeleeIndicatorStart(AttackableObject* attackable, MeleeEnemy* meleeEnemy);
    void UpdateState(Vec3 worldPos, float normalisedTimer);  // the timer runs from 1 down to 0
    // The shot is fired, or the offer has lapsed. That also releases an offer that was not tapped: forget it then.
    void OnThreatEnded();
    void OnForceMelee() { m_life.meleeHold = false; }
    void OnThreatEliminated();

    bool AcceptsTap() const;
    bool ThreatBlocked();  // a tap; whether it was taken
    void TogglePulsing(bool pulsing);

    bool IsMelee() const { return m_IsMelee; }
    bool IsStillBlockable() const { return !m_life.blocked && !m_life.missed; }
    bool HasJustEnded() const;  // a tap may still be meant for it
    bool IsRunningOrHolding() const { return m_life.threatActive || m_life.holdTimer > 0; }
    bool ShouldMeleeNow() const { return m_life.timer <= 0; }
    float GetTimerValue() const { return m_life.timer; }
    int GetAttackableObjectUID() const { return m_life.npcAttackID; }
    Vec3 GetScreenPos() const;  // pixels, and the depth

    void OnCreated() override;
    void OnAllocFromPool() override;
    void OnReturnToPool() override;
    void OnEnabled() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;
    void OnDestroyed() override;

private:
    struct Life {
        Vec3 worldPos;
        std::optional<Vec2> aside;  // canvas units from there; none until it has found room
        float timer = 1;
        float rate = 1;       // of the timer, per second
        float holdTimer = 0;  // seconds
        float fade = 0;
        float firePulseTimer = 1;  // falls to 0 once the timer has
        bool threatActive = false;
        bool blocked = false;
        bool missed = false;
        bool canDespawn = false;
        bool meleeHold = false;    // the timer moves only when the owner moves it
        float shownFor = 0;        // real seconds since it came up
        double lateTapsUntil = 0;  // unscaled time; moves on for as long as it takes taps
        int npcAttackID = 0;       // 0 for an offer
        Ref<MeleeEnemy> meleeEnemy;
        Ref<AttackableObject> attackable;
        bool pulsing = false;
        float pulseTimer = 0;
    };

    void Start();
    Vec2 CanvasPos() const;
    Vec2 FindRoom() const;
    float RoomAt(Vec2 canvasPos) const;
    void Release();
    bool IsFadingOut() const;
    void UpdateFade(float dt);
    void UpdateVisuals(float dt);
    void ScaleRing();

    bool m_IsMelee = false;
    Ref<Image> m_Ring, m_RingShadow;
    Ref<Image> m_RingPulse, m_IconPulse;  // they blink three times in a countdown
    Ref<SceneObject> m_IconParent;
    std::vector<Ref<Image>> m_aChevrons;
    std::vector<Ref<SceneObject>> m_aChevronRotations;  // four
    Curve m_PulseCurve;                                 // its scale over one second, while a tutorial points at it

    Ref<CanvasGroup> m_CanvasGroup;
    Life m_life;
};
