#include "engine/input/Input.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <deque>
#include <functional>
#include <vector>

namespace {

// The keys or buttons of one device.
template <class Control>
class Switches {
public:
    bool IsHeld(Control control) const { return m_held[Index(control)]; }
    bool WentDown(Control control) const { return m_wentDown[Index(control)]; }
    bool WentUp(Control control) const { return m_wentUp[Index(control)]; }
    bool IsAnyHeld() const { return m_held.any(); }
    bool AnyWentDown() const { return m_wentDown.any(); }

    void BeginFrame() { m_wentDown = m_wentUp = {}; }

    // False when it has already switched in this frame.
    bool Set(Control control, bool down) {
        if (IsHeld(control) == down) return true;
        if (WentDown(control) || WentUp(control)) return false;
        m_held[Index(control)] = down;
        (down ? m_wentDown : m_wentUp)[Index(control)] = true;
        return true;
    }

    void ReleaseAll() {
        m_wentUp |= m_held;
        m_held = {};
    }

private:
    static size_t Index(Control control) { return static_cast<size_t>(control); }

    std::bitset<128> m_held, m_wentDown, m_wentUp;
};

}  // namespace

struct Input::State {
    // A change says false when it must wait for the next frame, and holds back those behind it.
    using Change = std::function<bool(State&)>;

    Touch* FindTouch(int fingerId);
    bool SetFinger(const Touch& wanted);
    bool LiftFinger(int fingerId);
    void PlaceMouse(Vec2 position);
    bool IsMouseFinger();

    std::deque<Change> changes;
    std::vector<Touch> touches;
    Switches<Key> keys;
    Switches<MouseButton> mouseButtons;
    Switches<PadButton> padButtons;
    std::array<float, static_cast<size_t>(PadAxis::RightTrigger) + 1> axes{};
    std::vector<Keystroke> keystrokes;
    std::string composition;
    Vec2 mousePosition, mouseDelta, wheel;
    bool hovering = false;
    bool hasMouse = false;
    bool hasTouchScreen = false;
    bool enteringText = false;
};

Touch* Input::State::FindTouch(int fingerId) {
    const auto found = std::ranges::find(touches, fingerId, &Touch::fingerId);
    return found == touches.end() ? nullptr : &*found;
}

bool Input::State::IsMouseFinger() {
    const Touch* touch = FindTouch(0);
    return touch && touch->fromMouse && !touch->IsOver();
}

void Input::State::PlaceMouse(Vec2 position) {
    mouseDelta += position - mousePosition;
    mousePosition = position;
}

bool Input::State::SetFinger(const Touch& wanted) {
    Touch* touch = FindTouch(wanted.fingerId);
    if (!touch) {
        touches.push_back(wanted);
        if (!wanted.fromMouse) hovering = false;
        if (wanted.fingerId != 0) return true;
        mousePosition = wanted.position;
        mouseButtons.Set(MouseButton::Left, true);
        return true;
    }
    if (touch->phase == TouchPhase::Began || touch->IsOver()) return false;

    if (wanted.position != touch->position) touch->phase = TouchPhase::Moved;
    touch->delta += wanted.position - touch->position;
    touch->position = wanted.position;
    touch->pressure = wanted.pressure;
    if (wanted.fingerId == 0) PlaceMouse(wanted.position);
    return true;
}

bool Input::State::LiftFinger(int fingerId) {
    Touch* touch = FindTouch(fingerId);
    if (!touch || touch->IsOver()) return true;
    if (touch->phase == TouchPhase::Began) return false;
    touch->phase = TouchPhase::Ended;
    if (fingerId == 0) mouseButtons.Set(MouseButton::Left, false);
    return true;
}

Input::Input() : m_state(std::make_unique<State>()) {}
Input::~Input() = default;

Input::State& Input::Now() { return *Instance().m_state; }

void Input::BeginFrame() {
    State& state = *m_state;
    std::erase_if(state.touches, [](const Touch& touch) { return touch.IsOver(); });
    for (Touch& touch : state.touches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }
    state.keys.BeginFrame();
    state.mouseButtons.BeginFrame();
    state.padButtons.BeginFrame();
    state.keystrokes.clear();
    state.mouseDelta = state.wheel = {};

    while (!state.changes.empty() && state.changes.front()(state)) state.changes.pop_front();
}

std::span<const Touch> Input::Touches() { return Now().touches; }
const Touch* Input::FindTouch(int fingerId) { return Now().FindTouch(fingerId); }
bool Input::HasTouchScreen() { return Now().hasTouchScreen; }

Vec2 Input::MousePosition() { return Now().mousePosition; }
Vec2 Input::MouseDelta() { return Now().mouseDelta; }
Vec2 Input::Wheel() { return Now().wheel; }
bool Input::HasMouse() { return Now().hasMouse; }
bool Input::IsHovering() { return Now().hovering; }

bool Input::IsHeld(Key key) { return Now().keys.IsHeld(key); }
bool Input::IsHeld(MouseButton button) { return Now().mouseButtons.IsHeld(button); }
bool Input::IsHeld(PadButton button) { return Now().padButtons.IsHeld(button); }
bool Input::WentDown(Key key) { return Now().keys.WentDown(key); }
bool Input::WentDown(MouseButton button) { return Now().mouseButtons.WentDown(button); }
bool Input::WentDown(PadButton button) { return Now().padButtons.WentDown(button); }
bool Input::WentUp(Key key) { return Now().keys.WentUp(key); }
bool Input::WentUp(MouseButton button) { return Now().mouseButtons.WentUp(button); }

bool Input::IsAnythingHeld() {
    return Now().keys.IsAnyHeld() || Now().mouseButtons.IsAnyHeld() || Now().padButtons.IsAnyHeld();
}

bool Input::AnythingWentDown() {
    return Now().keys.AnyWentDown() || Now().mouseButtons.AnyWentDown() || Now().padButtons.AnyWentDown();
}

float Input::Axis(PadAxis axis) { return Now().axes[static_cast<size_t>(axis)]; }

void Input::BeginTextEntry(Rect caret) {
    Now().enteringText = true;
    Instance().textEntryChanged.Emit(caret);
}

void Input::EndTextEntry() {
    Now().enteringText = false;
    Now().composition.clear();
    Instance().textEntryChanged.Emit(std::nullopt);
}

bool Input::IsEnteringText() { return Now().enteringText; }
std::span<const Keystroke> Input::Keystrokes() { return Now().keystrokes; }
const std::string& Input::Composition() { return Now().composition; }

void InputFeed::SetFinger(int fingerId, Vec2 position, float pressure) {
    const Touch touch{.fingerId = fingerId, .position = position, .pressure = Math::Clamp01(pressure)};
    Input::Now().changes.push_back([touch](Input::State& state) { return state.SetFinger(touch); });
}

void InputFeed::LiftFinger(int fingerId) {
    Input::Now().changes.push_back([fingerId](Input::State& state) { return state.LiftFinger(fingerId); });
}

void InputFeed::MoveMouse(Vec2 position) {
    Input::Now().changes.push_back([position](Input::State& state) {
        state.hasMouse = state.hovering = true;
        if (state.IsMouseFinger()) return state.SetFinger({.position = position, .fromMouse = true});
        if (const Touch* finger = state.FindTouch(0)) return !finger->IsOver();
        state.PlaceMouse(position);
        return true;
    });
}

void InputFeed::MouseLeftWindow() {
    Input::Now().changes.push_back([](Input::State& state) {
        state.hovering = false;
        return true;
    });
}

void InputFeed::TurnWheel(Vec2 notches) {
    Input::Now().changes.push_back([notches](Input::State& state) {
        state.wheel += notches;
        return true;
    });
}

void InputFeed::Set(Key key, bool down) {
    if (key == Key::None) return;
    Input::Now().changes.push_back([key, down](Input::State& state) {
        auto& keys = state.keys;
        if (!keys.Set(key, down)) return false;
        if (down)
            state.keystrokes.push_back({.key = key,
                                        .shift = keys.IsHeld(Key::LeftShift) || keys.IsHeld(Key::RightShift),
                                        .control = keys.IsHeld(Key::LeftControl) || keys.IsHeld(Key::RightControl)});
        return true;
    });
}

void InputFeed::Set(MouseButton button, bool down) {
    Input::Now().changes.push_back([button, down](Input::State& state) {
        if (button != MouseButton::Left) return state.mouseButtons.Set(button, down);
        if (!down) return !state.IsMouseFinger() || state.LiftFinger(0);
        if (const Touch* finger = state.FindTouch(0)) return !finger->IsOver();
        return state.SetFinger({.position = state.mousePosition, .fromMouse = true});
    });
}

void InputFeed::Set(PadButton button, bool down) {
    Input::Now().changes.push_back([button, down](Input::State& state) { return state.padButtons.Set(button, down); });
}

void InputFeed::Set(PadAxis axis, float value) {
    Input::Now().changes.push_back([axis, value](Input::State& state) {
        state.axes[static_cast<size_t>(axis)] = Math::Clamp(value, -1.f, 1.f);
        return true;
    });
}

void InputFeed::Type(std::string text) {
    Input::Now().changes.push_back([text = std::move(text)](Input::State& state) {
        state.composition.clear();
        state.keystrokes.push_back({.text = text});
        return true;
    });
}

void InputFeed::Compose(std::string text) {
    Input::Now().changes.push_back([text = std::move(text)](Input::State& state) {
        state.composition = text;
        return true;
    });
}

void InputFeed::ReleasePads() {
    Input::Now().changes.push_back([](Input::State& state) {
        state.padButtons.ReleaseAll();
        state.axes = {};
        return true;
    });
}

void InputFeed::SetTouchScreenPresent(bool present) { Input::Now().hasTouchScreen = present; }

void InputFeed::CancelAll() {
    Input::Now().changes.push_back([](Input::State& state) {
        if (std::ranges::count(state.touches, TouchPhase::Began, &Touch::phase) > 0) return false;
        for (Touch& touch : state.touches)
            if (!touch.IsOver()) touch.phase = TouchPhase::Canceled;
        state.keys.ReleaseAll();
        state.mouseButtons.ReleaseAll();
        state.padButtons.ReleaseAll();
        state.axes = {};
        return true;
    });
}

bool InputFeed::IsDrained() { return Input::Now().changes.empty(); }
