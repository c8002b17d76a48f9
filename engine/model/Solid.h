#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "engine/model/Palette.h"

using Outline = std::vector<Vec2>;

// The faces of one shape of a model, before it is placed and painted.
struct Solid {
    struct Face {
        std::vector<int> corners;     // convex, clockwise from outside
        std::optional<Swatch> paint;  // where it is not the shape's own
    };
    using Ring = std::vector<Vec3>;
    enum class Ends { Capped, Joined };
    // The paint of the face that leads up to this ring, from this corner to the next. The caps ask with corner -1.
    using Painter = std::function<std::optional<Swatch>(int ring, int corner)>;

    // A closed skin over rings of equally many points, whichever way round they run.
    static Solid Skin(const std::vector<Ring>& rings, Ends ends, const Painter& painter = {});
    // One side of a flat polygon, which may be concave.
    static Solid Sheet(Ring outline, Vec3 facing);

    void Transform(const Mat4& matrix);  // a mirroring keeps the faces outside
    void SplitIntoTriangles();
    Vec3 AreaNormal(const Face& face) const;  // as long as twice the face's area

    std::vector<Vec3> points;
    std::vector<Face> faces;

private:
    void AddCap(int firstPoint, int count, bool reversed, const std::optional<Swatch>& paint);
    void TurnInsideOut();
};

Outline RegularOutline(int sides);              // within a circle of radius 1, with a flat side towards -y
Outline CutRectangle(Vec2 size, float corner);  // eight points, about the origin
Outline Inset(const Outline& outline, float distance);
