#pragma once

#include <span>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"

class SceneObject;
template <class T>
class Fields;

// What the walker's paths and those of the spawners have in common. Points are in the space of their path's object.

// A point of a path, and the plane through it that stands across the way.
struct PathPoint {
    static void Describe(Fields<PathPoint>& f);

    float DistanceFromPlane(Vec3 position) const { return glm::dot(position - m_vPos, Math::Normalized(m_vDir)); }
    bool PassedPlane(Vec3 position) const { return DistanceFromPlane(position) > 0; }

    Vec3 m_vPos;
    Vec3 m_vDir = Math::kForward;
    float m_fDistance = 0;  // metres from the first point

private:
    bool ReadPosition(std::string_view text);
};

enum class PathSmoothing {
    CatmullRom2D,  // curved as seen from above, with straight slopes
    CatmullRom3D,
};
ENUM_NAMES(PathSmoothing, CatmullRom2D, CatmullRom3D);

namespace Path {

// `steps` points from each corner to the next, and the last corner. With `ground`, the path's object, each point
// that has ground a few metres above or below it is put there.
std::vector<PathPoint> Smooth(std::span<const Vec3> corners, int steps, PathSmoothing smoothing,
                              const SceneObject* ground);

// The segment, numbered by its first point, that holds the distance; -1 for none.
template <class Point>
int FindSegment(const std::vector<Point>& points, float distance) {
    for (int low = 0, high = static_cast<int>(points.size()) - 2; high >= low;) {
        const int middle = (low + high) / 2;
        if (distance < points[middle].m_fDistance) {
            high = middle - 1;
        } else if (points[middle + 1].m_fDistance < distance) {
            low = middle + 1;
        } else {
            return middle;
        }
    }
    return -1;
}

// A place `share` of the way between two points, or `beyond` metres straight on from an end.
template <class Point>
struct Place {
    Vec3 Position() const { return Math::Lerp(from.m_vPos, to.m_vPos, share) + from.m_vDir * beyond; }
    Vec3 Direction() const { return Math::Lerp(from.m_vDir, to.m_vDir, share); }

    const Point& from;
    const Point& to;
    float share;
    float beyond;
};

// There must be a point.
template <class Point>
Place<Point> PlaceAt(const std::vector<Point>& points, float distance) {
    const Point& last = points.back();
    if (distance <= 0) return {points.front(), points.front(), 0, distance};
    const int segment = distance < last.m_fDistance ? FindSegment(points, distance) : -1;
    if (segment < 0) return {last, last, 0, distance - last.m_fDistance};
    const Point &from = points[segment], &to = points[segment + 1];
    return {from, to, Math::InverseLerp(from.m_fDistance, to.m_fDistance, distance), 0};
}

}  // namespace Path
