#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/input/Input.h"

// Watches fingers for one kind of gesture, once it has been added to the GestureKit.
class GestureRecognizer {
public:
    enum class State { Possible, Began, FailedOrEnded, RecognizedAndStillRecognizing, Recognized };
    friend ENUM_NAMES(State, Possible, Began, FailedOrEnded, RecognizedAndStillRecognizing, Recognized);

    virtual ~GestureRecognizer() = default;

    State GetState() const { return m_state; }
    void Reset();
    virtual std::string ToString() const;

    bool enabled = true;
    int zIndex = 0;                     // higher ones hear first
    std::optional<Rect> boundaryFrame;  // pixels; fingers that come down outside it are not heard of

protected:
    // The two recognised states fire the event; the two final ones then reset.
    void SetState(State state);

    // Each gets at least one touch. Only tracked ones are heard to move and end.
    virtual void TouchesBegan(std::span<const Touch>) {}
    virtual void TouchesMoved(std::span<const Touch>) {}
    virtual void TouchesEnded(std::span<const Touch>) {}
    virtual void FireRecognizedEvent() = 0;

    std::vector<Touch> m_trackingTouches;

private:
    friend class GestureKit;
    void RecognizeTouches(std::span<const Touch> touches);

    State m_state = State::Possible;
};
