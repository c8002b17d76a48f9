/*
 * Runs a duel from the player's side as a chain of timed exchanges. BeginMelee places both
 * fighters, and OnFrame then moves one clock, animTimer, from which the clips, the events, the
 * timing bar and the tap window are all read. A tap, or letting ActionTime pass, resolves the
 * exchange: damage is worked out and an outcome track is chosen at once, but hit points change
 * only at the impact. When the outcome clip has run out, the next sequence starts or the duel
 * ends. State in m_duel lasts for the whole duel, while m_exchange is cleared for each sequence.
 */
#include "game/player/melee/MeleePlayer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/hud/HUD.h"
#include "game/hud/tutorials/BaseTutorialSteps.h"
#include "game/items/PlayerStats.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/melee/MeleeDef.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/Haptics.h"
#include "game/ui/tutorial/ZRTutorial.h"

namespace melee_player {

// At the difficulties 0, 1 and 2. The first four are seconds.
using ByDifficulty = std::array<float, 3>;
constexpr ByDifficulty kDisplayTimeBefore{1.5f, 1, 0.75f};
constexpr ByDifficulty kHitWindowDuration{0.3f, 0.125f, 0.015f};
constexpr ByDifficulty kCritWindowDuration{0.1f, 0.035f, 0.005f};
constexpr ByDifficulty kFistWindowDuration{0.2f, 0.075f, 0.01f};
// Shares of a sequence's MaxAnimStartTime, not seconds.
constexpr ByDifficulty kMinSkip{0, 0.125f, 0.5f};
constexpr ByDifficulty kMaxSkip{0, 0.65f, 1};

constexpr EMeleeTrack kDefaultTrack = EMeleeTrack::Hit_Continue;
constexpr int k_missCountBeforeShowingMeleeInteractionTutorial = 3;
constexpr int kPassingGlimpses = 3;        // blocked looks that are forgiven: a post that goes by
constexpr float kOutcomeBlendRate = 8;     // weight per second
constexpr float kMusicVolume = 0.5f;       // of the stored one
constexpr float kDamageTextHeight = 0.7f;  // of the opponent's

// The slow motion's timer runs from 1 to 0. Time is slowest between the two marks.
constexpr float kSlowMotionRate = 0.7f;  // per unscaled second
constexpr float kSlowestFrom = 0.9f, kSlowestUntil = 0.5f;
constexpr float kSlowestTimeScale = 0.05f;
constexpr float kSlowMotionZoom = 0.7f;

// Without the critical freeze, time runs down between these many hit windows before ActionTime.
constexpr float kEarlyFreezeStart = 2, kEarlyFreezeEnd = 1.7f;

const PlayerStats& Stats() { return GameData::GetInstance().GetPlayerData().GetStats(); }

// With multipliers 1, 1.5 and 2, the first blow takes 1, the second 1.5, and the third and later
// ones 2. An empty list leaves the damage unchanged.
float NthOrLast(const std::vector<float>& multipliers, int n) {
    return multipliers.empty() ? 1 : multipliers[std::min<size_t>(n, multipliers.size() - 1)];
}

void SpawnEffect(const SceneObject& fighter, const std::string& id) {
    if (auto* effects = fighter.Get<CharacterEffects>()) effects->Spawn(id);
}

// The clip has carried the hips away from the root. The root takes over their ground position but
// keeps its own height, and the local z is cleared because the root now holds that offset.
void MoveRootToHips(SceneObject& root, SceneObject* hips) {
    if (!hips) return;
    root.SetPosition({hips->Position().x, root.Position().y, hips->Position().z});
    hips->SetLocalPosition({hips->LocalPosition().x, hips->LocalPosition().y, 0});
}

}  // namespace melee_player

void MeleePlayer::Describe(Fields<MeleePlayer>& f) {
    f.Base<MeleeAnimator>();
    FIELD(AttackDefiniton);
    FIELD(WeaponTransform);
    FIELD(ChestTransform);
    FIELD(m_meleeInteractionTutorialTemplate);
}

void MeleePlayer::OnCreated() {
    m_Player = Object().Get<Player>();
    MeleeAnimator::OnCreated();
    SetEnabled(false);
}

// Beginning

void MeleePlayer::BeginMelee(AttackableObject& meleeAttackable, MeleeEnemy& meleeEnemy, bool bEnemyForcesMelee,
                             bool isJoustingMelee) {
    // Later code uses the definition and the current sequence without testing them for null, so
    // callers must check CanFight first.
    assert(meleeEnemy.CanFight(isJoustingMelee));
    m_EnemyAttackable = &meleeAttackable;
    m_MeleeEnemy = &meleeEnemy;
    m_MeleeDef = meleeEnemy.GetMeleeDef();
    meleeEnemy.SetupIntroSequence(isJoustingMelee);
    m_CurrentSequence = meleeEnemy.CurrentSequence;
    m_bMeleeOver = false;
    // Replaces the whole duel state, counters included. PlaceOrigins must come after it, since it
    // stores worldCentrePoint in here.
    m_duel = {.isJousting = isJoustingMelee,
              .enemyFirstStrike = bEnemyForcesMelee,
              .confinedSpace = meleeEnemy.GetConfinedSpace(),
              .requestedCameraIdx = meleeEnemy.GetRequestedCameraIdx()};

    const float startTime = PlaceOrigins();
    SwitchToMelee();
    meleeEnemy.SwitchToMelee();
    // Must precede InitSequence, which loads the camera clips for the chosen index.
    SelectCameraIndex(true, false);
    if (PlayerCameraAnimator* rig = m_Player->GetCameraAnimator()) rig->ResetAnimations();
    InitSequence(startTime);
    // The timing bar divides by the display time that is set here, so this comes before
    // InitTimingBar.
    SetDifficulty(CalculateDifficulty());
    InitTimingBar();
    SampleAnims();  // also while paused: the camera cuts to the rig in this frame
    OnFrame(Time::Delta());
    // The first frame may already have opened the tap window. Going back to Waiting keeps a tap
    // from counting until the next frame opens it again, while an exchange that is already
    // resolved is left alone.
    if (!IsResolved()) m_exchange.actionState = EMeleeActionState::Waiting;
    SetEnabled(true);

    ScoreData::GetInstance().ScoreEvent(EScoreEvent::Melee, "MeleeInit");
    if (ZRMusic* music = ZRMusic::GetInstance())
        music->DecreaseVolume(music->GetStoredVolume() * melee_player::kMusicVolume, 1);
    ZRAudio::Play("Player_MeleeInit", Object().Position());
    if (HUD* hud = HUD::GetInstance()) hud->TriggerMeleeWeaponsDisabledText();
}

// Shares the gap out in proportion to the charges. With a separation of 2, a player charge of 3
// and an enemy charge of 5, fighters 10 apart get a centre 4 ahead of the player and origins at 3
// and 5, so each covers exactly its own charge. At 5 apart the centre is 2 ahead and the origins
// are at 1 and 3.
float MeleePlayer::PlaceOrigins() {
    const MeleeSequence& opening = *m_CurrentSequence;
    const Vec3 way = Math::ProjectOnPlane(m_MeleeEnemy->Object().Position() - Object().Position(), Math::kUp);
    // Two fighters on the same spot give no direction, so the player's facing is used.
    const Vec3 ahead = Math::Normalized(way) != Vec3() ? Math::Normalized(way) : Object().Forward();
    const float half = opening.IdleSeparation / 2;
    const float whole = opening.IdleSeparation + opening.PlayerChargeDistance + opening.EnemyChargeDistance;
    const Vec3 centre = Object().Position() + way * (whole > 0 ? (opening.PlayerChargeDistance + half) / whole : 0.5f);

    m_duel.worldCentrePoint = centre;
    SetMeleeOrigin(centre - ahead * half, Math::LookRotation(ahead));
    m_MeleeEnemy->SetMeleeOrigin(centre + ahead * half, Math::LookRotation(-ahead));
    // Where the opening starts depends on the distance along the ground; height has been projected
    // out.
    return opening.SeparationDistanceToStartTime.Evaluate(glm::length(way));
}

// Gives 1 when the player's melee damage equals the threshold, more for a weaker weapon and less
// for a stronger one. If the hardest scale is 0.5, a ratio of 0.75 gives 1.5; if the easiest is 2,
// a ratio of 1.5 gives 0.5. A threshold of zero or less means the easiest duel.
float MeleePlayer::CalculateDifficulty() const {
    const float threshold = GameDataLevelling::GetPlayerScalingData(m_EnemyAttackable->GetLevel()).fBaseDamageScale *
                            m_MeleeDef->m_WeaponDamageThreshold;
    if (threshold <= 0) return 0;
    const float ratio = melee_player::Stats().m_fMeleeDamage / threshold;
    return ratio < 1 ? 1 + Math::InverseLerp(1, m_MeleeDef->m_WeaponDamageScaleHardest, ratio)
                     : 1 - Math::InverseLerp(1, m_MeleeDef->m_WeaponDamageScaleEasiest, ratio);
}

void MeleePlayer::SetDifficulty(float fDifficulty) {
    using namespace melee_player;
    m_fCurrentDifficulty = Math::Clamp(fDifficulty, 0.f, 2.f);
    // Blends between neighbouring entries. At difficulty 1.5 the ordinary hit window lies halfway
    // between 0.125 and 0.015, which is 0.07 seconds.
    const auto pick = [d = m_fCurrentDifficulty](const ByDifficulty& table) {
        return d > 1 ? Math::Lerp(table[1], table[2], d - 1) : Math::Lerp(table[0], table[1], d);
    };
    // With the fist the hit and critical windows are equally wide, and OnTap tests the critical
    // one first, so each tap that hits is critical.
    const bool fist = m_Player && m_Player->HasPowerFist();
    m_timing = {.displayTimeBefore = pick(kDisplayTimeBefore),
                .hitWindow = pick(fist ? kFistWindowDuration : kHitWindowDuration),
                .critWindow = pick(fist ? kFistWindowDuration : kCritWindowDuration),
                .minAnimSkip = pick(kMinSkip),
                .maxAnimSkip = std::min(pick(kMinSkip), pick(kMaxSkip))};  // the lower is meant
    m_duel.freezeUntilAction = m_MeleeDef && m_MeleeDef->m_PauseForFirstAction;
}

void MeleePlayer::SelectCameraIndex(bool firstTime, bool sequenceIsRepeating) {
    std::vector<int> valid;
    for (int cam = 0; cam < MeleeSequence::kCameras; ++cam)
        if (m_CurrentSequence->IsCameraValid(cam, m_duel.confinedSpace)) valid.push_back(cam);
    // Recorded before the list is thinned out, so it tells only what the sequence itself allows.
    // Camera 0 is then used regardless.
    m_noValidCameras = valid.empty();
    KeepClearestCameras(valid);
    if (valid.size() <= 1) {
        m_iActiveCameraIdx = valid.empty() ? 0 : valid.front();
        return;
    }

    // The opening follows the level's request, and later sequences stay with the current camera. A
    // request of -1 is never in the list and so leads to the random draw.
    const int wanted = firstTime ? m_duel.requestedCameraIdx : m_iActiveCameraIdx;
    // The same sequence twice running should not look the same, so its last camera is dropped. At
    // least two were left here, so the list cannot become empty.
    if (sequenceIsRepeating) std::erase(valid, wanted);
    const bool granted = std::ranges::count(valid, wanted) > 0;
    m_iActiveCameraIdx = granted ? wanted : valid[SharedRandom::Range(0, static_cast<int>(valid.size()))];
}

// A duel is fought wherever the two happen to meet, so no level can know beforehand which side has room.
void MeleePlayer::KeepClearestCameras(std::vector<int>& cameras) const {
    const PlayerCameraAnimator* rig = m_Player->GetCameraAnimator();
    if (!rig || cameras.size() <= 1) return;
    std::array<int, MeleeSequence::kCameras> blocked{};
    int fewest = std::numeric_limits<int>::max();
    for (const int cam : cameras) {
        for (const MeleeAnimTrack& track : m_CurrentSequence->Tracks) {
            // An outcome track is seen only after ActionTime, so what its camera would meet before
            // that does not count.
            const float from = track.TrackType == melee_player::kDefaultTrack ? 0 : m_CurrentSequence->ActionTime;
            blocked[cam] += rig->CountBlockedLooks(track.GetCameraAnimByIndex(cam), from);
        }
        fewest = std::min(fewest, blocked[cam]);
    }
    // Measured against the best camera, which therefore always stays. With 2, 5 and 6 blocked
    // looks the limit is 5, and only the last camera goes.
    std::erase_if(cameras, [&](int cam) { return blocked[cam] > fewest + melee_player::kPassingGlimpses; });
}

void MeleePlayer::InitSequence(float startTime) {
    // Also drops the clip states of the previous sequence, which must not be used once the
    // animations have been flushed.
    m_exchange = {.animTimer = startTime};
    // Only the first sequence can be the enemy's strike. Taps have no effect during it, so it runs
    // to ActionTime and resolves as Late.
    if (m_duel.sequenceCount > 0) m_duel.enemyFirstStrike = false;
    InitAnims();
    StartEventTracking(melee_player::kDefaultTrack, startTime);
    m_MeleeEnemy->ResetParticlesOnCameraCut();
}

void MeleePlayer::InitAnims() {
    PlayerCameraAnimator* rig = m_Player->GetCameraAnimator();
    const PlayerMeleeWeapon* weapon = m_Player->m_MeleeWeapon;
    m_exchange.walker.animation = GetAnimation();
    m_exchange.enemy.animation = m_MeleeEnemy->GetAnimation();
    m_exchange.camera.animation = rig ? rig->m_Animation.Get() : nullptr;
    m_exchange.powerFist.animation = weapon ? weapon->GetPowerFistAnimationComponent() : nullptr;
    if (m_exchange.powerFist.animation) m_exchange.powerFist.animation->Stop();  // it keeps the last sequence's clips

    const auto& tracks = m_CurrentSequence->Tracks;
    // Entries past kDuelTracks are not loaded. A clip goes into the slot of its track type, not of
    // its position in the list, because SampleAnims looks it up by type.
    for (const MeleeAnimTrack& track :
         std::span(tracks).first(std::min<size_t>(tracks.size(), MeleeSequence::kDuelTracks))) {
        const auto index = static_cast<size_t>(track.TrackType);
        const auto add = [&](Actor& actor, const std::shared_ptr<AnimationClip>& clip) {
            if (actor.animation && clip && index < actor.states.size())
                actor.states[index] = &actor.animation->AddClip(clip, EnumName(track.TrackType));
        };
        const auto cameraClip = track.GetCameraAnimByIndex(m_iActiveCameraIdx);
        add(m_exchange.walker, track.PlayerAnim);
        add(m_exchange.powerFist, track.PowerFistAnim);
        add(m_exchange.enemy, track.EnemyAnim);
        // A camera without a clip of its own on this track falls back to camera A's.
        add(m_exchange.camera, cameraClip ? cameraClip : track.CameraAnimA);
    }
    if (!rig) return;
    rig->SetFoV(m_CurrentSequence->GetFoV(m_iActiveCameraIdx));
    rig->ResetNodeThatShouldntReallyHaveBeenAnimated();
}

void MeleePlayer::InitTimingBar() const {
    HUD* hud = HUD::GetInstance();
    if (!hud) return;
    // The bar takes widths as shares of its display time. At difficulty 1 without the fist, the
    // hit window is 0.125 and the critical one 0.035 of the bar.
    hud->InitMeleeTimingIndicator(m_duel.enemyFirstStrike, m_timing.hitWindow / m_timing.displayTimeBefore,
                                  m_timing.critWindow / m_timing.displayTimeBefore);
}

// Each frame

void MeleePlayer::OnFrame(float dt) {
    if (MeleeTutorialPause || (Game::GetInstance() && Game::GetInstance()->IsPaused())) return;
    // Handled before the test for a finished duel, so that slow motion from a last critical blow
    // can still run out and bring time back to full speed.
    if (m_fSlowMotionTimer > 0) {
        UpdateSlowMotion();
    } else if (!m_bMeleeOver) {
        Time::SetScale(BaseTimeScale());
    }
    if (m_bMeleeOver) return;
    if (!m_MeleeEnemy || !m_EnemyAttackable || !m_EnemyAttackable->IsRunning()) return EndDuel();  // it was despawned

    m_exchange.animTimer += dt;
    // Overrides the time scale set above and may hold animTimer back, so it must run before the
    // tap window is worked out. It is left out when the player cannot tap, since nothing would
    // then release the freeze.
    if (m_duel.freezeUntilAction && !m_duel.enemyFirstStrike && !m_Player->IsDead()) FreezeBeforeFirstAction();
    ProcessPlayerActions();
    // Holds events only after a tap. The cap at ActionTime silences the part of the lead-in that
    // the outcome replaces.
    UpdateEventTracking(m_exchange.leadInEvents, std::min(m_exchange.animTimer, m_CurrentSequence->ActionTime));
    UpdateEventTracking(m_exchange.events, m_exchange.animTimer);
    // The outcome fades in after ActionTime even when the tap came earlier. At 8 per second the
    // blend takes 0.125 seconds.
    if (IsResolved() && m_exchange.animTimer > m_CurrentSequence->ActionTime)
        m_exchange.trackLerp = Math::Clamp01(m_exchange.trackLerp + melee_player::kOutcomeBlendRate * dt);
    SampleAnims();
    if (!HasSequenceEnded()) return;

    // Makes sure the blow lands even if the track had no impact event. If it has already landed,
    // this does nothing.
    ProcessImpact();
    if (IsFatal() || m_duel.isJousting)
        EndDuel();
    else
        BeginNextSequence();
}

float MeleePlayer::BaseTimeScale() const { return m_bMeleeOver ? 1 : m_MeleeDef->m_OverallTimeScale; }

// For a melee time scale of 0.8 this is 1.25.
float MeleePlayer::InvMeleeTimeScale() const { return m_MeleeDef ? 1 / m_MeleeDef->m_OverallTimeScale : 1; }

void MeleePlayer::UpdateSlowMotion() {
    using namespace melee_player;
    // Counts in unscaled time, or the slow motion would slow its own end. At a base scale of 1 the
    // timer needs about 1.4 seconds to go from 1 to 0.
    const float timer = m_fSlowMotionTimer =
        std::max(0.f, m_fSlowMotionTimer - BaseTimeScale() * kSlowMotionRate * RealTime::deltaTime());
    if (timer <= 0) {
        // Once its sound has ended, the source may be playing something else.
        if (m_MeleeAudioSrc && m_MeleeAudioSrc->Clip() == m_slowMotionClip) m_MeleeAudioSrc->Stop();
        m_MeleeAudioSrc = nullptr;
        ZRAudio::Play("Player_MeleeSlowEnd", Object().Position(), 1, false, &Object(), true);
    }
    // The zoom follows half a sine wave: 1 at the start, 1.7 when the timer is at 0.5, and 1 again
    // at the end.
    if (CameraManager* cameras = CameraManager::GetInstance())
        cameras->ZoomInOn(Vec2(Screen::Width() / 2, Screen::Height() / 2),
                          1 + kSlowMotionZoom * std::sin(Math::kPi * timer), true);

    // Speed falls from 1 to 0 while the timer goes from 1 to 0.9, and rises again from 0.5 down to
    // 0. At 0.95 and at 0.25 it is 0.5, halfway between the slowest and the base scale.
    const float speed =
        timer > kSlowestFrom ? Math::InverseLerp(kSlowestFrom, 1, timer) : Math::InverseLerp(kSlowestUntil, 0, timer);
    Time::SetScale(Math::SmoothStep(kSlowestTimeScale, BaseTimeScale(), speed));
}

void MeleePlayer::FreezeBeforeFirstAction() {
    using namespace melee_player;
    const float action = m_CurrentSequence->ActionTime, hit = m_timing.hitWindow;
    const bool inCritZone = m_MeleeDef->m_PauseInCritZone;
    // Both variants stop inside a window that accepts the tap. With ActionTime 2, a hit window of
    // 0.1 and a critical one of 0.03, the critical freeze runs from 1.87 to 1.9, the centre of the
    // window. The early one runs from 1.8, where the hit window opens, to 1.83.
    const float start = inCritZone ? action - hit - m_timing.critWindow : action - kEarlyFreezeStart * hit;
    const float end = inCritZone ? action - hit : action - kEarlyFreezeEnd * hit;
    if (m_exchange.animTimer < start) return;

    // A long frame must not carry the timer out of the window: no tap would count, and time would stand for ever.
    m_exchange.animTimer = std::min(m_exchange.animTimer, end);
    // Squared, so time brakes hard at first: halfway through, it runs at a quarter of the base
    // scale. At the end it stands still until a hit clears freezeUntilAction.
    const float left = 1 - Math::InverseLerp(start, end, m_exchange.animTimer);
    Time::SetScale(BaseTimeScale() * left * left);
}

void MeleePlayer::ProcessPlayerActions() {
    if (IsResolved()) return;
    if (m_duel.tapMissCount >= melee_player::k_missCountBeforeShowingMeleeInteractionTutorial) ShowTapHelp();

    HUD* hud = HUD::GetInstance();
    // Seconds left until the centre of the hit window, which lies one hitWindow before ActionTime.
    // With ActionTime 2 and a hitWindow of 0.1, the centre is 1.9 and taps hit from 1.8 to 2.
    const float offset = m_CurrentSequence->ActionTime - m_timing.hitWindow - m_exchange.animTimer;
    if (m_exchange.animTimer > m_CurrentSequence->ActionTime) {
        if (hud) hud->UpdateMeleeTimingIndicator(-m_timing.hitWindow / m_timing.displayTimeBefore);
        Resolve(EMeleeOutcomeType::Late);
    } else if (offset < m_timing.displayTimeBefore) {
        m_exchange.actionState = EMeleeActionState::Active;
        // The branch above already keeps the offset from falling lower. The limit only absorbs
        // rounding, so that the last instant still counts as a hit.
        m_fActionTimeOffset = std::max(offset, -m_timing.hitWindow);
        if (hud) hud->UpdateMeleeTimingIndicator(offset / m_timing.displayTimeBefore);
    }
    // Emitted once for each sequence, on its first unresolved frame, because InitSequence clears
    // the flag.
    if (!std::exchange(m_exchange.showingMeleeBar, true)) OnStartShowingMeleeBar.Emit();
}

void MeleePlayer::ShowTapHelp() {
    // Cleared at once, so the help returns only after three more misses.
    m_duel.tapMissCount = 0;
    // Only one copy may be around, so an earlier one is aborted and destroyed first.
    if (SceneObject* earlier = m_meleeInteractionTutorial) {
        if (auto* tutorial = earlier->Get<ZRTutorial>()) tutorial->OnAbort();
        earlier->Destroy();
    }
    if (!m_meleeInteractionTutorialTemplate) return;
    m_meleeInteractionTutorial = &m_meleeInteractionTutorialTemplate->Copy();
    if (auto* finder = m_meleeInteractionTutorial->GetBelow<BaseTutorial_FindAttackableObject>(Hidden::Include))
        finder->SetAttackableObject(m_EnemyAttackable);
    if (auto* tutorial = m_meleeInteractionTutorial->Get<ZRTutorial>()) tutorial->Show();
}

void MeleePlayer::SampleAnims() {
    std::array<float, MeleeSequence::kDuelTracks> weights{};
    weights[static_cast<size_t>(melee_player::kDefaultTrack)] = 1 - m_exchange.trackLerp;
    // Added rather than assigned, because the outcome may be the default track itself. At a blend
    // of 0.25, Hit_Kill gives 0.75 and 0.25, while Hit_Continue gives 0.75 plus 0.25 on the same
    // track.
    weights[static_cast<size_t>(m_exchange.outcomeTrack)] += m_exchange.trackLerp;

    for (const Actor* actor : {&m_exchange.walker, &m_exchange.enemy, &m_exchange.camera, &m_exchange.powerFist}) {
        if (!actor->animation) continue;
        for (size_t track = 0; track < weights.size(); ++track) {
            ClipState* state = actor->states[track];
            if (!state) continue;
            state->weight = weights[track];
            state->enabled = weights[track] > 0;
            state->time = m_exchange.animTimer;
            // The clips never advance by themselves. Setting their time from animTimer keeps
            // fighters, camera and fist in step, also through a freeze.
            state->speed = 0;
        }
        actor->animation->Sample();
    }
}

bool MeleePlayer::HasSequenceEnded() const {
    // The player's outcome clip sets the length of the exchange. Without one, the sequence ends as
    // soon as it is resolved.
    const ClipState* walker = m_exchange.walker.states[static_cast<size_t>(m_exchange.outcomeTrack)];
    return IsResolved() && (!walker || m_exchange.animTimer >= walker->Length());
}

void MeleePlayer::BeginNextSequence() {
    // Raised before InitSequence, which reads it to end the enemy's first strike, and before the
    // next blow, which no longer earns the charge multiplier.
    ++m_duel.sequenceCount;
    const auto previous = std::exchange(m_CurrentSequence, m_MeleeEnemy->SelectNextSequence());
    SelectCameraIndex(false, m_CurrentSequence == previous);
    if (PlayerCameraAnimator* rig = m_Player->GetCameraAnimator()) rig->ResetAnimations();
    // Old clips must go before InitSequence adds the new ones.
    FlushAnimations();
    m_MeleeEnemy->FlushAnimations();
    InitSequence(SharedRandom::Range(m_timing.minAnimSkip, m_timing.maxAnimSkip) * m_CurrentSequence->MaxAnimStartTime);
    InitTimingBar();
    SampleAnims();  // or this frame would be filmed from the rig that has just been reset
}

void MeleePlayer::EndDuel() {
    // Set first, since it stops OnFrame and OnTap from acting on this duel, and makes
    // BaseTimeScale return 1.
    m_bMeleeOver = true;
    Time::SetScale(1);
    if (m_exchange.camera.animation) m_exchange.camera.animation->Stop();  // cutscenes use the same player

    // The opponent may have been despawned in the middle of the duel, so the steps below that
    // touch it depend on this.
    const bool opponentIsThere = m_MeleeEnemy && m_EnemyAttackable && m_EnemyAttackable->IsRunning();
    const bool succeeded = m_exchange.actionState == EMeleeActionState::Success;
    const bool opponentDied = opponentIsThere && m_EnemyAttackable->IsDead();
    const bool walkerLives = !m_Player->HasFallen();

    // A joust leaves its riders away from their roots. The roots catch up here, before the duel's
    // animation is released.
    if (opponentIsThere && m_duel.isJousting && !opponentDied && walkerLives) {
        melee_player::MoveRootToHips(Object(), m_Player->GetHipsTransform());
        melee_player::MoveRootToHips(m_MeleeEnemy->Object(), m_MeleeEnemy->GetHipsTransform());
    }
    // The dead keep the duel's last pose.
    if (opponentIsThere && !opponentDied) m_MeleeEnemy->SwitchFromMelee(!succeeded);
    if (walkerLives) SwitchFromMelee(false);
    m_Player->EndMelee();
    if (auto* large = opponentIsThere ? m_EnemyAttackable->As<AttackableLargeEnemy>() : nullptr) large->EndMelee();

    ZRMusic* music = ZRMusic::GetInstance();
    // After a lost exchange that ends the duel, the music stays lowered.
    if (music && (succeeded || !opponentIsThere)) music->IncreaseVolume(music->GetStoredVolume(), 1);
    if (succeeded) GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Kill, EQuestKill::Melee);
    if (succeeded && opponentDied && GameData::GetInstance().IsMultiplayerActive()) StrikeVictoryPose();
    // Cleared before the signal, so listeners already find no opponent here.
    m_EnemyAttackable = nullptr;
    OnMeleeEnded.Emit();
}

void MeleePlayer::StrikeVictoryPose() const {
    const PlayerMeleeWeapon* weapon = m_Player->m_MeleeWeapon;
    for (Animator* animator : {m_Player->GetAnimator(), weapon ? weapon->GetPowerFistAnimatorComponent() : nullptr})
        if (animator) animator->SetTrigger("Multiplayer_Pose1");
}

// The tap

bool MeleePlayer::IsResolved() const {
    return m_exchange.actionState == EMeleeActionState::Success || m_exchange.actionState == EMeleeActionState::Failure;
}

bool MeleePlayer::IsFatal() const {
    // Goes by the track that was chosen at the tap, not by current hit points.
    return m_exchange.outcomeTrack == EMeleeTrack::Hit_Kill || m_exchange.outcomeTrack == EMeleeTrack::Miss_Die;
}

bool MeleePlayer::IsMeleeMarkerInHitWindow() const { return std::abs(m_fActionTimeOffset) <= m_timing.hitWindow; }

void MeleePlayer::OnTap() {
    const bool canAct = !m_bMeleeOver && m_MeleeEnemy && m_EnemyAttackable && !m_duel.enemyFirstStrike;
    // Taps that cannot count are still reported to listeners, but change nothing.
    if (!canAct || m_exchange.actionState != EMeleeActionState::Active) return OnTapDuringMelee.Emit();

    // Tested first because the critical window lies within the hit window and shares its centre.
    if (std::abs(m_fActionTimeOffset) <= m_timing.critWindow) {
        Resolve(EMeleeOutcomeType::Critical);
    } else if (IsMeleeMarkerInHitWindow()) {
        // When time is to freeze in the critical zone, a plain hit is ignored and the player may
        // wait for the critical one.
        if (!m_duel.freezeUntilAction || !m_MeleeDef->m_PauseInCritZone) Resolve(EMeleeOutcomeType::Hit);
    } else if (!m_duel.freezeUntilAction) {
        const std::vector<float>& marks = CoreValues::Get().MeleeSequenceFailVals;
        // The offset as a share of the time before the hit window opens. With ActionTime 2 and a
        // hitWindow of 0.1, an offset of 0.45 is divided by 1.8 and gives 0.25. The list needs
        // four marks, and the divisor must not be zero.
        const float earliness =
            std::min(m_fActionTimeOffset / (m_CurrentSequence->ActionTime - 2 * m_timing.hitWindow), marks[0]);
        if (earliness > marks[1]) return;  // most likely a tap that was meant for something before the duel
        Resolve(earliness > marks[2]   ? EMeleeOutcomeType::ExtremelyEarly
                : earliness > marks[3] ? EMeleeOutcomeType::Early
                                       : EMeleeOutcomeType::SlightlyEarly);
    }
    OnTapDuringMelee.Emit();
}

void MeleePlayer::Resolve(EMeleeOutcomeType outcome) {
    if (HUD* hud = HUD::GetInstance()) hud->SetMeleeTimingIndicatorResult(outcome);
    // Must be set before SetActionState, which works out the damage from it.
    m_exchange.criticalHit = outcome == EMeleeOutcomeType::Critical;
    const bool hit = m_exchange.criticalHit || outcome == EMeleeOutcomeType::Hit;
    // A hit releases the freeze for the following sequences too. A miss leaves it armed, so after
    // an enemy's first strike the next sequence can still freeze.
    if (hit) m_duel.freezeUntilAction = false;
    SetActionState(hit ? EMeleeActionState::Success : EMeleeActionState::Failure);
}

void MeleePlayer::SetActionState(EMeleeActionState state) {
    using enum EMeleeTrack;
    // The first outcome stands; a second one would count damage and raise the signals twice.
    if (IsResolved()) return;
    // The damage calculation reads this state to know who strikes, so it must be set first.
    m_exchange.actionState = state;
    const bool kills = CalculateDamageAndCheckForKill();
    const bool hit = state == EMeleeActionState::Success;
    m_exchange.outcomeTrack = hit ? (kills ? Hit_Kill : Hit_Continue) : (kills ? Miss_Die : Miss_Continue);

    // After an early tap the lead-in is still seen up to ActionTime, so it is also still heard.
    m_exchange.leadInEvents = std::move(m_exchange.events);
    // Needs the damage and the outcome track in place, because an impact at or before ActionTime
    // is carried out right here.
    StartEventTracking(m_exchange.outcomeTrack, m_CurrentSequence->ActionTime);

    if (m_exchange.outcomeTrack == Hit_Kill) OnMeleeKill.Emit();
    if (m_exchange.outcomeTrack == Hit_Continue) {
        m_duel.tapMissCount = 0;
        OnMeleeHitSuccess.Emit();
    }
    if (m_exchange.outcomeTrack == Miss_Continue) {
        OnMeleeHitMissed.Emit();
        // Misses count towards the tap help only until this level has been unlocked.
        if (!GameDataUnlocking::GetLevelUnlocked(CoreValues::Get().Tutorials.DynamicMeleeSpawnLevelCap))
            ++m_duel.tapMissCount;
    }
}

bool MeleePlayer::CalculateDamageAndCheckForKill() {
    using namespace melee_player;
    const bool hit = m_exchange.actionState == EMeleeActionState::Success;
    float& damage = m_exchange.damage;
    if (hit) {
        AttackInfo blow;
        if (AttackDefiniton) AttackDefiniton->GetAttackInfo(blow, m_Player->GetLevel());
        // Each side counts its own blows. With a base of 100, multipliers 1 and 1.5, a charge
        // multiplier of 2 and a critical bonus of 0.5, a critical opening deals 300 and a plain
        // second hit 150.
        damage = blow.Damage * NthOrLast(m_MeleeDef->m_PlayerDamageMultipliers, m_duel.successfulPlayerAttacks++);
        if (m_duel.sequenceCount == 0) damage *= m_MeleeDef->m_ChargeDamageMultiplier;
        if (m_exchange.criticalHit) damage *= 1 + Stats().m_fCritDamage;
    } else {
        damage = m_MeleeEnemy->GetAttackDamage(m_EnemyAttackable->GetLevel()) *
                 NthOrLast(m_MeleeDef->m_EnemyDamageMultipliers, m_duel.successfulEnemyAttacks++);
        const Game* game = Game::GetInstance();
        if (game && game->IsInMultiplayerEasyMode()) damage *= game->GetMultiplayerEasyModeDamageScale();
    }

    // Only a forecast that decides which clip to play; the hit points are taken in LandBlow.
    // Damage equal to the remaining hit points kills.
    const bool kills = (hit ? m_EnemyAttackable->GetHP() : m_Player->GetHP()) - damage <= 0;
    Haptics* haptics = Haptics::Instance();
    if (haptics && kills)
        haptics->TriggerNotification(hit ? Haptics::NotificationTypes::Success : Haptics::NotificationTypes::Warning);
    if (haptics && !kills) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
    return kills;
}

// Events and the impact

void MeleePlayer::StartEventTracking(EMeleeTrack type, float startTime) {
    EventRun& run = m_exchange.events;
    run = {.track = m_CurrentSequence->GetTrack(type)};
    // Leaves the list of fired flags empty, so the run has nothing to update.
    if (!run.track) return;
    for (const MeleeAnimTrackEvent& event : run.track->EventList) {
        // Events up to the start are marked as done, so that starting part way in does not play
        // them all at once.
        run.fired.push_back(event.Time <= startTime);
        // A skipped impact must still do its damage. Before the exchange is resolved this call has
        // no effect.
        if (run.fired.back() && event.EventType == EMeleeTrackEvent::Impact) ProcessImpact();
    }
}

void MeleePlayer::UpdateEventTracking(EventRun& run, float time) {
    for (size_t i = 0; i < run.fired.size(); ++i) {
        const MeleeAnimTrackEvent& event = run.track->EventList[i];
        if (run.fired[i] || event.Time > time) continue;
        // The blow has no outcome yet, so the event stays unfired and is tried again on later
        // frames.
        if (event.EventType == EMeleeTrackEvent::Impact && !IsResolved()) continue;
        run.fired[i] = true;
        FireEvent(event);
    }
}

void MeleePlayer::FireEvent(const MeleeAnimTrackEvent& event) {
    switch (event.EventType) {
    case EMeleeTrackEvent::Impact: ProcessImpact(); break;
    case EMeleeTrackEvent::Audio:
        ZRAudio::Play(event.SoundID, m_duel.worldCentrePoint, event.Volume, event.Looping,
                      GetTransform(event.SoundPos, event.CustomSoundPosBoneIndex));
        break;
    case EMeleeTrackEvent::PlayerFX: melee_player::SpawnEffect(Object(), event.EffectID); break;
    case EMeleeTrackEvent::EnemyFX: melee_player::SpawnEffect(m_MeleeEnemy->Object(), event.EffectID); break;
    case EMeleeTrackEvent::StopLoopingAudio: ZRAudio::StopLoopingSound(event.SoundID); break;
    }
}

SceneObject* MeleePlayer::GetTransform(EMeleeTrackSoundPos soundPos, int customBoneIndex) const {
    switch (soundPos) {
    case EMeleeTrackSoundPos::PlayerWeapon: return WeaponTransform;
    case EMeleeTrackSoundPos::PlayerBody: return ChestTransform;
    case EMeleeTrackSoundPos::EnemyWeapon: return m_MeleeEnemy ? m_MeleeEnemy->GetWeaponTransform() : nullptr;
    case EMeleeTrackSoundPos::EnemyBody: return m_MeleeEnemy ? m_MeleeEnemy->GetChestTransform() : nullptr;
    case EMeleeTrackSoundPos::EnemyCustom:
        return m_MeleeEnemy ? m_MeleeEnemy->GetCustomTransform(customBoneIndex) : nullptr;
    }
    return nullptr;
}

void MeleePlayer::ProcessImpact() {
    // Several paths lead here, and only the first call after the exchange is resolved does the
    // work. The order of the two tests matters: an early call must not use up the flag.
    if (!IsResolved() || std::exchange(m_exchange.impactProcessed, true)) return;
    if (m_exchange.actionState == EMeleeActionState::Success) {
        StrikeOpponent();
    } else {
        HUD* hud = HUD::GetInstance();
        if (hud && m_exchange.damage > 0) hud->TriggerHitFlash(nullptr);
        LandBlow(*m_Player);
        ScoreData::GetInstance().ScoreEvent(EScoreEvent::DropCombo, "MeleeMiss");
    }
    // Only a successful tap can be critical, so a blow against the player never starts slow
    // motion.
    if (!m_exchange.criticalHit) return;
    m_MeleeAudioSrc = ZRAudio::Play("Player_MeleeSlowStart", Object().Position(), 1, false, &Object(), true);
    m_slowMotionClip = m_MeleeAudioSrc ? m_MeleeAudioSrc->Clip() : nullptr;
    m_fSlowMotionTimer = 1;
}

// Hit points can change between the tap and the blow, by outside fire or by healing. The clips that were chosen hold.
void MeleePlayer::LandBlow(AttackableObject& victim) const {
    // A chosen death clip must end in death. If the blow was worked out at 50 and the victim has
    // since healed to 80, 80 is passed on.
    if (IsFatal()) return victim.DecrementHPForMelee(std::max(m_exchange.damage, victim.GetHP()), 0);
    victim.DecrementHPForMelee(m_exchange.damage, std::min(victim.GetHP(), 1.f));
}

void MeleePlayer::StrikeOpponent() {
    AttackableObject& opponent = *m_EnemyAttackable;
    HUD* hud = HUD::GetInstance();
    if (hud && GameFeatures::GetInstance().IsDamageTextEnabled())
        hud->SpawnCombatText(
            opponent.GetPosition() + Math::kUp * melee_player::kDamageTextHeight * opponent.ApproxHeight,
            Math::RoundToInt(m_exchange.damage), HUDCombatText::Style::Melee, m_exchange.criticalHit, nullptr);
    LandBlow(opponent);
    // A killing blow does not score as a hit; it scores as an execution if it was critical.
    if (!opponent.IsDead()) return ScoreData::GetInstance().ScoreEvent(EScoreEvent::Melee, "MeleeHit");
    if (m_exchange.criticalHit) ScoreData::GetInstance().ScoreEvent(EScoreEvent::Execution, opponent.ScoreDefID);
}

void MeleePlayer::ReleaseMeleeEnemyIndicator() {
    // Does nothing once EndDuel has cleared the opponent, or if it is not a large enemy.
    if (auto* large = m_EnemyAttackable ? m_EnemyAttackable->As<AttackableLargeEnemy>() : nullptr)
        large->ReleaseMeleeIndicator();
}
