#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/Margins.h"
#include "engine/math/Curve.h"
#include "engine/math/Geometry.h"
#include "engine/render/Texture.h"

// One sprite of a sheet as it was read: outlines and how they are painted, in canvas units from its top left, y down.
struct SpriteDesign {
    using Contour = std::vector<Vec2>;

    // A colour, or a gradient across the shape.
    struct Paint {
        enum class Direction { None, Down, Up, Right, Left, Out };
        Direction direction = Direction::None;
        ColorGradient colors;
    };

    struct Shape {
        enum class Blend { Over, Cut, Inside };
        friend ENUM_NAMES(Blend, Over, Cut, Inside);

        std::vector<Contour> contours;  // one inside another is a hole
        bool closed = true;
        std::optional<Paint> fill, stroke, glow, innerGlow;
        float width = 2;  // of the stroke: inside a closed outline, along an open one
        float reach = 8;  // of the glows
        float grow = 0;
        float blur = 0;
        Blend blend = Blend::Over;
    };

    // Fewer pixels where it would get too large.
    std::shared_ptr<Texture> Render(float pixelsPerUnit) const;

    std::string name;
    Vec2 size{64};
    Margins border;
    Vec2 pivot{0.5f};
    float density = 2;
    TextureWrap wrap = TextureWrap::Clamp;
    std::vector<Shape> shapes;
};
