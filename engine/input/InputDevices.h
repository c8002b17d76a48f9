#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/math/Geometry.h"

class Window;
struct SDL_TouchFingerEvent;
struct _SDL_GameController;
union SDL_Event;

// The machine's mouse, keyboard, touch screen and pads: it feeds Input with what a real window hears of them.
class InputDevices {
public:
    explicit InputDevices(Window& window);
    ~InputDevices();
    InputDevices(const InputDevices&) = delete;
    InputDevices& operator=(const InputDevices&) = delete;

private:
    void Handle(const SDL_Event& event);
    void HandleFinger(const SDL_TouchFingerEvent& finger);
    int FreeFingerId() const;
    Vec2 FromPoints(int x, int y) const;
    void OpenPad(int deviceIndex);
    void CloseDetachedPads();
    void SetTextEntry(const std::optional<Rect>& caret);

    Window& m_window;
    std::map<std::pair<int64_t, int64_t>, int> m_fingerIds;  // by the system's screen and finger
    std::vector<_SDL_GameController*> m_pads;
    bool m_padsStarted = false;
    Subscription m_events, m_textEntry;
};
