#include "engine/core/Time.h"

#include <algorithm>
#include <chrono>

namespace {
double SteadySeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

Time::Clocks Time::s_now;

double Time::RealSinceStart() { return s_now.steppedByHand ? s_now.unscaledTime : SteadySeconds() - s_now.startedAt; }

void Time::SetScale(float scale) { s_now.scale = scale > 0 ? scale : 0; }

void Time::Begin(bool steppedByHand) { s_now = {.startedAt = SteadySeconds(), .steppedByHand = steppedByHand}; }

void Time::Advance(float unscaledSeconds) {
    s_now.unscaledDelta = unscaledSeconds;
    s_now.delta = std::min(unscaledSeconds, kLongestStep) * s_now.scale;
    s_now.unscaledTime += s_now.unscaledDelta;
    s_now.time += s_now.delta;
    ++s_now.frame;
}
