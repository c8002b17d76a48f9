#include "engine/platform/DisplayLoss.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <atomic>

#include "engine/core/Log.h"

namespace {

std::atomic<bool> g_hasHappened = false;

void AskToQuit(Display* display, void*) {
    XUnlockDisplay(display);                                     // or whoever else uses it would wait forever
    XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });  // OpenGL's complaints would end the program too
    if (g_hasHappened.exchange(true)) return;
    Log::Warning("The display was lost");
    SDL_Event quit{.quit = {.type = SDL_QUIT}};
    SDL_PushEvent(&quit);
}

}  // namespace

void DisplayLoss::Survive() {
    SDL_SysWMinfo system{};
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(SDL_GL_GetCurrentWindow(), &system) || system.subsystem != SDL_SYSWM_X11) return;
    XSetIOErrorHandler([](Display*) { return 0; });  // the usual one ends the program
    XSetIOErrorExitHandler(system.info.x11.display, AskToQuit, nullptr);
}

bool DisplayLoss::HasHappened() { return g_hasHappened; }
