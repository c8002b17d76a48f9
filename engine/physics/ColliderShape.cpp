/*
 * Finds where a ray enters a collider's form, the box that holds it and the triangles that outline
 * it. Raycast turns the world ray into the shape's own space, hands it to the routine for its kind
 * and turns the resulting Entry back. Triangles builds corners in that same space and then moves
 * them out to the world. Both dereference the mesh of a mesh shape, so IsUsable has to have passed
 * first.
 */
#include "engine/physics/ColliderShape.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/TriangleTree.h"

// Rays meet the simple shapes by formula: the library's iterative casts are slower, and off by millimetres, which shows
// in decals.
namespace {

constexpr float kReach = 1e6f;      // metres
constexpr float kSameSize = 1e-3f;  // as a share: a world scale wavers while its object turns
constexpr float kLeastMeshScale = 1e-6f;
constexpr float kMiss = kEndlessRay;

// As it is first made, an Entry stands for a miss: its distance is infinite, which no real hit can
// have.
struct Entry {
    float distance = kMiss;
    Vec3 normal;
};

// Treats the box as three pairs of planes: the ray is inside from the last near plane it crosses
// to the first far plane. With extents of 1, an origin of (-3, 0, 0) and direction (1, 0, 0), x
// gives near 2 and exit 4, so the hit is at 2 with normal (-1, 0, 0). A start inside leaves the
// entry negative, which counts as a miss.
Entry EnterBox(const Ray& ray, Vec3 extents) {
    Entry entry{.distance = -kMiss};
    float exit = kMiss;
    for (int axis = 0; axis < 3; ++axis) {
        const float along = ray.direction[axis];
        // A ray parallel to these planes cannot cross them, and dividing by zero could yield NaN.
        // It misses if it runs outside them; otherwise this axis sets no limit.
        if (along == 0) {
            if (std::abs(ray.origin[axis]) > extents[axis]) return {};
            continue;
        }
        const float side = along > 0 ? -1.f : 1.f;
        const float near = (side * extents[axis] - ray.origin[axis]) / along;
        exit = std::min(exit, (-side * extents[axis] - ray.origin[axis]) / along);
        if (near <= entry.distance) continue;
        entry = {.distance = near};
        entry.normal[axis] = side;
    }
    return entry.distance >= 0 && entry.distance <= exit ? entry : Entry();
}

// Measures from the ray's nearest approach, which stays precise far from its origin.
Entry EnterRound(Vec3 origin, Vec3 direction, float radius) {
    // The direction may be of any length, and the distance comes out in multiples of it. From (3,
    // 0, 0) along (-0.6, 0, 0) with radius 1, pace is 0.36, nearest 5 and distance 5 - 1.667 =
    // 3.333, which lands on x = 1.
    const float pace = Math::LengthSquared(direction);
    if (pace == 0 || radius <= 0) return {};
    const float nearest = -glm::dot(origin, direction) / pace;
    const float depth = radius * radius - Math::LengthSquared(origin + direction * nearest);
    if (depth < 0) return {};
    const float distance = nearest - std::sqrt(depth / pace);
    return distance < 0 ? Entry() : Entry{distance, (origin + direction * distance) / radius};
}

// Rules out a start inside first, because a ray from within the shaft could otherwise strike an
// end sphere from inside the capsule. Then it tries the endless cylinder, and the two end spheres
// if the ray meets that beyond the shaft or not at all.
Entry EnterCapsule(const Ray& ray, float radius, float halfShaft) {
    const Vec3 nearestOnAxis(0, Math::Clamp(ray.origin.y, -halfShaft, halfShaft), 0);
    if (Math::LengthSquared(ray.origin - nearestOnAxis) < radius * radius) return {};

    // Dropping y makes the cylinder a circle. The shortened direction is not normalised again, so
    // the distance still holds for the full ray. A ray along the axis has no direction left here
    // and goes on to the end spheres.
    constexpr Vec3 kAcross(1, 0, 1);
    const Entry side = EnterRound(ray.origin * kAcross, ray.direction * kAcross, radius);
    if (side.distance != kMiss && std::abs(ray.At(side.distance).y) <= halfShaft) return side;
    const Entry top = EnterRound(ray.origin - Math::kUp * halfShaft, ray.direction, radius);
    const Entry bottom = EnterRound(ray.origin + Math::kUp * halfShaft, ray.direction, radius);
    return top.distance < bottom.distance ? top : bottom;
}

// Casts in the mesh's unscaled space, where lengths differ by stretch. At a scale of 2 stretch is
// 0.5: a length of 10 is searched as 5, and a hit at 3 comes back as 6. The normal is divided by
// the scale, not multiplied, to stay perpendicular under uneven scaling.
Entry EnterMesh(const Ray& ray, float length, TriangleTree& mesh, Vec3 scale) {
    const Vec3 unscaled = ray.direction / scale;
    const float stretch = glm::length(unscaled);
    const auto hit = mesh.Raycast({ray.origin / scale, unscaled / stretch}, length * stretch);
    return hit ? Entry{hit->distance / stretch, glm::normalize(hit->normal / scale)} : Entry();
}

// The corners go in as a, b, c, a, c, d. Physics::DrawIfShown relies on this order to leave out
// the diagonal a-c.
void AddQuad(std::vector<Vec3>& corners, Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    corners.insert(corners.end(), {a, b, c, a, c, d});
}

std::vector<Vec3> BoxTriangles(Vec3 extents) {
    std::vector<Vec3> corners;
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.f, 1.f}) {
            Vec3 face, u, v;
            face[axis] = side * extents[axis];
            // The side flips u together with the face, so that opposite faces both wind the same
            // way when seen from outside.
            u[(axis + 1) % 3] = side * extents[(axis + 1) % 3];
            v[(axis + 2) % 3] = extents[(axis + 2) % 3];
            AddQuad(corners, face - u - v, face + u - v, face + u + v, face - u + v);
        }
    }
    return corners;
}

std::vector<Vec3> CapsuleTriangles(float radius, float halfShaft) {
    constexpr int kSides = 12;
    constexpr int kBandsInCap = 3;
    const auto at = [&](int ring, int side) {
        // Rings 0 to 3 form the lower cap and 4 to 7 the upper one. Rings 3 and 4 both have a tilt
        // of 0, and the band between them is the shaft. With no half shaft the two coincide, which
        // leaves a sphere.
        const bool upper = ring > kBandsInCap;
        const float tilt = (ring - kBandsInCap - upper) * Math::kPi / 2 / kBandsInCap;
        const float turn = side * 2 * Math::kPi / kSides;
        return radius * Vec3(std::cos(tilt) * std::sin(turn), std::sin(tilt), std::cos(tilt) * std::cos(turn)) +
               Math::kUp * (upper ? halfShaft : -halfShaft);
    };
    std::vector<Vec3> corners;
    for (int ring = 0; ring <= 2 * kBandsInCap; ++ring)
        for (int side = 0; side < kSides; ++side)
            AddQuad(corners, at(ring, side), at(ring, side + 1), at(ring + 1, side + 1), at(ring + 1, side));
    return corners;
}

std::vector<Vec3> MeshTriangles(const TriangleTree& mesh, Vec3 scale) {
    std::vector<Vec3> corners = mesh.Corners();
    for (Vec3& corner : corners) corner *= scale;
    // An odd number of negative axes turns the winding inside out, so two corners of each triangle
    // change places. A scale of (-1, 1, 1) needs this; (-1, -1, 1) does not.
    const bool mirrored = scale.x * scale.y * scale.z < 0;
    for (size_t i = 0; mirrored && i < corners.size(); i += 3) std::swap(corners[i], corners[i + 1]);
    return corners;
}

}  // namespace

bool IsWithinReach(Vec3 point) { return Math::LengthSquared(point) < kReach * kReach; }

bool ColliderShape::IsUsable() const {
    // Written as a negation so that a rotation holding NaN is refused too.
    if (!IsWithinReach(center) || !IsWithinReach(extents) || !(glm::length(rotation) < 2)) return false;
    if (kind != Kind::Mesh) return true;
    // Negative scales pass, as mirroring is allowed, but one near zero does not, since EnterMesh
    // divides by it. The bounds are tested as well because the mesh's own corners may lie far from
    // its centre.
    return mesh && glm::all(glm::greaterThan(glm::abs(extents), Vec3(kLeastMeshScale))) &&
           IsWithinReach(WorldBounds().Max());
}

// Place and rotation are left out. The tolerance is a share of this shape's extents: 2 accepts a
// difference of up to 0.002, while 0 accepts none.
bool ColliderShape::HasFormOf(const ColliderShape& other) const {
    return kind == other.kind && mesh == other.mesh &&
           glm::all(glm::lessThanEqual(glm::abs(extents - other.extents), glm::abs(extents) * kSameSize));
}

Bounds ColliderShape::WorldBounds() const {
    if (kind == Kind::Sphere) return {center, extents};
    // A box or capsule starts as a cube of half size 1, which the extents then scale to its real
    // size.
    const Bounds unscaled = kind != Kind::Mesh ? Bounds{{}, Vec3(1)} : mesh ? mesh->LocalBounds() : Bounds();
    return unscaled.Transformed(Math::Compose(center, rotation, extents));
}

std::optional<RayHit> ColliderShape::Raycast(const Ray& ray, float length) const {
    // The conjugate is the inverse just for a rotation of length 1. Turning keeps lengths, so
    // distances found in local space hold for the world ray.
    const Quat toLocal = glm::conjugate(rotation);
    const Ray local{toLocal * (ray.origin - center), toLocal * ray.direction};
    Entry entry;
    switch (kind) {
    case Kind::Box: entry = EnterBox(local, extents); break;
    case Kind::Sphere: entry = EnterRound(local.origin, local.direction, extents.x); break;
    // The y extent includes the round end, so a radius of 0.5 and a half height of 1 leave a half
    // shaft of 0.5.
    case Kind::Capsule: entry = EnterCapsule(local, extents.x, extents.y - extents.x); break;
    case Kind::Mesh: entry = EnterMesh(local, length, *mesh, extents); break;
    }
    // A miss needs its own test, as infinity would pass against an endless length. The negated
    // comparison drops NaN.
    if (entry.distance == kMiss || !(entry.distance <= length)) return std::nullopt;
    return RayHit{.point = ray.At(entry.distance), .normal = rotation * entry.normal, .distance = entry.distance};
}

std::vector<Vec3> ColliderShape::Triangles() const {
    std::vector<Vec3> corners;
    switch (kind) {
    case Kind::Box: corners = BoxTriangles(extents); break;
    case Kind::Sphere:
    case Kind::Capsule: corners = CapsuleTriangles(extents.x, extents.y - extents.x); break;
    case Kind::Mesh: corners = MeshTriangles(*mesh, extents); break;
    }
    for (Vec3& corner : corners) corner = center + rotation * corner;
    return corners;
}
