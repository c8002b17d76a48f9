/*
 * Describes baked clips, their sets and the definitions behind them to the engine's field system,
 * and works out where a tracked bone is between two keyframes. That lookup reads one flat array,
 * in which the bones of a clip follow one another.
 */
#include "game/foundation/runtime/animation/ZRKeyframeAnimSet.h"

#include "engine/animation/AnimationClip.h"
#include "engine/data/Fields.h"
#include "engine/render/Mesh.h"

void ZRKeyframeAnimBoneTranform::Describe(Fields<ZRKeyframeAnimBoneTranform>& f) {
    FIELD(vPos);
    FIELD(qOrient);
}

void ZRKeyframeAnimClip::Describe(Fields<ZRKeyframeAnimClip>& f) {
    f.Base<DataAsset>();
    FIELD(Duration);
    FIELD(Looping);
    FIELD(Keyframes);
    FIELD(TrackedBones);
    FIELD(FootstepFrames);
}

ZRKeyframeAnimBoneTranform ZRKeyframeAnimClip::GetBoneTransform(int iTrackedBoneID, int iKeyframeIdx,
                                                                float fLerp) const {
    // With 4 keyframes each bone takes 5 entries, so bone 2 at keyframe 3 is 3 + 2 * 5 = 13 and
    // blends towards 14. A bone of -1, which FindTrackedBone gives for an unknown id, lands below
    // zero and yields the default transform.
    const int entry = iKeyframeIdx + iTrackedBoneID * (GetNumFrames() + 1);
    if (entry < 0 || entry + 1 >= std::ssize(TrackedBones)) return {};
    const ZRKeyframeAnimBoneTranform& from = TrackedBones[entry];
    const ZRKeyframeAnimBoneTranform& to = TrackedBones[entry + 1];
    return {Math::Lerp(from.vPos, to.vPos, fLerp), Math::Slerp(from.qOrient, to.qOrient, fLerp)};
}

void ZRKeyframeAnimSet::Describe(Fields<ZRKeyframeAnimSet>& f) {
    f.Base<DataAsset>();
    FIELD(ClipIDs);
    FIELD(TrackedBoneIDs);
    FIELD(Clips);
}

void ZRKeyframeAnimDef::Describe(Fields<ZRKeyframeAnimDef>& f) {
    FIELD(ID);
    FIELD(Clip);
    FIELD(NumFrames);
}

void ZRKeyframeAnimTrackedBoneDef::Describe(Fields<ZRKeyframeAnimTrackedBoneDef>& f) {
    FIELD(ID);
    FIELD(NameInRig);
}

void ZRKeyframeAnimSetDef::Describe(Fields<ZRKeyframeAnimSetDef>& f) {
    f.Base<DataAsset>();
    FIELD(OutputAnimSet);
    FIELD(MeshTemplate);
    FIELD(AnimDefs);
    FIELD(BonesToTrack);
}
