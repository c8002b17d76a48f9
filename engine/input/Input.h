#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "engine/input/Controls.h"
#include "engine/math/Geometry.h"

// One finger on the screen. Each begins in one frame and ends in a later one, however short the tap.
struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Vec2 delta;          // since the last frame
    float pressure = 0;  // 0 to 1; 0 where the device cannot tell
    bool fromMouse = false;

    bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
};

// What a text field hears: typed text, or else a key that went down or repeats.
struct Keystroke {
    std::string text;  // UTF-8
    Key key = Key::None;
    bool shift = false;
    bool control = false;
};

// What the player is doing, as it stood at the start of this frame. Positions are pixels from the window's lower left.
// The left mouse button is finger 0, and finger 0 answers as the mouse's position and left button. All pads answer as
// one. InputFeed is the way in, for devices and tests alike.
class Input : public Service<Input> {
public:
    Input();
    ~Input();

    static std::span<const Touch> Touches();  // the oldest first, with those that ended in this frame
    static const Touch* FindTouch(int fingerId);
    static bool HasTouchScreen();

    static Vec2 MousePosition();
    static Vec2 MouseDelta();
    static Vec2 Wheel();       // notches in this frame; y is positive away from the player
    static bool HasMouse();    // one has moved
    static bool IsHovering();  // the mouse is over the window, and was used more lately than a finger

    static bool IsHeld(Key key);
    static bool IsHeld(MouseButton button);
    static bool IsHeld(PadButton button);
    static bool WentDown(Key key);
    static bool WentDown(MouseButton button);
    static bool WentDown(PadButton button);
    static bool WentUp(Key key);
    static bool WentUp(MouseButton button);
    static bool IsAnythingHeld();  // a key or a button
    static bool AnythingWentDown();

    static float Axis(PadAxis axis);

    // Between these two the system composes text, with its candidates or its keyboard beside `caret`, and the keys do
    // not move the selection. Begin again to tell of a caret that has moved.
    static void BeginTextEntry(Rect caret);
    static void EndTextEntry();
    static bool IsEnteringText();
    static std::span<const Keystroke> Keystrokes();  // of this frame, in order
    static const std::string& Composition();         // what an input method has not yet made into text

    Signal<std::optional<Rect>> textEntryChanged;  // none: it has ended

    void BeginFrame();

private:
    friend class InputFeed;
    struct State;
    static State& Now();

    std::unique_ptr<State> m_state;
};

// What devices, sessions and tests tell Input. It shows from the next frame, in the order of the calls; a release waits
// for the frame after its press.
class InputFeed {
public:
    static void SetFinger(int fingerId, Vec2 position, float pressure = 0);  // puts it down or moves it
    static void LiftFinger(int fingerId);
    static void MoveMouse(Vec2 position);
    static void MouseLeftWindow();
    static void TurnWheel(Vec2 notches);

    static void Set(Key key, bool down);  // down again while it is held: a repeat
    static void Set(MouseButton button, bool down);
    static void Set(PadButton button, bool down);
    static void Set(PadAxis axis, float value);
    template <class Control>
    static void Tap(Control control) {
        Set(control, true);
        Set(control, false);
    }

    static void Type(std::string text);
    static void Compose(std::string text);

    static void ReleasePads();  // the last one has gone
    static void SetTouchScreenPresent(bool present);
    static void CancelAll();  // touches end as canceled, keys and buttons come up

    static bool IsDrained();  // all that was fed has shown
};
