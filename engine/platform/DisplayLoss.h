#pragma once

// An X server can end while the game runs, as at a logout. Xlib would then end the program at once: unsaved, and from
// whichever thread notices first, in the middle of what the others do. Instead the game is asked to quit, as SDL itself
// does under Wayland.
namespace DisplayLoss {

void Survive();  // from now on, if the current OpenGL context is shown on such a server
bool HasHappened();

}  // namespace DisplayLoss
