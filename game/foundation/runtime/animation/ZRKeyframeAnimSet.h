#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class AnimationClip;
class Mesh;
class SceneObject;

// The baked movements of a crowd figure, and what tools/bake-keyframes makes them from.

struct ZRKeyframeAnimBoneTranform {
    static void Describe(Fields<ZRKeyframeAnimBoneTranform>& f);

    Vec3 vPos;
    Quat qOrient;
};

// One movement as whole meshes, all of the same vertices.
class ZRKeyframeAnimClip : public DataAsset {
public:
    static void Describe(Fields<ZRKeyframeAnimClip>& f);

    int GetNumFrames() const { return static_cast<int>(Keyframes.size()); }
    const std::shared_ptr<Mesh>& GetFrame(int i) const { return Keyframes.at(i); }
    void AddKeyframe(std::shared_ptr<Mesh> mesh) { Keyframes.push_back(std::move(mesh)); }
    bool FootstepAudio(int i) const { return i >= 0 && i < std::ssize(FootstepFrames) && FootstepFrames[i]; }
    bool GetLooping() const { return Looping; }
    void SetLooping(bool looping) { Looping = looping; }
    float GetDuration() const { return Duration; }
    void SetDuration(float seconds) { Duration = seconds; }
    ZRKeyframeAnimBoneTranform GetBoneTransform(int iTrackedBoneID, int iKeyframeIdx, float fLerp) const;

    float Duration = 1;  // seconds
    bool Looping = true;
    std::vector<std::shared_ptr<Mesh>> Keyframes;
    // Bone by bone, one for each keyframe and one more for the last to blend towards.
    std::vector<ZRKeyframeAnimBoneTranform> TrackedBones;
    std::vector<bool> FootstepFrames;
};

class ZRKeyframeAnimSet : public DataAsset {
public:
    static void Describe(Fields<ZRKeyframeAnimSet>& f);

    std::vector<std::string> ClipIDs;
    std::vector<std::string> TrackedBoneIDs;
    std::vector<std::shared_ptr<ZRKeyframeAnimClip>> Clips;  // in the order of their ids
};

struct ZRKeyframeAnimDef {
    static void Describe(Fields<ZRKeyframeAnimDef>& f);

    std::string ID;
    std::shared_ptr<AnimationClip> Clip;
    int NumFrames = 0;
};

struct ZRKeyframeAnimTrackedBoneDef {
    static void Describe(Fields<ZRKeyframeAnimTrackedBoneDef>& f);

    std::string ID;
    std::string NameInRig;
};

class ZRKeyframeAnimSetDef : public DataAsset {
public:
    static void Describe(Fields<ZRKeyframeAnimSetDef>& f);

    std::string OutputAnimSet;  // the path that the baked set gets
    Ref<SceneObject> MeshTemplate;
    std::vector<ZRKeyframeAnimDef> AnimDefs;
    std::vector<ZRKeyframeAnimTrackedBoneDef> BonesToTrack;
};
