#include "engine/platform/Window.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "engine/app/Engine.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/DisplayLoss.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Texture.h"

namespace {

constexpr int kLongestWindowSide = 8192;  // pixels
constexpr int kSmallestWindowWidth = 320;
constexpr int kSmallestWindowHeight = 180;
constexpr int kUsualRefreshRate = 60;  // hertz
constexpr int kRoomForTitleBar = 40;   // points
constexpr const char* kFullScreenKey = "FullScreen";

// Tried in this order, unless SDL_VIDEODRIVER names another. X11 comes first because DisplayLoss can then save the game
// when the desktop ends; under Wayland the library that draws the title bar ends the program at once. The last one
// starts only where there is no display, which Open then reports. SDL's third version would not try it by itself.
constexpr const char* kVideoDrivers = "x11,wayland,kmsdrm,offscreen";

bool VideoDriverShowsNothing() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy" || driver == "evdev";
}

// A run that is stepped by hand comes out the same for everybody.
bool BeginsInFullScreen(const EngineOptions& options) {
    const bool remembers = options.clock == EngineOptions::Clock::Real;
    return options.fullScreen.value_or(remembers && Preferences::GetInt(kFullScreenKey));
}

// Beyond the screen's edges the title bar and the game's buttons would be out of reach.
void FitOnScreen(int& width, int& height) {
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return;
    width = std::min(width, std::max(room.w, kSmallestWindowWidth));
    height = std::min(height, std::max(room.h - kRoomForTitleBar, kSmallestWindowHeight));
}

void RequestCoreContext() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
}

// SDL turns SIGTERM into a request to quit, which leaves time to save. A closed terminal sends SIGHUP instead, and a
// launcher that no longer reads the log SIGPIPE.
void OutliveTheTerminal() {
    std::signal(SIGPIPE, SIG_IGN);
    const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started with nohup
}

}  // namespace

Window::Window(const EngineOptions& options)
    : m_title(options.title),
      m_width(std::clamp(options.width, 1, kLongestWindowSide)),
      m_height(std::clamp(options.height, 1, kLongestWindowSide)),
      m_fullScreen(BeginsInFullScreen(options)) {
    switch (options.display) {
    case EngineOptions::Display::None: break;
    case EngineOptions::Display::Offscreen:
    case EngineOptions::Display::Unseen: m_awaitsOffscreenContext = true; break;
    case EngineOptions::Display::Window: m_shown = Open(true); break;
    }
    if (m_shown) ReadSize();
}

Window::~Window() { Close(); }

void Window::ShowMessageBox(const std::string& title, const std::string& message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), message.c_str(), nullptr);
}

bool Window::EnsureGraphics() {
    if (std::exchange(m_awaitsOffscreenContext, false)) Open(false);
    return HasGraphics();
}

bool Window::Open(bool shown) {
    unsetenv("LIBGL_ALWAYS_INDIRECT");  // it leaves no OpenGL 3.3, and Xlib would end the game
    if (shown) {
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
        SDL_SetHint(SDL_HINT_VIDEODRIVER, kVideoDrivers);
    } else {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    }
    // Only a shown window is asked for its events, so only there may an interrupt become one.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, shown ? "0" : "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("cannot start the graphics system");
    m_videoStarted = true;
    if (shown && VideoDriverShowsNothing()) {
        SDL_SetError("there is no display (run with --headless to do without one)");
        return Fail("cannot open a window");
    }

    if (shown) OutliveTheTerminal();
    if (shown) FitOnScreen(m_width, m_height);

    RequestCoreContext();
    Uint32 flags = SDL_WINDOW_OPENGL | (shown ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
    if (shown && m_fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    m_window =
        SDL_CreateWindow(m_title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, m_width, m_height, flags);
    if (!m_window) return Fail("cannot open a window");
    m_context = SDL_GL_CreateContext(m_window);
    // What an old graphics card cannot draw, the processor can.
    constexpr const char* kDrawWithoutCard = "LIBGL_ALWAYS_SOFTWARE";
    if (!m_context && !std::getenv(kDrawWithoutCard)) {
        Log::Info(fmt::format("the graphics card is left out, since it has no OpenGL 3.3: {}", SDL_GetError()));
        Close();  // the variable is read when the display is opened
        setenv(kDrawWithoutCard, "1", 1);
        return Open(shown);
    }
    if (!m_context) return Fail("cannot start OpenGL 3.3");
    Device::Instance().ReadGraphics();

    if (shown) {
        SDL_SetWindowMinimumSize(m_window, kSmallestWindowWidth, kSmallestWindowHeight);
        SDL_GL_SetSwapInterval(m_verticalSync);
    }
    return true;
}

bool Window::Fail(const char* what) {
    Log::Error(fmt::format("{}: {}", what, SDL_GetError()));
    Close();
    return false;
}

void Window::Close() {
    if (DisplayLoss::HasHappened()) return;  // SDL would wait forever for its answer, or end the program
    if (m_cursor) SDL_FreeCursor(std::exchange(m_cursor, nullptr));
    for (void** context : {&m_shadowContext, &m_showingContext, &m_context})
        if (*context) SDL_GL_DeleteContext(std::exchange(*context, nullptr));
    if (m_drawingWindow) SDL_DestroyWindow(std::exchange(m_drawingWindow, nullptr));
    if (m_window) SDL_DestroyWindow(std::exchange(m_window, nullptr));
    if (std::exchange(m_videoStarted, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Present() {
    if (m_shown) SDL_GL_SwapWindow(m_window);
}

bool Window::AddContexts() {
    m_drawingWindow = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (!m_drawingWindow) return false;
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    for (void** context : {&m_showingContext, &m_shadowContext}) {
        SDL_GL_MakeCurrent(m_window, m_context);
        *context = SDL_GL_CreateContext(m_window);
        if (!*context) break;
    }
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
    SDL_GL_MakeCurrent(m_showingContext ? m_drawingWindow : m_window, m_context);
    return m_showingContext != nullptr;
}

void Window::UseShowingContext(bool on) {
    SDL_GL_MakeCurrent(on ? m_window : nullptr, on ? m_showingContext : nullptr);
    if (!on) SDL_TLSCleanup();  // or it leaks what it keeps for a thread that it has not started
}

bool Window::UseShadowContext(bool on) {
    return m_shadowContext && SDL_GL_MakeCurrent(m_drawingWindow, on ? m_shadowContext : m_context) == 0;
}

void Window::SetVerticalSync(bool on) {
    if (std::exchange(m_verticalSync, on) != on && m_shown) SDL_GL_SetSwapInterval(on);
}

int Window::RefreshRate() const {
    SDL_DisplayMode mode{};
    if (m_shown) SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(m_window), &mode);
    return mode.refresh_rate > 0 ? mode.refresh_rate : kUsualRefreshRate;
}

void Window::SetSize(int width, int height) {
    width = std::clamp(width, 1, kLongestWindowSide);
    height = std::clamp(height, 1, kLongestWindowSide);
    if (!m_shown) return NoteSize(width, height);

    const float scale = PixelsPerPoint();
    SDL_SetWindowSize(m_window, static_cast<int>(width / scale), static_cast<int>(height / scale));
    ReadSize();
}

void Window::SetFullScreen(bool fullScreen) {
    if (m_shown && SDL_SetWindowFullscreen(m_window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        return Log::Warning(fmt::format("cannot switch full screen: {}", SDL_GetError()));
    m_fullScreen = fullScreen;
}

void Window::Minimise() {
    if (m_shown)
        SDL_MinimizeWindow(m_window);  // the system's answer pauses
    else
        Engine::Instance().SetPaused(true);
}

bool Window::IsMinimised() const { return m_shown && (SDL_GetWindowFlags(m_window) & SDL_WINDOW_MINIMIZED); }

float Window::PixelsPerPoint() const {
    int points = 0;
    if (m_shown) SDL_GetWindowSize(m_window, &points, nullptr);
    return points > 0 ? static_cast<float>(m_width) / points : 1;
}

void Window::ReadSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    if (width > 0 && height > 0) NoteSize(width, height);
}

void Window::NoteSize(int width, int height) {
    if (width == m_width && height == m_height) return;
    m_width = width;
    m_height = height;
    resized.Emit();
}

std::string Window::Clipboard() const {
    if (!m_shown) return m_ownClipboard;
    char* borrowed = SDL_GetClipboardText();
    std::string text = borrowed ? borrowed : "";
    SDL_free(borrowed);
    return text;
}

void Window::SetClipboard(const std::string& text) {
    if (m_shown) {
        SDL_SetClipboardText(text.c_str());
    } else {
        m_ownClipboard = text;
    }
}

void Window::SetCursorPicture(const Texture* picture, int hotX, int hotY) {
    m_hasCursorPicture = picture != nullptr;
    if (!m_shown) return;
    if (m_cursor) SDL_FreeCursor(std::exchange(m_cursor, nullptr));  // which brings the system's back
    if (!picture) return;

    std::vector<Color32> fromTheTop;
    for (int y = picture->Height() - 1; y >= 0; --y)
        for (int x = 0; x < picture->Width(); ++x) fromTheTop.push_back(picture->Pixel(x, y));
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(fromTheTop.data(), picture->Width(), picture->Height(), 32,
                                           picture->Width() * sizeof(Color32), SDL_PIXELFORMAT_RGBA32);
    m_cursor = SDL_CreateColorCursor(surface, hotX, hotY);
    SDL_FreeSurface(surface);
    if (m_cursor) SDL_SetCursor(m_cursor);
}

void Window::PumpEvents() {
    if (!m_shown) return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        Handle(event);
        systemEvent.Emit(event);
    }
}

void Window::Handle(const SDL_Event& event) {
    Engine& engine = Engine::Instance();
    if (event.type == SDL_QUIT) return engine.Quit();
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat) {
        SetFullScreen(!m_fullScreen);
        Preferences::SetInt(kFullScreenKey, m_fullScreen);
    }
    if (event.type != SDL_WINDOWEVENT) return;

    // A run that is stepped by hand must come out the same while its watcher works in another window.
    const bool followsFocus = engine.Options().clock == EngineOptions::Clock::Real;
    switch (event.window.event) {
    case SDL_WINDOWEVENT_CLOSE: return engine.Quit();  // SDL itself asks only when the last window closes
    case SDL_WINDOWEVENT_SIZE_CHANGED: ReadSize(); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
    case SDL_WINDOWEVENT_MINIMIZED:
        if (followsFocus) engine.SetPaused(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_RESTORED:
        if (followsFocus) engine.SetPaused(false);
        break;
    }
}
