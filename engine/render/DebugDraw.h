#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

class DrawList;

// Lines over the picture, for this frame only, by which a system shows what it believes:
//
//     if (DebugDraw::IsShown("paths")) DebugDraw::Line(from, to, kPathColor);
//
// Those in the world are drawn by every camera that sees the default layer.
class DebugDraw {
public:
    static void Show(std::string_view topic);  // "colliders", "bounds", "rects", "paths", ...
    static bool IsShown(std::string_view topic);

    static void Line(Vec3 from, Vec3 to, Color color);
    static void Box(const Bounds& box, Color color, const Mat4& toWorld = Mat4());
    static void Circle(Vec3 center, Vec3 axis, float radius, Color color);

    static void ScreenLine(Vec2 from, Vec2 to, Color color);

private:
    friend class Graphics;
    friend class SceneView;

    static void SubmitTo(DrawList& list);
    static void EndFrame();
};
