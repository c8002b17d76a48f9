#include "engine/animation/ClipKeys.h"

#include <limits>

#include "engine/data/Values.h"

namespace {

std::vector<ClipKey> WithNeighbouringLaps(std::span<const ClipKey> keys, float length) {
    // Keys at both ends say themselves how a lap closes: a wheel's 0 and 360 must go on to 720.
    const bool closed = keys.size() > 1 && keys.back().time - keys.front().time >= length;
    const Vec4 gain = closed ? keys.back().value - keys.front().value : Vec4();
    std::vector<ClipKey> laps;
    for (const float lap : {-1.f, 0.f, 1.f}) {
        for (ClipKey key : keys.subspan(closed && lap > -1 ? 1 : 0)) {
            key.time += lap * length;
            key.value += lap * gain;
            laps.push_back(key);
        }
    }
    return laps;
}

void ShapeSegment(Curve::Key& from, Curve::Key& to, Ease ease) {
    constexpr float kHold = std::numeric_limits<float>::infinity();
    const float slope = (to.value - from.value) / (to.time - from.time);
    switch (ease) {
    case Ease::Smooth: break;
    case Ease::Linear: from.outSlope = to.inSlope = slope; break;
    case Ease::In: from.outSlope = 0, to.inSlope = 2 * slope; break;
    case Ease::Out: from.outSlope = 2 * slope, to.inSlope = 0; break;
    case Ease::Step: from.outSlope = to.inSlope = kHold; break;
    }
}

}  // namespace

std::optional<std::vector<ClipKey>> SplitKeys(std::string_view text, Ease usual) {
    if (text.find_first_of(":;") == text.npos) return std::vector<ClipKey>{{0, usual, Strings::Trim(text)}};

    std::vector<ClipKey> keys;
    for (const std::string_view piece : Strings::Split(text, ';')) {
        if (Strings::Trim(piece).empty()) continue;
        const size_t colon = piece.find(':');
        if (colon == piece.npos) return std::nullopt;
        const auto head = Strings::Words(piece.substr(0, colon));
        ClipKey& key = keys.emplace_back(ClipKey{0, usual, Strings::Trim(piece.substr(colon + 1))});
        if (head.empty() || head.size() > 2 || !ParseValue(head[0], key.time) || key.time < 0) return std::nullopt;
        if (head.size() == 2 && !ParseValue(head[1], key.ease)) return std::nullopt;
    }
    return keys;
}

Curve CurveThrough(std::span<const ClipKey> keys, int lane, float loopLength) {
    const std::vector<ClipKey> all =
        loopLength > 0 ? WithNeighbouringLaps(keys, loopLength) : std::vector(keys.begin(), keys.end());
    std::vector<Curve::Key> points;
    std::vector<Ease> eases;
    for (const ClipKey& key : all) {
        if (!points.empty() && key.time <= points.back().time) continue;
        points.push_back({key.time, key.value[lane]});
        eases.push_back(key.ease);
    }
    points = Curve::Smooth(std::move(points)).Keys();
    for (size_t i = 1; i < points.size(); ++i) ShapeSegment(points[i - 1], points[i], eases[i]);
    return Curve(std::move(points));
}
