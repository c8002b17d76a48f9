#pragma once

#include "game/presentation/input/GestureRecognizer.h"

enum class SwipeDirection { Left = 1, Right = 2, Up = 4, Down = 16 };
ENUM_NAMES(SwipeDirection, Left, Right, Up, Down);

// A quick swipe in any direction. It is recognised as soon as it is long enough, with the finger still down.
class ArbitrarySwipeGestureRecognizer final : public GestureRecognizer {
public:
    explicit ArbitrarySwipeGestureRecognizer(float minimumDistance = 150);  // scaled by the kit's distance modifier

    Vec2 startPoint() const { return _startPoint; }  // pixels
    Vec2 endPoint() const { return _endPoint; }
    std::string ToString() const override;

    Signal<ArbitrarySwipeGestureRecognizer&> gestureRecognizedEvent;
    float timeToSwipe = 0.5f;  // scaled seconds; 0 or less is no limit
    float swipeVelocity = 0;   // for its user to keep
    Vec2 completedSwipeDirection;
    SwipeDirection closestUDLRDirection = SwipeDirection::Left;

private:
    void TouchesBegan(std::span<const Touch> touches) override;
    void TouchesMoved(std::span<const Touch> touches) override;
    void TouchesEnded(std::span<const Touch>) override { SetState(State::FailedOrEnded); }
    void FireRecognizedEvent() override { gestureRecognizedEvent.Emit(*this); }

    float _minimumDistance;  // pixels
    Vec2 _startPoint;
    Vec2 _endPoint;
    double _startTime = 0;
};

// Every finger that comes down, at once.
class PressGestureRecognizer final : public GestureRecognizer {
public:
    const Touch& touch() const { return m_trackingTouches.at(0); }  // only inside a handler

    Signal<PressGestureRecognizer&> gestureRecognizedEvent;

private:
    void TouchesBegan(std::span<const Touch> touches) override;
    void FireRecognizedEvent() override { gestureRecognizedEvent.Emit(*this); }
};
