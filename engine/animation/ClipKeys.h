#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"

// How a value comes to a key from the one before. In gathers speed and strikes; Out sets off fast and settles.
enum class Ease { Smooth, Linear, In, Out, Step };
ENUM_NAMES(Ease, Smooth, Linear, In, Out, Step)

// One key of a clip as it is written: "0.6 Out: 0 25 0".
struct ClipKey {
    float time = 0;
    Ease ease = Ease::Smooth;
    std::string_view text;
    Vec4 value;  // the text, once it is known what the track moves
};

// Keys are parted by ";". A lone value without a time holds throughout. None when a time or an ease is unreadable.
std::optional<std::vector<ClipKey>> SplitKeys(std::string_view text, Ease usual);

// One lane of keys that are sorted by time. With a `loopLength` above 0 the curve runs on without a kink from its end
// into its start, which it comes back to by itself unless a key stands at the end.
Curve CurveThrough(std::span<const ClipKey> keys, int lane, float loopLength);
