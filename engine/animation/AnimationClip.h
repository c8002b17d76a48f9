#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Recycled.h"
#include "engine/data/Argument.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"

struct AssetFile;
struct FieldType;

// What happens at a clip's end. Once stops there; Hold shows the last pose but counts as playing on.
enum class WrapMode { Once, Loop, PingPong, Hold };
ENUM_NAMES(WrapMode, Once, Loop, PingPong, Hold)

// The one thing that a track moves.
struct TrackTarget {
    enum class Kind {
        Position,
        Rotation,
        Scale,
        Reach,  // where the end of a limb is, against its place at rest
        Active,
        Enabled,
        Numbers,    // a field of one to four floats
        Integer,    // an int field
        Text,       // any other field, set from its text form: flags, names, sprites
        Parameter,  // a float of the Animator
    };

    Kind kind = Kind::Position;
    std::string path;  // of the object, or the parameter's name
    const ClassInfo* component = nullptr;
    const FieldType* fieldType = nullptr;
    ptrdiff_t offset = 0;  // of the field in the component
    int lanes = 3;

    bool operator==(const TrackTarget&) const = default;
};

struct ClipTrack {
    TrackTarget target;
    bool relative = false;  // to the joint's rest pose
    float delay = 0;        // seconds
    std::vector<Curve> lanes;
    std::vector<std::string> texts;  // of a Text target, whose one lane is an index into these

    Vec4 Evaluate(float time) const;
};

struct ClipEvent {
    float time = 0;
    std::string path;  // of the receiver; empty for the animated object
    std::string operation;
    std::vector<Argument> arguments;
};

// How far a clip carries its object, along the object's own axes.
struct RootMotion {
    Vec3 travel;
    float yaw = 0;  // degrees
};

// A movement of objects and their fields over time, from a ".clip" file (docs/animation.md).
class AnimationClip final : public Asset {
public:
    using AssetKind = AnimationClip;
    static std::shared_ptr<AnimationClip> Read(const AssetFile& file);

    float length = 0;  // seconds
    WrapMode wrap = WrapMode::Once;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;  // by time
    ClipTrack rootTravel, rootYaw;

    // The times below are seconds of play, which run on beyond the length and may run backwards.
    float TimeInClip(float time, WrapMode mode) const;
    RootMotion MotionBetween(float from, float to) const;
    // In the order in which they are met. One that stands at `from` counts only when the clip starts there.
    RecycledVector<const ClipEvent*> EventsBetween(float from, float to, WrapMode mode, bool starting) const;
};
