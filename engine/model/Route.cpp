/*
 * Lays a smooth curve through given points and stores it as short straight steps with their
 * running distance. The constructor fills both lists side by side, PointAt looks a distance up in
 * them, and FrameAt takes its heading from two such places.
 */
#include "engine/model/Route.h"

#include <algorithm>

namespace RouteCurve {

constexpr int kStepsBetweenPoints = 8;
constexpr float kHeadingReach = 3;  // metres to either side from which a heading is taken, to hide the steps

// A unit vector that halves the bend at a point.
Vec3 HeadingAt(const std::vector<Vec3>& points, size_t index) {
    const Vec3 in = points[index] - points[index > 0 ? index - 1 : 0];
    const Vec3 out = points[std::min(index + 1, points.size() - 1)] - points[index];
    return Math::Normalized(Math::Normalized(in) + Math::Normalized(out));
}

}  // namespace RouteCurve

Route::Route(const std::vector<Vec3>& through) : m_points{through.front()}, m_distances{0} {
    using namespace RouteCurve;
    for (size_t i = 1; i < through.size(); ++i) {
        const Vec3 from = through[i - 1], to = through[i];
        // A third of the way makes the steps even on a straight stretch.
        const float handle = glm::distance(from, to) / 3;
        const Vec3 leaving = from + HeadingAt(through, i - 1) * handle, coming = to - HeadingAt(through, i) * handle;
        for (int step = 1; step <= kStepsBetweenPoints; ++step) {
            const float t = static_cast<float>(step) / kStepsBetweenPoints, u = 1 - t;
            Vec3 point = from * (u * u * u) + leaving * (3 * u * u * t) + coming * (3 * u * t * t) + to * (t * t * t);
            point.y = Math::Lerp(from.y, to.y, t);  // a level stretch stays level beside a ramp
            const Vec3 way = point - m_points.back();
            // Height is left out: a step 3 along and 4 up counts as 3.
            m_distances.push_back(m_distances.back() + glm::length(Vec2(way.x, way.z)));
            m_points.push_back(point);
        }
    }
}

Vec3 Route::PointAt(float distance) const {
    // The search leaves out the first and last entries, so `to` runs from 1 to the last index.
    // Beyond the ends `share` drops below 0 or passes 1, which carries the end steps on in a
    // straight line.
    const auto after = std::upper_bound(m_distances.begin() + 1, m_distances.end() - 1, distance);
    const size_t to = after - m_distances.begin(), from = to - 1;
    const float share = (distance - m_distances[from]) / std::max(m_distances[to] - m_distances[from], 1e-4f);
    return m_points[from] + (m_points[to] - m_points[from]) * share;
}

Mat4 Route::FrameAt(float distance) const {
    const Vec3 way = PointAt(distance + RouteCurve::kHeadingReach) - PointAt(distance - RouteCurve::kHeadingReach);
    return Math::Compose(PointAt(distance), Math::LookRotation(Vec3(way.x, 0, way.z)), Vec3(1));
}
