/*
 * Recognises swipes in any direction and presses. A swipe follows one finger from where it came
 * down and is recognised as soon as it has gone far enough, without waiting for it to lift. A
 * press fires at first contact.
 */
#include "game/presentation/input/GestureRecognizers.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/core/Time.h"
#include "game/presentation/input/GestureKit.h"

namespace {

SwipeDirection ClosestDirection(Vec2 way) {
    // A tie counts as vertical: (3, 3) is Up.
    if (std::abs(way.y) < std::abs(way.x)) return way.x > 0 ? SwipeDirection::Right : SwipeDirection::Left;
    return way.y > 0 ? SwipeDirection::Up : SwipeDirection::Down;
}

}  // namespace

// The distance is scaled once, so changing the modifier later affects only recognisers made
// afterwards.
ArbitrarySwipeGestureRecognizer::ArbitrarySwipeGestureRecognizer(float minimumDistance)
    : _minimumDistance(GestureKit::Instance().runtimeDistanceModifier * minimumDistance) {}

std::string ArbitrarySwipeGestureRecognizer::ToString() const {
    const auto text = [](Vec2 point) { return fmt::format("({:.1f}, {:.1f})", point.x, point.y); };
    return fmt::format("{0}, start point: {1}, end point: {2}, closest UDLR: {3}", GestureRecognizer::ToString(),
                       text(_startPoint), text(_endPoint), EnumName(closestUDLRDirection));
}

void ArbitrarySwipeGestureRecognizer::TouchesBegan(std::span<const Touch> touches) {
    if (GetState() != State::Possible) return;
    _startPoint = touches.front().position;
    _startTime = Time::Now();
    m_trackingTouches.push_back(touches.front());
    SetState(State::Began);
}

void ArbitrarySwipeGestureRecognizer::TouchesMoved(std::span<const Touch> touches) {
    if (GetState() != State::Began) return;
    // A timeToSwipe of 0 or less means no time limit.
    if (timeToSwipe > 0 && Time::Now() - _startTime > timeToSwipe) return SetState(State::FailedOrEnded);

    _endPoint = touches.front().position;
    const Vec2 way = _endPoint - _startPoint;
    if (Math::LengthSquared(way) <= _minimumDistance * _minimumDistance) return;
    // Both directions are set before SetState, which fires the event that may read them.
    completedSwipeDirection = Math::Normalized(way);
    closestUDLRDirection = ClosestDirection(way);
    SetState(State::Recognized);
}

void PressGestureRecognizer::TouchesBegan(std::span<const Touch> touches) {
    if (GetState() != State::Possible) return;
    for (const Touch& pressed : touches) {
        m_trackingTouches.push_back(pressed);
        FireRecognizedEvent();
        // Each finger fires its own event. Ending this way resets the recogniser for the next
        // finger, whereas Recognized would fire a second time.
        SetState(State::FailedOrEnded);
    }
}
