#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Ref.h"
#include "engine/math/Curve.h"

class AnimationClip;
class SceneObject;

enum class EMeleeTrack { Hit_Continue, Hit_Kill, Miss_Continue, Miss_Die, MP_Cutscene_Intro, MP_Cutscene_Outro };
ENUM_NAMES(EMeleeTrack, Hit_Continue, Hit_Kill, Miss_Continue, Miss_Die, MP_Cutscene_Intro, MP_Cutscene_Outro)

enum class EMeleeTrackEvent { Impact, Audio, PlayerFX, EnemyFX, StopLoopingAudio };
ENUM_NAMES(EMeleeTrackEvent, Impact, Audio, PlayerFX, EnemyFX, StopLoopingAudio)

enum class EMeleeTrackSoundPos { PlayerWeapon, PlayerBody, EnemyWeapon, EnemyBody, EnemyCustom };
ENUM_NAMES(EMeleeTrackSoundPos, PlayerWeapon, PlayerBody, EnemyWeapon, EnemyBody, EnemyCustom)

// Something that happens at a time of a track: the damage, a sound or an effect.
struct MeleeAnimTrackEvent {
    static void Describe(Fields<MeleeAnimTrackEvent>& f);

    float Time = 0;  // seconds
    EMeleeTrackEvent EventType = EMeleeTrackEvent::Impact;
    std::string SoundID;
    EMeleeTrackSoundPos SoundPos = EMeleeTrackSoundPos::PlayerWeapon;
    int CustomSoundPosBoneIndex = 0;  // into the opponent's CustomTransform
    float Volume = 1;
    bool Looping = false;
    std::string EffectID;  // among that fighter's CharacterEffects
};

struct MeleeAnimTrackEventComparer {
    static int Compare(const MeleeAnimTrackEvent& a, const MeleeAnimTrackEvent& b);  // -1 when `a` is earlier, 0 or 1
};

// One way in which an exchange can go. Any clip may be missing.
struct MeleeAnimTrack {
    static void Describe(Fields<MeleeAnimTrack>& f);

    void SortEventList();
    std::shared_ptr<AnimationClip> GetCameraAnimByIndex(int cam) const;  // 0 to 2 for A to C

    EMeleeTrack TrackType = EMeleeTrack::Hit_Continue;
    std::shared_ptr<AnimationClip> PlayerAnim, EnemyAnim, PowerFistAnim;
    std::shared_ptr<AnimationClip> CameraAnimA, CameraAnimB, CameraAnimC;
    std::vector<MeleeAnimTrackEvent> EventList;
};

// Thresholds for early taps, as a record of their own. The duel takes its from the CoreValues.
struct MeleeSequenceValues {
    static void Describe(Fields<MeleeSequenceValues>& f);

    std::vector<float> FailPercentages;
};

// One exchange of blows (docs/duels.md). Hit_Continue plays until ActionTime, and then blends into the outcome's track.
class MeleeSequence final : public DataAsset {
public:
    static constexpr int kDuelTracks = 4;  // the first of Tracks, one for each outcome
    static constexpr int kCameras = 3;

    static void Describe(Fields<MeleeSequence>& f);

    bool IsCameraValid(int cam, bool confinedSpace) const;
    float GetFoV(int cam) const;
    const MeleeAnimTrack* GetTrack(EMeleeTrack type) const;

    void OnLoaded() override;

    std::vector<MeleeAnimTrack> Tracks;

    // Metres. The fighters' roots stand IdleSeparation apart, and an opening's clips bring their hips in from behind.
    float PlayerChargeDistance = 30;
    float EnemyChargeDistance = 30;
    float IdleSeparation = 10;
    Curve SeparationDistanceToStartTime = Curve::Empty();  // where an opening starts, in seconds

    float ActionTime = 1.5f;        // seconds; the window for the tap closes here
    float MaxAnimStartTime = 0.5f;  // seconds of a follow-up that a hard duel may skip

    bool ConfinedSpacesCameraA = false, ConfinedSpacesCameraB = false, ConfinedSpacesCameraC = true;
    float CameraFoVA = 45, CameraFoVB = 45, CameraFoVC = 45;  // degrees

    // Notes for its author, which the duel does not read.
    Ref<SceneObject> PlayerTemplate, EnemyTemplate, CameraTemplate;
    bool HasErrors = false;
};
