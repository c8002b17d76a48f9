#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kMostLapsAStep = 8;  // a tiny clip at a huge speed must not flood its receivers

}  // namespace

Vec4 ClipTrack::Evaluate(float time) const {
    Vec4 value;
    for (size_t lane = 0; lane < lanes.size(); ++lane) value[static_cast<int>(lane)] = lanes[lane].Evaluate(time);
    return value;
}

float AnimationClip::TimeInClip(float time, WrapMode mode) const {
    if (length <= 0) return 0;
    switch (mode) {
    case WrapMode::Loop: return Math::Repeat(time, length);
    case WrapMode::PingPong: return Math::PingPong(time, length);
    case WrapMode::Once:
    case WrapMode::Hold: break;
    }
    return Math::Clamp(time, 0.f, length);
}

RootMotion AnimationClip::MotionBetween(float from, float to) const {
    if (length <= 0) return {};
    const float fromLap = wrap == WrapMode::Loop ? std::floor(from / length) : 0;
    const float toLap = wrap == WrapMode::Loop ? std::floor(to / length) : 0;
    const auto at = [&](const ClipTrack& track, float time, float lap) {
        return track.Evaluate(wrap == WrapMode::Loop ? time - lap * length : TimeInClip(time, wrap));
    };
    const auto change = [&](const ClipTrack& track) {
        const Vec4 wholeLap = track.Evaluate(length) - track.Evaluate(0);
        return at(track, to, toLap) - at(track, from, fromLap) + wholeLap * (toLap - fromLap);
    };
    return {Vec3(change(rootTravel)), change(rootYaw).x};
}

RecycledVector<const ClipEvent*> AnimationClip::EventsBetween(float from, float to, WrapMode mode,
                                                              bool starting) const {
    RecycledVector<const ClipEvent*> met;
    if (events.empty()) return met;

    const float low = std::min(from, to), high = std::max(from, to);
    const auto consider = [&](const ClipEvent& event, float time) {
        if (time >= low && time <= high && (starting || time != from)) met.push_back(&event);
    };
    const bool repeats = length > 0 && (mode == WrapMode::Loop || mode == WrapMode::PingPong);
    // The lap before counts too, for an event at its very end; but not when nothing of that lap was played.
    const float firstLap = repeats ? std::floor(low / length) - (from > to ? 1 : 0) : 0;
    for (int count = 0; count < (repeats ? kMostLapsAStep : 1); ++count) {
        const float lap = firstLap + static_cast<float>(count);
        if (lap * length > high) break;
        if (mode == WrapMode::PingPong && std::fmod(lap, 2.f) != 0) {
            for (auto event = events.rbegin(); event != events.rend(); ++event)
                if (event->time > 0 && event->time < length) consider(*event, (lap + 1) * length - event->time);
        } else {
            for (const ClipEvent& event : events) consider(event, lap * length + event.time);
        }
    }
    if (from > to) std::ranges::reverse(met);
    return met;
}
