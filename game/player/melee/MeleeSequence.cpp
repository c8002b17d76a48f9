#include "game/player/melee/MeleeSequence.h"

#include <algorithm>

#include "engine/animation/AnimationClip.h"
#include "engine/data/Fields.h"

void MeleeAnimTrackEvent::Describe(Fields<MeleeAnimTrackEvent>& f) {
    FIELD(Time);
    FIELD(EventType);
    FIELD(SoundID);
    FIELD(SoundPos);
    FIELD(CustomSoundPosBoneIndex);
    FIELD(Volume);
    FIELD(Looping);
    FIELD(EffectID);
}

int MeleeAnimTrackEventComparer::Compare(const MeleeAnimTrackEvent& a, const MeleeAnimTrackEvent& b) {
    return (a.Time > b.Time) - (a.Time < b.Time);
}

void MeleeAnimTrack::Describe(Fields<MeleeAnimTrack>& f) {
    FIELD(TrackType);
    FIELD(PlayerAnim);
    FIELD(EnemyAnim);
    FIELD(PowerFistAnim);
    FIELD(CameraAnimA);
    FIELD(CameraAnimB);
    FIELD(CameraAnimC);
    FIELD(EventList);
}

void MeleeAnimTrack::SortEventList() {
    std::ranges::stable_sort(
        EventList, [](const auto& a, const auto& b) { return MeleeAnimTrackEventComparer::Compare(a, b) < 0; });
}

std::shared_ptr<AnimationClip> MeleeAnimTrack::GetCameraAnimByIndex(int cam) const {
    return cam == 0 ? CameraAnimA : cam == 1 ? CameraAnimB : cam == 2 ? CameraAnimC : nullptr;
}

void MeleeSequenceValues::Describe(Fields<MeleeSequenceValues>& f) { FIELD(FailPercentages); }

void MeleeSequence::Describe(Fields<MeleeSequence>& f) {
    f.Base<DataAsset>();
    FIELD(Tracks);
    FIELD(PlayerChargeDistance);
    FIELD(EnemyChargeDistance);
    FIELD(IdleSeparation);
    FIELD(SeparationDistanceToStartTime);
    FIELD(ActionTime);
    FIELD(MaxAnimStartTime);
    FIELD(ConfinedSpacesCameraA);
    FIELD(ConfinedSpacesCameraB);
    FIELD(ConfinedSpacesCameraC);
    FIELD(CameraFoVA);
    FIELD(CameraFoVB);
    FIELD(CameraFoVC);
    FIELD(PlayerTemplate);
    FIELD(EnemyTemplate);
    FIELD(CameraTemplate);
    FIELD(HasErrors);
}

void MeleeSequence::OnLoaded() {
    for (MeleeAnimTrack& track : Tracks) track.SortEventList();
}

bool MeleeSequence::IsCameraValid(int cam, bool confinedSpace) const {
    if (cam < 0 || cam >= kCameras) return false;
    const bool fitsConfinedSpace[kCameras] = {ConfinedSpacesCameraA, ConfinedSpacesCameraB, ConfinedSpacesCameraC};
    if (confinedSpace && !fitsConfinedSpace[cam]) return false;
    return std::ranges::all_of(Tracks, [&](const auto& track) { return track.GetCameraAnimByIndex(cam) != nullptr; });
}

float MeleeSequence::GetFoV(int cam) const { return cam == 1 ? CameraFoVB : cam == 2 ? CameraFoVC : CameraFoVA; }

const MeleeAnimTrack* MeleeSequence::GetTrack(EMeleeTrack type) const {
    const auto track = std::ranges::find(Tracks, type, &MeleeAnimTrack::TrackType);
    return track != Tracks.end() ? &*track : nullptr;
}
