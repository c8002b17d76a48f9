/*
 * Times a clip against a weapon's shot. BeginAttack sets one countdown for each,
 * CountDownToClipAndShot runs them down to the animator's trigger and to Fire, and
 * Update_BehaviourState derives the state of the whole from the two parts. Derived classes decide
 * when these are called and what the end of a burst does.
 */
#include "game/enemies/BehaviourHandlerAnimatedAttack.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"

void BehaviourHandlerAnimatedAttack::Describe(Fields<BehaviourHandlerAnimatedAttack>& f) {
    f.Base<BehaviourHandlerAttack>();
    FIELD(AnimTrigger);
    FIELD(WeaponDelay);
    FIELD(StopWhenAttack);
}

void BehaviourHandlerAnimatedAttack::Init() {
    AnimatedAttackLife::operator=({});
    m_MovementBehaviour = Object().Get<BehaviourHandlerWaypointMovement>();
    if (Weapon) m_burst = Weapon->OnBurstFired.Listen([this] { OnShootBurst(); });
    BehaviourHandlerAttack::Init();
}

void BehaviourHandlerAnimatedAttack::UnInit() {
    BehaviourHandlerAttack::UnInit();
    AnimatedAttackLife::operator=({});
}

void BehaviourHandlerAnimatedAttack::BeginAttack() {
    // Whichever takes longer to reach the shot, the warning or the clip, starts now.
    const float warning = Weapon->UseThreatIndicator ? Weapon->WarningSeconds() : 0;
    // With a warning of 2 s and a WeaponDelay of 0.5, the weapon starts at once and the clip after
    // 1.5 s. With 0.5 and 2, the clip starts at once and the weapon after 1.5 s. Either way the
    // shot comes at 2 s.
    m_fAnimDelayTimer = std::max(warning - WeaponDelay, 0.f);
    m_fWeaponDelayTimer = std::max(WeaponDelay - warning, 0.f);
    m_eWeaponState = EWeaponState::PreparingShooting;
    m_eBehaviourState = EBehaviourState::Attacking;
    m_eAnimState = EAnimState::PrepareAnimation;
    OnBeginAttack();
}

void BehaviourHandlerAnimatedAttack::CountDownToClipAndShot(float dt) {
    if (m_eAnimState == EAnimState::PrepareAnimation && (m_fAnimDelayTimer -= dt) <= 0) {
        if (!m_Attackable->IsDead() && !AnimTrigger.empty() && m_Animator) {
            OnBeginAttackAnim();
        } else {
            // With no clip to play, its side counts as over, so that the attack does not wait for
            // an end that nothing would report.
            m_eAnimState = EAnimState::Idle;
        }
    }
    if (m_eWeaponState == EWeaponState::PreparingShooting && (m_fWeaponDelayTimer -= dt) <= 0) {
        // Set before Fire, so that a state set by OnShootBurst during that call would not be
        // overwritten.
        m_eWeaponState = EWeaponState::Active;
        Weapon->Fire();
    }
}

void BehaviourHandlerAnimatedAttack::OnBeginAttackAnim() {
    m_Animator->SetTrigger(AnimTrigger);
    m_eAnimState = EAnimState::Active;
}

void BehaviourHandlerAnimatedAttack::Update_BehaviourState() {
    const bool animating = m_eAnimState == EAnimState::Active, shooting = m_eWeaponState == EWeaponState::Active;
    if (animating && shooting) {
        m_eBehaviourState = EBehaviourState::Attacking;
    } else if (!animating && !shooting && HasBurstsLeft()) {
        m_eBehaviourState = EBehaviourState::PreparingAttack;
    } else {
        // This includes the wait while just one of clip and weapon is still active. The two
        // preparing states count as not active.
        m_eBehaviourState = EBehaviourState::Inactive;
    }
}

void BehaviourHandlerAnimatedAttack::OnFinishShooting() {
    BehaviourHandlerAttack::OnFinishShooting();
    m_eWeaponState = EWeaponState::Idle;
    m_eBehaviourState = EBehaviourState::Inactive;
    DriveOn(m_MovementBehaviour, StopWhenAttack);
}
