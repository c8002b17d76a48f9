#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/core/Signal.h"
#include "game/player/melee/EMeleeOutcomeType.h"
#include "game/player/melee/MeleeAnimator.h"
#include "game/player/melee/MeleeSequence.h"

class AttackDef;
class AttackableObject;
class MeleeDef;
class MeleeEnemy;
class Player;
class SoundClip;
class SoundSource;
struct ClipState;

// The walker's side of a duel, which runs it: exchange after exchange, each with one window for a tap, until one side
// is killed or, in a joust, after the first. While it runs it owns the time scale and both fighters' poses.
class MeleePlayer final : public MeleeAnimator {
public:
    enum class EMeleeActionState { Waiting, Active, Success, Failure };

    // Seconds. A window reaches that far to either side of the action point.
    struct Timing {
        float displayTimeBefore = 1;  // for which the timing bar moves
        float hitWindow = 0.2f;
        float critWindow = 0.1f;
        float minAnimSkip = 0, maxAnimSkip = 0;  // shares of a follow-up's MaxAnimStartTime
    };

    static void Describe(Fields<MeleePlayer>& f);

    // For Player::BeginMelee alone, which has asked MeleeEnemy::CanFight.
    void BeginMelee(AttackableObject& meleeAttackable, MeleeEnemy& meleeEnemy, bool bEnemyForcesMelee,
                    bool isJoustingMelee);
    void OnTap();
    void SetDifficulty(float fDifficulty);  // 0 easiest to 2 hardest
    void ReleaseMeleeEnemyIndicator();

    AttackableObject* GetOpponent() const { return m_EnemyAttackable; }  // none outside a duel
    bool IsInNormalMelee() const { return !m_bMeleeOver && !m_duel.isJousting; }
    bool IsMeleeMarkerInHitWindow() const;
    EMeleeActionState GetActionState() const { return m_exchange.actionState; }
    float GetActionTimeOffset() const { return m_fActionTimeOffset; }  // seconds until the action point, while Active
    const Timing& GetTiming() const { return m_timing; }
    int GetActiveCameraIdx() const { return m_iActiveCameraIdx; }
    float InvMeleeTimeScale() const;

    SceneObject* GetChestTransform() const { return ChestTransform; }
    SceneObject* GetWeaponTransform() const { return WeaponTransform; }
    SceneObject* GetTransform(EMeleeTrackSoundPos soundPos, int customBoneIndex) const;

    void OnCreated() override;
    void OnFrame(float dt) override;

    Signal<> OnStartShowingMeleeBar;  // once in each exchange, as it begins
    Signal<> OnMeleeHitSuccess;       // these three come with the tap, before the blow lands
    Signal<> OnMeleeHitMissed;
    Signal<> OnMeleeKill;
    Signal<> OnMeleeEnded;
    Signal<> OnTapDuringMelee;

    bool MeleeTutorialPause = false;  // holds the duel still

    std::shared_ptr<AttackDef> AttackDefiniton;           // the walker's blow
    Ref<SceneObject> WeaponTransform, ChestTransform;     // where its sounds come from
    Ref<SceneObject> m_meleeInteractionTutorialTemplate;  // shown after some misses in a row

private:
    // One of the four things that the tracks move: walker, power fist, opponent and camera rig.
    struct Actor {
        Ref<ClipPlayer> animation;
        std::array<ClipState*, MeleeSequence::kDuelTracks> states{};  // by EMeleeTrack
    };
    // How far the events of a track have been played.
    struct EventRun {
        const MeleeAnimTrack* track = nullptr;
        std::vector<bool> fired;
    };
    struct Exchange {
        EMeleeActionState actionState = EMeleeActionState::Waiting;
        EMeleeTrack outcomeTrack = EMeleeTrack::Hit_Continue;
        float animTimer = 0;  // seconds
        float trackLerp = 0;  // the weight of the outcome's track
        float damage = 0;     // for the loser of the exchange, at the impact
        bool criticalHit = false;
        bool impactProcessed = false;
        bool showingMeleeBar = false;
        EventRun leadInEvents, events;
        Actor walker, powerFist, enemy, camera;
    };
    struct Duel {
        bool isJousting = false;
        bool enemyFirstStrike = false;
        bool confinedSpace = false;
        bool freezeUntilAction = false;
        int requestedCameraIdx = -1;
        int sequenceCount = 0;  // finished ones
        int successfulPlayerAttacks = 0, successfulEnemyAttacks = 0;
        int tapMissCount = 0;
        Vec3 worldCentrePoint;
    };

    float PlaceOrigins();  // gives the opening's start time
    float CalculateDifficulty() const;
    void SelectCameraIndex(bool firstTime, bool sequenceIsRepeating);
    void KeepClearestCameras(std::vector<int>& cameras) const;
    void InitSequence(float startTime);
    void InitAnims();
    void InitTimingBar() const;

    float BaseTimeScale() const;
    void UpdateSlowMotion();
    void FreezeBeforeFirstAction();
    void ProcessPlayerActions();
    void ShowTapHelp();
    void SampleAnims();
    bool HasSequenceEnded() const;
    void BeginNextSequence();
    void EndDuel();
    void StrikeVictoryPose() const;

    bool IsResolved() const;
    bool IsFatal() const;  // the resolved blow kills
    void Resolve(EMeleeOutcomeType outcome);
    void SetActionState(EMeleeActionState state);
    bool CalculateDamageAndCheckForKill();
    void StartEventTracking(EMeleeTrack type, float startTime);
    void UpdateEventTracking(EventRun& run, float time);
    void FireEvent(const MeleeAnimTrackEvent& event);
    void ProcessImpact();
    void StrikeOpponent();
    void LandBlow(AttackableObject& victim) const;

    Ref<Player> m_Player;
    Ref<MeleeEnemy> m_MeleeEnemy;
    Ref<AttackableObject> m_EnemyAttackable;
    std::shared_ptr<MeleeDef> m_MeleeDef;
    std::shared_ptr<MeleeSequence> m_CurrentSequence;
    Ref<SceneObject> m_meleeInteractionTutorial;

    bool m_bMeleeOver = true;
    Duel m_duel;
    Exchange m_exchange;
    float m_fCurrentDifficulty = 1;
    Timing m_timing;
    float m_fActionTimeOffset = 0;
    int m_iActiveCameraIdx = 0;
    bool m_noValidCameras = false;
    float m_fSlowMotionTimer = 0;  // from 1 down to 0; it may outlast the duel
    Ref<SoundSource> m_MeleeAudioSrc;
    std::shared_ptr<SoundClip> m_slowMotionClip;
};
