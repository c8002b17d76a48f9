#include "game/mission/Path.h"

#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRCatmullRomSpline.h"

namespace mission_path {

constexpr float kSnapReach = 3;  // metres up and down; what flies higher stays in the air

// Beyond its ends a path goes straight on.
Vec3 Corner(std::span<const Vec3> corners, int index) {
    const int last = static_cast<int>(corners.size()) - 1;
    if (index < 0) return 2.f * corners[0] - corners[1];
    return index > last ? 2.f * corners[last] - corners[last - 1] : corners[index];
}

Vec3 OnGround(Vec3 point, const SceneObject& space) {
    const Ray down{space.PointToWorld(point) + Math::kUp * kSnapReach, -Math::kUp};
    const std::optional<RayHit> hit = Physics::Raycast(down, 2 * kSnapReach, LayerMask::Of(0));
    return hit ? space.PointToLocal(hit->point) : point;
}

}  // namespace mission_path

void PathPoint::Describe(Fields<PathPoint>& f) {
    FIELD(m_vPos);
    FIELD(m_vDir);
    FIELD(m_fDistance);
    f.Shorthand("at", &PathPoint::ReadPosition);
}

bool PathPoint::ReadPosition(std::string_view text) { return ParseValue(text, m_vPos); }

std::vector<PathPoint> Path::Smooth(std::span<const Vec3> corners, int steps, PathSmoothing smoothing,
                                    const SceneObject* ground) {
    using namespace mission_path;
    if (corners.empty()) return {};
    const bool level = smoothing == PathSmoothing::CatmullRom2D;
    const auto corner = [&](int index) {
        return level ? Math::Horizontal(Corner(corners, index)) : Corner(corners, index);
    };

    std::vector<PathPoint> points(1);
    points[0].m_vPos = corners[0];
    for (int i = 0; i + 1 < static_cast<int>(corners.size()); ++i) {
        ZRCatmullRomSpline curve;
        curve.InitCentripetalCR(corner(i - 1), corner(i), corner(i + 1), corner(i + 2));
        for (int step = 1; step < steps; ++step) {
            const float share = static_cast<float>(step) / steps;
            Vec3& position = points.emplace_back().m_vPos = curve.Eval(share);
            if (level) position.y = Math::Lerp(corners[i].y, corners[i + 1].y, share);
        }
        points.emplace_back().m_vPos = corners[i + 1];
    }
    if (ground)
        for (PathPoint& point : points) point.m_vPos = OnGround(point.m_vPos, *ground);

    for (size_t i = 0; i < points.size(); ++i) {
        PathPoint& point = points[i];
        const PathPoint &before = points[i == 0 ? 0 : i - 1], &after = points[std::min(i + 1, points.size() - 1)];
        const Vec3 way = Math::Normalized(point.m_vPos - before.m_vPos) + Math::Normalized(after.m_vPos - point.m_vPos);
        const Vec3 direction = Math::Normalized(level ? Math::Horizontal(way) : way);
        point.m_vDir = direction == Vec3() ? before.m_vDir : direction;
        point.m_fDistance = before.m_fDistance + glm::distance(before.m_vPos, point.m_vPos);
    }
    return points;
}
