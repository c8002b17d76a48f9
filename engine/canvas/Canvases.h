#pragma once

#include <vector>

#include "engine/core/Recycled.h"
#include "engine/math/Math.h"

class Canvas;
class DrawList;
class Graphic;

// All running canvases together.
class Canvases {
public:
    // Fits them to the screen and works out the layouts. The engine does it each frame, after the late steps.
    static void Update();

    // The graphics that take the pointer at a screen point, topmost first. Masks, groups and canvases have their say;
    // how transparent a graphic is does not matter.
    static std::vector<Graphic*> HitsAt(Vec2 screenPoint);
    static Graphic* TopHitAt(Vec2 screenPoint);
    // Those that can be seen there, whether they take the pointer or not, topmost first.
    static std::vector<Graphic*> ShownAt(Vec2 screenPoint);
    // Running on a running canvas, not wholly transparent, and not wholly outside the screen or its masks.
    static bool IsShown(const Graphic& graphic);

    static RecycledVector<Canvas*> InDrawOrder();  // those that sort apart, the lowest first
    static void Submit(DrawList& list);            // those that its camera, or the overlay, draws

private:
    friend class Canvas;
    static std::vector<Graphic*> Under(Vec2 screenPoint, bool pointerTakersOnly);
    static void Add(Canvas& canvas);
    static void Remove(Canvas& canvas);
};
