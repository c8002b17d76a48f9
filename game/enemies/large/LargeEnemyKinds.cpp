/*
 * Gives some large enemies behaviour on top of AttackableLargeEnemy: a skull that regrows after
 * each shot, a fall to the ground on death, and the killing of spawned units. The overrides call
 * the base method first and then add their own part. A separate saw component reads its owner's
 * duel state every late frame and spins up or down to match.
 */
#include "game/enemies/large/LargeEnemyKinds.h"

#include "engine/audio/SoundSource.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/enemies/BehaviourHandlerTankFaceTargetAttack.h"
#include "game/enemies/large/SpecialMovementHandlers.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/presentation/audio/ZRAudio.h"

namespace large_enemy_kinds {

constexpr Vec3 kSkullStart{0.1f, 0, 0};
constexpr float kSkullDelay = 2;        // seconds
constexpr float kSawSpinUpRate = 0.5f;  // of its full speed, per second

}  // namespace large_enemy_kinds

void AttackableAshcolossus::Describe(Fields<AttackableAshcolossus>& f) {
    f.Base<AttackableLargeEnemy>();
    FIELD(m_weaponSkull);
    FIELD(m_weaponSkullMoveForwardSpeed);
    FIELD(m_BloodAudioID);
    FIELD(m_BloodTanks);
}

void AttackableAshcolossus::Init(bool) {
    AttackableLargeEnemy::Init(false);
    // Stops loops left from an earlier Init, which would otherwise play on beneath the new ones.
    StopBloodSounds();
    for (const SceneObject* tank : m_BloodTanks)
        if (tank && !m_BloodAudioID.empty())
            m_AudioSrcBlood.push_back(ZRAudio::Play(m_BloodAudioID, tank->Position(), 1, true, &Object()));
    if (auto* attack = Object().Get<BehaviourHandlerTankFaceTargetAttack>())
        m_shotFired = attack->OnShotFired.Listen([this] { ResetSkull(); });
}

void AttackableAshcolossus::OnReturnToPool() {
    AttackableLargeEnemy::OnReturnToPool();
    StopBloodSounds();
    m_timerToMoveSkullForward = 0;
    if (!m_weaponSkull) return;
    // The next life begins with a skull already grown and in its forward place, with no wait
    // before the first shot.
    m_weaponSkull->SetLocalPosition(large_enemy_kinds::kSkullStart + Math::kForward * c_zDistanceWeaponSkull);
    m_weaponSkull->SetActive(true);
}

void AttackableAshcolossus::StopBloodSounds() {
    // The list is emptied before the loop, so a second call finds nothing left to stop.
    for (SoundSource* source : std::exchange(m_AudioSrcBlood, {}))
        if (source) ZRAudio::StopLoopingSound(source);
}

void AttackableAshcolossus::ResetSkull() {
    m_timerToMoveSkullForward = 0;
    if (!m_weaponSkull) return;
    m_weaponSkull->SetActive(false);
    m_weaponSkull->SetLocalPosition(large_enemy_kinds::kSkullStart);
}

void AttackableAshcolossus::OnFrame(float dt) {
    AttackableLargeEnemy::OnFrame(dt);
    if (!IsRunning() || !m_weaponSkull) return;
    m_timerToMoveSkullForward += dt;
    // After a shot the skull stays hidden for 2 s, then slides 0.6 m; at the default 1 m/s it is
    // in place about 2.6 s after the shot.
    if (m_timerToMoveSkullForward <= large_enemy_kinds::kSkullDelay) return;
    m_weaponSkull->SetActive(true);
    const Vec3 place = m_weaponSkull->LocalPosition();
    // Checked before the step, so the skull can end up to one frame's movement past the limit.
    if (place.z < c_zDistanceWeaponSkull)
        m_weaponSkull->SetLocalPosition(place + Math::kForward * m_weaponSkullMoveForwardSpeed * dt);
}

void AttackablePyrewing::Describe(Fields<AttackablePyrewing>& f) { f.Base<AttackableLargeEnemy>(); }

void AttackablePyrewing::Init(bool) {
    AttackableLargeEnemy::Init(false);
    m_hoverToLand = Object().Get<BehaviourHandlerMovementHoverToLand>();
}

void AttackablePyrewing::OnKilled(const AttackInfo* attack) {
    AttackableLargeEnemy::OnKilled(attack);
    // A death without an attack causes no fall.
    if (!attack || !m_hoverToLand) return;
    // From its flying height, which is where the handler counts from even when it has already come down.
    const Vec3 from = m_hoverToLand->FlyingPosition();
    const auto ground = Physics::Raycast({from, -Math::kUp}, kEndlessRay, LayerHelper::TerrainAlignmentLayerMask());
    // Comes after the base's OnKilled, so the handler ends up enabled whatever that call did to
    // it. It is needed to carry the body down.
    m_hoverToLand->SetEnabled(true);
    m_hoverToLand->SetTargetSpeedMultiplier(0);
    m_hoverToLand->EnableMovement = false;  // or the end of a pause would send the body on its way
    // From a height of 30 over terrain at 4 the distance is 26. If the ray meets no terrain, the
    // body drops to height 0.
    m_hoverToLand->SetDistanceToGround(ground ? ground->distance : from.y);
}

void AttackableGargantuanMawbeast::Describe(Fields<AttackableGargantuanMawbeast>& f) { f.Base<AttackableLargeEnemy>(); }

void AttackableGargantuanMawbeast::OnKilled(const AttackInfo* attack) {
    AttackableLargeEnemy::OnKilled(attack);
    // The units die as if by a vehicle explosion from the environment, whatever killed the
    // carrier.
    if (auto* carrier = Object().Get<BehaviourHandlerSpawnUnits>())
        carrier->KillAllSpawnedUnits(AttackType::VehicleExplosion, AttackSource::Environment);
}

void AttackableXalvorn::Describe(Fields<AttackableXalvorn>& f) { f.Base<AttackableLargeEnemy>(); }

void GrindhulkSaw::Describe(Fields<GrindhulkSaw>& f) {
    f.Base<Component>();
    FIELD(m_largeEnemy);
    FIELD(m_disc);
    FIELD(m_blurredDisc);
    FIELD(m_idleSpinSpeed);
    FIELD(m_maxSpinSpeed);
    FIELD(m_blurSpinSpeedScale);
    FIELD(m_blurSpeedThreshold);
}

void GrindhulkSaw::OnLateFrame(float dt) {
    const bool eager = m_largeEnemy && m_largeEnemy->IsInMeleeOrMeleeable();
    // From rest, full speed takes 2 s, and the default blur threshold of 0.8 is passed after 1.6
    // s.
    m_speed = Math::MoveTowards(m_speed, eager ? 1.f : 0.f, large_enemy_kinds::kSawSpinUpRate * dt);
    const bool blurred = m_speed > m_blurSpeedThreshold;
    SceneUtil::SetActive(m_blurredDisc, blurred);
    SceneUtil::SetActive(m_disc, !blurred);

    // With the defaults, a speed of 1 gives 2400 * 0.2 = 480 degrees per second for the blurred
    // disc, less than the 720 of the idle sharp one.
    const float rate = Math::Lerp(m_idleSpinSpeed, m_maxSpinSpeed, m_speed) * (blurred ? m_blurSpinSpeedScale : 1);
    // Both discs share this angle, so the one that takes over carries on from where the other
    // stopped. Wrapping at 360 keeps the number small and precise.
    m_angle = Math::Repeat(m_angle + rate * dt, 360);
    if (SceneObject* shown = blurred ? m_blurredDisc : m_disc)
        shown->SetLocalRotation(Math::AngleAxis(-m_angle, Math::kUp));
}
