#pragma once

#include <string>

#include "engine/app/EngineOptions.h"
#include "engine/core/Service.h"
#include "engine/core/Signal.h"

class Texture;
struct SDL_Cursor;
struct SDL_Window;
union SDL_Event;

// What the game is shown in: a real window, a hidden surface for pictures, or nothing but a size. It owns the
// OpenGL 3.3 core context. Without a real window everything can still be set and asked.
class Window : public Service<Window> {
public:
    explicit Window(const EngineOptions& options);
    ~Window();

    // A box of the desktop's, for when the game will not start. Returns once it is closed, or at once without a
    // display.
    static void ShowMessageBox(const std::string& title, const std::string& message);

    // False without a real window, also when one was wanted and could not be had; the log then says why.
    bool IsShown() const { return m_shown; }

    // Whether OpenGL can be called from here on. Off screen the context is made by the first call.
    bool EnsureGraphics();
    bool HasGraphics() const { return m_context != nullptr; }  // without making it
    void Present();                                            // shows what was drawn to framebuffer 0
    // Two more contexts, which share textures with the first. One is for a thread that shows pictures: from then on
    // that thread has the window, and OpenGL goes on off screen here. False if the system allows none.
    bool AddContexts();
    void UseShowingContext(bool on);  // on that thread
    bool UseShadowContext(bool on);   // the other one, in place of the first; false if there is none
    void SetVerticalSync(bool on);
    bool HasVerticalSync() const { return m_verticalSync; }
    int RefreshRate() const;  // of the display, in hertz

    // In pixels, at least 1. Off screen, draw into a texture of this size: framebuffer 0 does not follow it.
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    void SetSize(int width, int height);
    void SetFullScreen(bool fullScreen);
    bool IsFullScreen() const { return m_fullScreen; }
    void Minimise();               // which pauses the engine, also without a real window
    bool IsMinimised() const;      // a real window, of which nothing is seen
    float PixelsPerPoint() const;  // the system gives pointer positions in points

    std::string Clipboard() const;
    void SetClipboard(const std::string& text);
    // None: the system's own. The hot spot is in pixels from the picture's top left.
    void SetCursorPicture(const Texture* picture, int hotX, int hotY);
    bool HasCursorPicture() const { return m_hasCursorPicture; }

    // Takes what the system has to say. Closing quits the engine; losing the focus or being minimised pauses it.
    void PumpEvents();

    Signal<> resized;
    Signal<const SDL_Event&> systemEvent;  // for the input drivers

private:
    bool Open(bool shown);
    bool Fail(const char* what);
    void Close();
    void Handle(const SDL_Event& event);
    void NoteSize(int width, int height);
    void ReadSize();

    std::string m_title;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    void* m_showingContext = nullptr;
    void* m_shadowContext = nullptr;
    SDL_Window* m_drawingWindow = nullptr;  // hidden, for the first context when the second has the window
    int m_width;
    int m_height;
    bool m_fullScreen;
    bool m_awaitsOffscreenContext = false;
    bool m_videoStarted = false;
    bool m_shown = false;
    bool m_verticalSync = true;
    bool m_hasCursorPicture = false;
    SDL_Cursor* m_cursor = nullptr;
    std::string m_ownClipboard;  // while there is no real window
};
