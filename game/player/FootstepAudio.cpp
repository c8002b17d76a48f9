/*
 * Follows each foot's height above the body and treats the crossing of a threshold as a step. A
 * step down advances the volume progress, raises dust, jolts the camera and names the other foot
 * as the advancing one. Stomp then deals damage at that foot at a steady interval. A switch into
 * or out of melee starts a routine that winds the volume progress back to zero.
 */
#include "game/player/FootstepAudio.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/scene/Routine.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/PerformanceManager.h"

void FootstepAudio::Describe(Fields<FootstepAudio>& f) {
    f.Base<Component>();
    FIELD(m_StepDownSoundID);
    FIELD(m_StepUpSoundID);
    FIELD(m_Feet);
    FIELD(m_stompParticles);
    FIELD(m_DownThreshold);
    FIELD(m_UpThreshold);
    FIELD(m_VolumeCurve);
    FIELD(m_VolCurveStep);
    FIELD(m_cameraDip);
    FIELD(m_FootImpactDamage);
    FIELD(m_footFaction);
    FIELD(m_timeBetweenDamageTicks);
}

void FootstepAudio::OnCreated() {
    // One state for each foot; WatchFoot indexes both lists alike, so the feet must be set by now.
    m_State.resize(m_Feet.size());
    const AttackableObject* owner = Object().Get<AttackableObject>();
    // Read once, so a later change of the owner's level does not alter the damage.
    if (m_FootImpactDamage && owner) m_footOwnerLevel = owner->GetLevel();
}

void FootstepAudio::OnFrame(float dt) {
    if (Time::Scale() <= 0) return;
    for (int foot = 0; foot < std::ssize(m_Feet); ++foot) WatchFoot(foot);

    const Player* walker = Game::GetWalker();
    // Flips once for each change of mode, so the rewind is not started again every frame.
    if (walker && walker->IsInMeleeMode() != m_bMelee) {
        m_bMelee = !m_bMelee;
        ResetAudioToMax();
    }
    if (m_FootImpactDamage) Stomp(dt);
}

void FootstepAudio::WatchFoot(int index) {
    if (!m_Feet[index]) return;
    const Vec3 body = Object().Position();
    const float height = m_Feet[index]->Position().y - body.y;
    bool& up = m_State[index].m_bUp;
    // Two thresholds keep a foot from flickering between states. With 0.15 and 0.3, a foot at 0.2
    // stays what it was: it must rise above 0.3 to be up and sink below 0.15 to be down.
    if (up ? height >= m_DownThreshold : height <= m_UpThreshold) return;

    up = !up;
    if (!up) {
        // Counted on landings alone: at 0.07 each, ten of them bring the progress to 0.7.
        m_VolCurrentProgr += m_VolCurveStep;
        // Swaps 0 and 1, as for two feet. A foot at index 2 would give -1, which Stomp passes
        // over.
        m_iAdvancingFoot = 1 - index;
        ParticleEmitter* dust = index < std::ssize(m_stompParticles) ? m_stompParticles[index].Get() : nullptr;
        if (dust && PerformanceManager::GetPerformanceLevel() > EPerformanceLevel::Medium) dust->Play();
        if (CameraManager* cameras = CameraManager::GetInstance()) cameras->TriggerJolt(-Math::kUp * m_cameraDip);
    }
    ZRAudio::Play(up ? m_StepUpSoundID : m_StepDownSoundID, body, m_VolumeCurve.Evaluate(m_VolCurrentProgr), false);
}

void FootstepAudio::Stomp(float dt) {
    m_timeToNextDamageTick -= dt;
    if (m_timeToNextDamageTick >= 0) return;
    // The overshoot is carried over, so the rate holds: -0.03 becomes 0.07. After a long frame,
    // -0.18 would become -0.08 and is raised to 0, so missed ticks are not made up in a burst.
    m_timeToNextDamageTick = std::max(0.f, m_timeToNextDamageTick + m_timeBetweenDamageTicks);
    if (m_iAdvancingFoot < 0 || m_iAdvancingFoot >= std::ssize(m_Feet)) return;
    if (const SceneObject* foot = m_Feet[m_iAdvancingFoot]) ApplyStompDamage(foot->Position(), m_footOwnerLevel);
}

void FootstepAudio::ApplyStompDamage(Vec3 footPos, int playerLevel) {
    if (!m_FootImpactDamage) return;
    m_FootImpactDamage->GetAttackInfo(m_attackInfo, playerLevel);
    // Set after GetAttackInfo, so that the place and the faction of this stomp are what counts in
    // the reused record.
    m_attackInfo.HitPos = footPos;
    m_attackInfo.HitNormal = Math::kUp;
    m_attackInfo.SourceFaction = m_footFaction;
    AttackableObjectManager::ApplyDamage(m_attackInfo, nullptr);
}

void FootstepAudio::ResetAudioToMax() {
    // An inactive object starts no routine, and its progress stays where it is.
    if (Object().IsActiveInHierarchy()) StartRoutine(RewindVolume());
}

Routine FootstepAudio::RewindVolume() {
    constexpr int kSteps = 30;  // over one second
    // Jumps to the end of the curve first, so the rewind takes equally long from any progress.
    m_VolCurrentProgr = 1;
    for (int step = 0; step < kSteps; ++step) {
        m_VolCurrentProgr -= 1.f / kSteps;
        co_await Wait::Seconds(1.f / kSteps);
    }
    // Thirty float subtractions need not end at exactly zero, and steps taken meanwhile have added
    // to the progress; this clears both.
    m_VolCurrentProgr = 0;
}
