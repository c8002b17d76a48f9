#pragma once

#include <algorithm>
#include <vector>

#include "game/mission/Path.h"

// Follows a moving position along the points of a path: how far it is, and the furthest point that it has passed.
class PathTracker {
public:
    float GetDistance() const { return m_fDistance; }  // negative before the start; it goes on past the end
    bool IsDistanceValid() const { return m_bValid; }  // the last update found the position on the path

    float m_fDistance = 0;  // metres
    int m_iFurthestPointPassed = -1;
    int m_iNextPoint = -1;
    bool m_bValid = false;

protected:
    void Restart() { m_fDistance = 0, m_iFurthestPointPassed = -1, m_iNextPoint = 1; }

    // Says whether a further point has been passed.
    template <class Point>
    bool Follow(const std::vector<Point>& points, Vec3 position) {
        const int count = static_cast<int>(points.size()), furthest = m_iFurthestPointPassed;
        if (count < 2) return false;
        if (!CheckCurrentSegments(points, position)) {
            InitNextPoint(points, position);
            if (!CheckCurrentSegments(points, position))
                m_fDistance = points[std::min(m_iNextPoint, count - 1)].m_fDistance;
        }
        m_iFurthestPointPassed = std::max(m_iFurthestPointPassed, m_iNextPoint - 1);
        return m_iFurthestPointPassed > furthest;
    }

private:
    template <class Point>
    bool CheckCurrentSegments(const std::vector<Point>& points, Vec3 position) {
        const int last = static_cast<int>(points.size()) - 1, next = m_iNextPoint;
        m_bValid = false;
        if (next > 0 && next <= last && CheckSegment(points[next - 1], points[next], next, position)) return true;
        if (next >= 0 && next < last && CheckSegment(points[next], points[next + 1], next + 1, position)) return true;
        if (next == 0 && !points[0].PassedPlane(position)) {
            m_fDistance = points[0].DistanceFromPlane(position);
            m_bValid = true;
        } else if (next >= last && points[last].DistanceFromPlane(position) >= 0) {
            m_fDistance = points[last].m_fDistance + points[last].DistanceFromPlane(position);
            m_iFurthestPointPassed = last;
            m_bValid = true;
        }
        return m_bValid;
    }

    bool CheckSegment(const PathPoint& from, const PathPoint& to, int toIndex, Vec3 position) {
        const float behind = from.DistanceFromPlane(position), ahead = to.DistanceFromPlane(position);
        if (behind < 0 || ahead > 0) return false;
        m_fDistance = Math::Lerp(from.m_fDistance, to.m_fDistance, Math::InverseLerp(behind, ahead, 0));
        m_iNextPoint = toIndex;
        return m_bValid = true;
    }

    // Finds the place again after a jump.
    template <class Point>
    void InitNextPoint(const std::vector<Point>& points, Vec3 position) {
        const auto nearest = std::ranges::min_element(
            points, {}, [&](const Point& point) { return Math::LengthSquared(point.m_vPos - position); });
        m_iNextPoint = static_cast<int>(nearest - points.begin()) + (nearest->PassedPlane(position) ? 1 : 0);
    }
};
