/*
 * Builds the faces of a shape as lists of indices into one array of points. Skin and Sheet first
 * store the points, then add faces that refer to them, and last test which way the result faces
 * and turn every face round if it is the wrong way. AddCap does the cutting of flat ends and
 * sheets into convex faces for both. The outline functions at the end work on flat polygons
 * instead; the two that make one run counterclockwise, with y upwards.
 */
#include "engine/model/Solid.h"

#include <algorithm>
#include <cmath>
#include <numeric>

// Cuts ears off a polygon whose points already lie in a row in `points`. Neighbouring points at
// the same place are dropped first, as they would make corners without an area.
void Solid::AddCap(int firstPoint, int count, bool reversed, const std::optional<Swatch>& paint) {
    std::vector<int> left(count);
    std::iota(left.begin(), left.end(), firstPoint);
    if (reversed) std::ranges::reverse(left);
    left.erase(std::unique(left.begin(), left.end(), [&](int a, int b) { return points[a] == points[b]; }), left.end());
    // Turns are measured against the whole polygon's normal, so the cutting works for either
    // direction of winding.
    const Vec3 normal = AreaNormal({left});
    const auto turn = [&](int a, int b, int c) {
        return glm::dot(glm::cross(points[b] - points[a], points[c] - points[a]), normal);
    };
    const auto corners = [&](size_t i) {
        return std::array{left[(i + left.size() - 1) % left.size()], left[i], left[(i + 1) % left.size()]};
    };
    const auto isConvex = [&] {
        for (size_t i = 0; i < left.size(); ++i)
            if (const auto [a, b, c] = corners(i); turn(a, b, c) < 0) return false;
        return true;
    };
    // The corner b can go if it bends outwards and no other point lies in its triangle. Points
    // that coincide with a or c do not count, or an outline that touches itself there could not be
    // cut.
    const auto isEar = [&](int a, int b, int c) {
        return turn(a, b, c) > 0 && std::ranges::none_of(left, [&](int other) {
                   if (points[other] == points[a] || other == b || points[other] == points[c]) return false;
                   return turn(a, b, other) >= 0 && turn(b, c, other) >= 0 && turn(c, a, other) >= 0;
               });
    };

    // Ears are cut off until what is left is convex, or crosses itself and has none.
    for (size_t i = 0; left.size() > 3 && i < left.size() && !isConvex();) {
        const auto [a, b, c] = corners(i++);
        if (!isEar(a, b, c)) continue;
        faces.push_back({{a, b, c}, paint});
        std::erase(left, b);
        // A cut changes both neighbouring corners, so the search starts over.
        i = 0;
    }
    if (left.size() >= 3) faces.push_back({left, paint});
}

Solid Solid::Skin(const std::vector<Ring>& rings, Ends ends, const Painter& painter) {
    Solid solid;
    // The size of the first ring counts for all: a ring of another size would shift the indices of
    // those after it.
    if (rings.size() < 2 || rings[0].size() < 3) return solid;
    const int count = static_cast<int>(rings[0].size()), ringCount = static_cast<int>(rings.size());
    // An empty std::function throws when it is called, hence the test.
    const auto paint = [&](int ring, int corner) { return painter ? painter(ring, corner) : std::nullopt; };

    for (const Ring& ring : rings) solid.points.insert(solid.points.end(), ring.begin(), ring.end());
    // Joined rings take one more round, which leads back to the first: with 3 rings of 4 points,
    // ring 3 has below = 8 and above = 0.
    for (int ring = 1; ring < ringCount + (ends == Ends::Joined); ++ring) {
        const int below = (ring - 1) * count, above = ring % ringCount * count;
        for (int corner = 0; corner < count; ++corner) {
            const int next = (corner + 1) % count;
            solid.faces.push_back(
                {{below + corner, below + next, above + next, above + corner}, paint(ring % ringCount, corner)});
        }
    }
    if (ends == Ends::Capped) {
        // The first cap runs backwards so that its winding agrees with the sides. One flip then
        // puts the whole skin right.
        solid.AddCap(0, count, true, paint(0, -1));
        solid.AddCap((ringCount - 1) * count, count, false, paint(ringCount - 1, -1));
    }

    // Adds up the signed volumes of pyramids from the first point to each face, six times too
    // large, but just the sign matters.
    float volume = 0;
    for (const Face& face : solid.faces)
        volume += glm::dot(solid.AreaNormal(face), solid.points[face.corners[0]] - solid.points[0]);
    if (volume < 0) solid.TurnInsideOut();
    return solid;
}

Solid Solid::Sheet(Ring outline, Vec3 facing) {
    Solid solid{.points = std::move(outline)};
    if (solid.points.size() < 3) return solid;
    solid.AddCap(0, static_cast<int>(solid.points.size()), false, {});
    // The first face speaks for all, since AddCap winds them alike.
    if (!solid.faces.empty() && glm::dot(solid.AreaNormal(solid.faces[0]), facing) < 0) solid.TurnInsideOut();
    return solid;
}

void Solid::Transform(const Mat4& matrix) {
    for (Vec3& point : points) point = Math::TransformPoint(matrix, point);
    // A mirroring, such as a scale of (-1, 1, 1), has a negative determinant and reverses the
    // winding.
    if (glm::determinant(matrix) < 0) TurnInsideOut();
}

void Solid::TurnInsideOut() {
    for (Face& face : faces) std::ranges::reverse(face.corners);
}

// Fans out from each face's first corner, which needs convex faces. Five corners give three
// triangles.
void Solid::SplitIntoTriangles() {
    std::vector<Face> triangles;
    for (const Face& face : faces)
        for (size_t i = 2; i < face.corners.size(); ++i)
            triangles.push_back({{face.corners[0], face.corners[i - 1], face.corners[i]}, face.paint});
    faces = std::move(triangles);
}

Vec3 Solid::AreaNormal(const Face& face) const {
    Vec3 sum;
    const Vec3 first = points[face.corners[0]];
    for (size_t i = 2; i < face.corners.size(); ++i)
        sum += glm::cross(points[face.corners[i - 1]] - first, points[face.corners[i]] - first);
    return sum;
}

Outline RegularOutline(int sides) {
    Outline outline;
    for (int i = 0; i < sides; ++i) {
        // The half step puts a side, not a corner, at -y: four sides begin at 45 degrees, near
        // (0.71, -0.71).
        const float angle = (static_cast<float>(i) + 0.5f) * 2 * Math::kPi / static_cast<float>(sides);
        outline.emplace_back(std::sin(angle), -std::cos(angle));
    }
    return outline;
}

Outline CutRectangle(Vec2 size, float corner) {
    const Vec2 outer = glm::max(size / 2.f, Vec2(0));
    // A size of (4, 2) with corner 0.5 gives outer (2, 1) and inner (1.5, 0.5). A corner above 1
    // is cut to 1, where points on the short sides coincide.
    const Vec2 inner = outer - Math::Clamp(corner, 0.f, std::min(outer.x, outer.y));
    return {{inner.x, -outer.y}, {outer.x, -inner.y}, {outer.x, inner.y},   {inner.x, outer.y},
            {-inner.x, outer.y}, {-outer.x, inner.y}, {-outer.x, -inner.y}, {-inner.x, -outer.y}};
}

Outline Inset(const Outline& outline, float distance) {
    const size_t count = outline.size();
    // The sign of the area tells the winding, so that inwards is right for both.
    float area = 0;
    for (size_t i = 0; i < count; ++i)
        area += outline[i].x * outline[(i + 1) % count].y - outline[i].y * outline[(i + 1) % count].x;
    const auto inwards = [&](Vec2 from, Vec2 to) {
        return Math::Normalized(Vec2(from.y - to.y, to.x - from.x)) * (area < 0 ? -1.f : 1.f);
    };

    constexpr float kSharpestMitre = 0.3f;  // keeps a needle's tip from shooting off
    Outline inset;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = inwards(outline[(i + count - 1) % count], outline[i]);
        const Vec2 after = inwards(outline[i], outline[(i + 1) % count]);
        // At a right angle the dot product is 0 and the point moves by `distance` along both
        // normals; on a straight line the divisor is 2 and it moves by `distance` once.
        inset.push_back(outline[i] +
                        (before + after) * distance / std::max(1 + glm::dot(before, after), kSharpestMitre));
    }
    return inset;
}
