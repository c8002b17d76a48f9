#include "engine/input/InputDevices.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"

namespace {

constexpr float kAxisDeadZone = 0.15f;  // of the full travel; a stick at rest is never quite centred

Key KeyAfter(Key first, int count) { return static_cast<Key>(static_cast<int>(first) + count); }

Key KeyOf(const SDL_Keysym& symbol) {
    const SDL_Keycode code = symbol.sym;
    if (code >= SDLK_a && code <= SDLK_z) return KeyAfter(Key::A, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return KeyAfter(Key::Digit0, code - SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12) return KeyAfter(Key::F1, code - SDLK_F1);

    static constexpr std::pair<SDL_Keycode, Key> kNamedKeys[] = {{SDLK_ESCAPE, Key::Escape},
                                                                 {SDLK_AC_BACK, Key::Escape},
                                                                 {SDLK_RETURN, Key::Return},
                                                                 {SDLK_KP_ENTER, Key::Return},
                                                                 {SDLK_SPACE, Key::Space},
                                                                 {SDLK_TAB, Key::Tab},
                                                                 {SDLK_BACKSPACE, Key::Backspace},
                                                                 {SDLK_DELETE, Key::Delete},
                                                                 {SDLK_INSERT, Key::Insert},
                                                                 {SDLK_HOME, Key::Home},
                                                                 {SDLK_END, Key::End},
                                                                 {SDLK_PAGEUP, Key::PageUp},
                                                                 {SDLK_PAGEDOWN, Key::PageDown},
                                                                 {SDLK_LEFT, Key::Left},
                                                                 {SDLK_RIGHT, Key::Right},
                                                                 {SDLK_UP, Key::Up},
                                                                 {SDLK_DOWN, Key::Down},
                                                                 {SDLK_LSHIFT, Key::LeftShift},
                                                                 {SDLK_RSHIFT, Key::RightShift},
                                                                 {SDLK_LCTRL, Key::LeftControl},
                                                                 {SDLK_RCTRL, Key::RightControl},
                                                                 {SDLK_LALT, Key::LeftAlt},
                                                                 {SDLK_RALT, Key::RightAlt}};
    for (const auto& [named, key] : kNamedKeys)
        if (named == code) return key;

    // A keyboard of another alphabet still pastes with the key that lies where V does.
    const bool isLetterPlace = symbol.scancode >= SDL_SCANCODE_A && symbol.scancode <= SDL_SCANCODE_Z;
    return isLetterPlace && code > SDLK_DELETE ? KeyAfter(Key::A, symbol.scancode - SDL_SCANCODE_A) : Key::None;
}

std::optional<MouseButton> MouseButtonOf(int button) {
    switch (button) {
    case SDL_BUTTON_LEFT: return MouseButton::Left;
    case SDL_BUTTON_RIGHT: return MouseButton::Right;
    case SDL_BUTTON_MIDDLE: return MouseButton::Middle;
    }
    return std::nullopt;
}

// PadButton and PadAxis follow the system's order, but for its guide button, which is not the game's.
void FeedPadButton(const SDL_ControllerButtonEvent& event) {
    if (event.button == SDL_CONTROLLER_BUTTON_GUIDE || event.button > SDL_CONTROLLER_BUTTON_DPAD_RIGHT) return;
    const int index = event.button - (event.button > SDL_CONTROLLER_BUTTON_GUIDE ? 1 : 0);
    InputFeed::Set(static_cast<PadButton>(index), event.state == SDL_PRESSED);
}

// All pads answer as one: what is pushed furthest counts, and not the trembling of one that lies about.
void FeedPadAxis(const SDL_ControllerAxisEvent& event, const std::vector<SDL_GameController*>& pads) {
    if (event.axis > SDL_CONTROLLER_AXIS_TRIGGERRIGHT) return;
    int furthest = event.value;
    for (SDL_GameController* pad : pads) {
        const int value = SDL_GameControllerGetAxis(pad, static_cast<SDL_GameControllerAxis>(event.axis));
        if (std::abs(value) > std::abs(furthest)) furthest = value;
    }
    const auto axis = static_cast<PadAxis>(event.axis);
    const float travel = static_cast<float>(furthest) / SDL_JOYSTICK_AXIS_MAX;
    const float value = std::copysign(Math::InverseLerp(kAxisDeadZone, 1, std::abs(travel)), travel);
    InputFeed::Set(axis, axis == PadAxis::LeftY || axis == PadAxis::RightY ? -value : value);
}

}  // namespace

InputDevices::InputDevices(Window& window) : m_window(window) {
    m_events = window.systemEvent.Listen([this](const SDL_Event& event) { Handle(event); });
    if (!window.IsShown()) return;

    m_textEntry = Input::Instance().textEntryChanged.Listen([this](std::optional<Rect> caret) { SetTextEntry(caret); });
    SDL_StopTextInput();
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    InputFeed::SetTouchScreenPresent(SDL_GetNumTouchDevices() > 0);
    // The system tells of the mouse only once it is over the window. Until then, hints would speak of fingers.
    if (!Input::HasTouchScreen()) InputFeed::MoveMouse(FromPoints(-1, -1));
    m_padsStarted = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    if (!m_padsStarted) Log::Warning(fmt::format("pads will not work: {}", SDL_GetError()));
}

InputDevices::~InputDevices() {
    for (SDL_GameController* pad : m_pads) SDL_GameControllerClose(pad);
    if (m_padsStarted) SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void InputDevices::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: InputFeed::Set(KeyOf(event.key.keysym), event.type == SDL_KEYDOWN); break;
    case SDL_TEXTINPUT: InputFeed::Type(event.text.text); break;
    case SDL_TEXTEDITING: InputFeed::Compose(event.edit.text); break;
    case SDL_MOUSEMOTION: InputFeed::MoveMouse(FromPoints(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        InputFeed::MoveMouse(FromPoints(event.button.x, event.button.y));
        if (const auto button = MouseButtonOf(event.button.button))
            InputFeed::Set(*button, event.type == SDL_MOUSEBUTTONDOWN);
        break;
    case SDL_MOUSEWHEEL: InputFeed::TurnWheel({event.wheel.preciseX, event.wheel.preciseY}); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: HandleFinger(event.tfinger); break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP: FeedPadButton(event.cbutton); break;
    case SDL_CONTROLLERAXISMOTION: FeedPadAxis(event.caxis, m_pads); break;
    case SDL_CONTROLLERDEVICEADDED: OpenPad(event.cdevice.which); break;
    case SDL_CONTROLLERDEVICEREMOVED: CloseDetachedPads(); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_LEAVE) InputFeed::MouseLeftWindow();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
            InputFeed::CancelAll();
            m_fingerIds.clear();
        }
        break;
    }
}

void InputDevices::HandleFinger(const SDL_TouchFingerEvent& finger) {
    // A laptop's touch pad reports fingers too, but they are not on the screen.
    if (m_window.IsShown() && SDL_GetTouchDeviceType(finger.touchId) > SDL_TOUCH_DEVICE_DIRECT) return;

    const std::pair<int64_t, int64_t> systemId{finger.touchId, finger.fingerId};
    if (finger.type == SDL_FINGERDOWN) m_fingerIds.try_emplace(systemId, FreeFingerId());
    const auto known = m_fingerIds.find(systemId);
    if (known == m_fingerIds.end()) return;

    InputFeed::SetTouchScreenPresent(true);
    InputFeed::SetFinger(known->second, {finger.x * m_window.Width(), (1 - finger.y) * m_window.Height()},
                         finger.pressure);
    if (finger.type != SDL_FINGERUP) return;
    InputFeed::LiftFinger(known->second);
    m_fingerIds.erase(known);
}

int InputDevices::FreeFingerId() const {
    int id = 0;
    while (std::ranges::any_of(m_fingerIds, [id](const auto& finger) { return finger.second == id; })) ++id;
    return id;
}

Vec2 InputDevices::FromPoints(int x, int y) const {
    const float scale = m_window.PixelsPerPoint();
    return {(x + 0.5f) * scale, m_window.Height() - (y + 0.5f) * scale};
}

void InputDevices::OpenPad(int deviceIndex) {
    SDL_GameController* pad = SDL_GameControllerOpen(deviceIndex);
    if (!pad) return Log::Warning(fmt::format("cannot use a pad: {}", SDL_GetError()));
    m_pads.push_back(pad);
}

void InputDevices::CloseDetachedPads() {
    std::erase_if(m_pads, [](SDL_GameController* pad) {
        if (SDL_GameControllerGetAttached(pad)) return false;
        SDL_GameControllerClose(pad);
        return true;
    });
    if (m_pads.empty()) InputFeed::ReleasePads();
}

void InputDevices::SetTextEntry(const std::optional<Rect>& caret) {
    if (!caret) return SDL_StopTextInput();

    const auto points = [this](float pixels) { return Math::RoundToInt(pixels / m_window.PixelsPerPoint()); };
    const SDL_Rect place{points(caret->x), points(m_window.Height() - caret->Max().y), points(caret->width),
                         points(caret->height)};
    SDL_SetTextInputRect(&place);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}
