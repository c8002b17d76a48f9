#pragma once

#include "engine/math/Geometry.h"

// The window, or what stands for it, in pixels from its lower left. Quality::drawingWidth does not change it.
class Screen {
public:
    static int Width();
    static int Height();
    static Vec2 Size() { return Vec2(Width(), Height()); }
    static Rect Area() { return {0, 0, Size().x, Size().y}; }
    static float Aspect() { return Size().x / Size().y; }

    static void SetSize(int width, int height);
};
