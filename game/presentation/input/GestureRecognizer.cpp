/*
 * Sorts a frame's touches into begun, moved and ended ones and passes each group to the subclass.
 * The subclass chooses which fingers to follow by adding them to m_trackingTouches, and reports
 * progress through SetState.
 */
#include "game/presentation/input/GestureRecognizer.h"

#include <fmt/format.h>

#include <algorithm>

void GestureRecognizer::Reset() {
    m_state = State::Possible;
    m_trackingTouches.clear();
}

std::string GestureRecognizer::ToString() const {
    return fmt::format("state: {}, touches: {}, zIndex: {}", EnumName(m_state), m_trackingTouches.size(), zIndex);
}

void GestureRecognizer::SetState(State state) {
    m_state = state;
    if (state == State::Recognized || state == State::RecognizedAndStillRecognizing) FireRecognizedEvent();
    // The reset comes after the event, so a handler can still read the state and the tracked
    // touches.
    if (state == State::Recognized || state == State::FailedOrEnded) Reset();
}

void GestureRecognizer::RecognizeTouches(std::span<const Touch> touches) {
    if (!enabled) return Reset();

    // These are copies because a handler may reach Reset, which clears m_trackingTouches.
    std::vector<Touch> began, moved, ended;
    for (const Touch& touch : touches) {
        if (touch.phase == TouchPhase::Began) {
            // The frame is checked only here; a finger already tracked may leave it.
            if (!boundaryFrame || boundaryFrame->Contains(touch.position)) began.push_back(touch);
            continue;
        }
        const auto tracked = std::ranges::find(m_trackingTouches, touch.fingerId, &Touch::fingerId);
        if (tracked == m_trackingTouches.end()) continue;
        *tracked = touch;
        if (touch.phase == TouchPhase::Moved) moved.push_back(touch);
        if (touch.IsOver()) ended.push_back(touch);
    }
    // Old fingers first, so that one which lifts makes room for one which comes down in the same frame.
    if (!moved.empty()) TouchesMoved(moved);
    if (!ended.empty()) TouchesEnded(ended);
    if (!began.empty()) TouchesBegan(began);
}
