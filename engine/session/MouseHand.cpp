#include "engine/session/MouseHand.h"

#include <SDL.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <functional>
#include <thread>

#include "engine/app/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"

namespace {

constexpr std::chrono::seconds kLongestAnswer{30};  // of a very busy machine
constexpr std::chrono::microseconds kGlance{100};

struct RealPointer {
    ~RealPointer() {
        if (!xdotool) return;
        fmt::print(xdotool, "mouseup 1\nmouseup 2\nmouseup 3\n");  // or the desktop would go on dragging
        pclose(xdotool);
    }

    // Returns once the window has heard of it. So the game sees it in its next frame, however busy the machine is.
    void Do(const std::string& command, const std::function<bool()>& isDone) const;

    FILE* xdotool = nullptr;  // does each line as it comes
};

void RealPointer::Do(const std::string& command, const std::function<bool()>& isDone) const {
    fmt::print(xdotool, "{}\n", command);
    std::fflush(xdotool);
    const auto giveUp = std::chrono::steady_clock::now() + kLongestAnswer;
    while (std::chrono::steady_clock::now() < giveUp) {
        Window::Instance().PumpEvents();
        if (isDone()) return;
        std::this_thread::sleep_for(kGlance);
    }
    Log::Error(fmt::format("the window never heard of this from the real mouse: {}", command));
    Engine::Instance().Quit();
}

int SystemButton(MouseButton button) {
    switch (button) {
    case MouseButton::Left: return SDL_BUTTON_LEFT;
    case MouseButton::Right: return SDL_BUTTON_RIGHT;
    case MouseButton::Middle: return SDL_BUTTON_MIDDLE;
    }
    return 0;
}

}  // namespace

void MouseHand::TakeRealPointer() {
    RealPointer& pointer = PerRun<RealPointer>();
    if (pointer.xdotool) return;
    pointer.xdotool = popen("exec xdotool - >/dev/null", "w");
    std::signal(SIGPIPE, SIG_IGN);  // should xdotool end before the game, Do reports it
    fmt::print(pointer.xdotool, "search --onlyvisible --pid {}\n", getpid());
    Move(Vec2(Window::Instance().Width(), Window::Instance().Height()) / 2.f);
}

void MouseHand::Move(Vec2 position) {
    const RealPointer& pointer = PerRun<RealPointer>();
    if (!pointer.xdotool) return InputFeed::MoveMouse(position);
    const Window& window = Window::Instance();
    const int x = std::clamp(static_cast<int>(position.x), 0, window.Width() - 1);
    const int y = std::clamp(static_cast<int>(window.Height() - position.y), 0, window.Height() - 1);
    pointer.Do(fmt::format("mousemove --window %1 {} {}", x, y), [x, y] {
        int heardX = 0, heardY = 0;
        SDL_GetMouseState(&heardX, &heardY);
        return heardX == x && heardY == y;
    });
}

void MouseHand::Set(MouseButton button, bool down) {
    const RealPointer& pointer = PerRun<RealPointer>();
    if (!pointer.xdotool) return InputFeed::Set(button, down);
    const int number = SystemButton(button);  // the same for both
    pointer.Do(fmt::format("mouse{} {}", down ? "down" : "up", number),
               [number, down] { return ((SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON(number)) != 0) == down; });
}
