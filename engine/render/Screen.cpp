#include "engine/render/Screen.h"

#include "engine/platform/Window.h"

int Screen::Width() { return Window::Instance().Width(); }

int Screen::Height() { return Window::Instance().Height(); }

void Screen::SetSize(int width, int height) { Window::Instance().SetSize(width, height); }
