#pragma once

#include <vector>

#include "engine/math/Math.h"

// A smooth line through a place, along which a model lays its streets and stands its houses.
class Route {
public:
    explicit Route(const std::vector<Vec3>& through);  // two points or more

    float Length() const { return m_distances.back(); }
    const std::vector<Vec3>& Points() const { return m_points; }  // close enough to be joined by straight lines
    // The place so many metres from its start, with +z along it and y upright. Beyond its ends it runs straight on.
    Mat4 FrameAt(float distance) const;

private:
    Vec3 PointAt(float distance) const;

    std::vector<Vec3> m_points;
    std::vector<float> m_distances;  // in plan, as a map shows them
};
