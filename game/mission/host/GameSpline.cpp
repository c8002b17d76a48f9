#include "game/mission/host/GameSpline.h"

#include <map>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/mission/host/LevelActions.h"

namespace game_spline {

struct Registry {
    std::map<std::string, Ref<GameSpline>, std::less<>> SplinesList;
};

}  // namespace game_spline

void GameSplinePoint::Describe(Fields<GameSplinePoint>& f) {
    f.Base<PathPoint>();
    FIELD(m_iControlPoint);
}

void GameSplineControlPoint::Describe(Fields<GameSplineControlPoint>& f) {
    f.Base<GameSplinePoint>();
    FIELD(m_LevelActionList).Unwrapped();
    FIELD(m_TargetSpeed);
    FIELD(m_FlipDirection);
    FIELD(m_KeyEventResponder).Unwrapped();
    f.Shorthand("listener", &GameSplineControlPoint::ReadListener);
}

bool GameSplineControlPoint::ReadListener(std::string_view text) {
    m_KeyEventResponder.SetListenerID(std::string(text));
    return true;
}

void GameSpline::Describe(Fields<GameSpline>& f) {
    f.Base<Component>();
    f.Field("point", &GameSpline::m_ControlPoints).Unwrapped();
    FIELD(m_iSubdivSteps);
    FIELD(m_eSmoothing);
    FIELD(m_bSnapToGround);
    FIELD(m_sSplineID);
}

GameSpline* GameSpline::FindSpline(std::string_view splineID) {
    const auto& splines = PerRun<game_spline::Registry>().SplinesList;
    const auto found = splines.find(splineID);
    return found == splines.end() ? nullptr : found->second.Get();
}

void GameSpline::ClearSplines() { PerRun<game_spline::Registry>().SplinesList.clear(); }

void GameSpline::OnLoaded() { BuildPoints(nullptr); }

void GameSpline::OnCreated() {
    if (!FindSpline(m_sSplineID)) PerRun<game_spline::Registry>().SplinesList[m_sSplineID] = this;
}

void GameSpline::SnapToGround() {
    if (m_bSnapToGround) BuildPoints(&Object());
}

void GameSpline::Resample() { BuildPoints(m_bSnapToGround ? &Object() : nullptr); }

void GameSpline::BuildPoints(const SceneObject* ground) {
    m_iSubdivSteps = std::max(1, m_iSubdivSteps);
    std::vector<Vec3> corners;
    for (const GameSplineControlPoint& point : m_ControlPoints) corners.push_back(point.m_vPos);

    m_aPoints.clear();
    for (const PathPoint& point : Path::Smooth(corners, m_iSubdivSteps, m_eSmoothing, ground))
        m_aPoints.push_back({point, static_cast<int>(m_aPoints.size()) / m_iSubdivSteps});
    for (size_t i = 0; i < m_ControlPoints.size(); ++i)
        static_cast<GameSplinePoint&>(m_ControlPoints[i]) = m_aPoints[i * m_iSubdivSteps];
    m_fLength = m_aPoints.empty() ? 0 : m_aPoints.back().m_fDistance;
}

GameSplineControlPoint* GameSpline::GetControlPoint(int index) {
    return index >= 0 && index < std::ssize(m_ControlPoints) ? &m_ControlPoints[index] : nullptr;
}

int GameSpline::ControlPointToRealPoint(int index) const {
    return std::max(0, std::min(index * m_iSubdivSteps, static_cast<int>(m_aPoints.size()) - 1));
}

int GameSpline::FindLastCheckpoint() {
    for (int point = static_cast<int>(m_ControlPoints.size()) - 1; point >= 0; --point)
        for (const auto& action : m_ControlPoints[point].GetLevelActions())
            if (dynamic_cast<const LevelAction_Checkpoint*>(action.get())) return point;
    return -1;
}

GameSplineSample GameSpline::SampleAtPoint(int index) const {
    if (index < 0 || index >= std::ssize(m_aPoints)) return {Object().Position(), Object().Forward()};
    return {Object().PointToWorld(m_aPoints[index].m_vPos), Object().DirectionToWorld(m_aPoints[index].m_vDir)};
}

GameSplineSample GameSpline::SampleAtDistance(float distance) const {
    if (m_aPoints.empty()) return SampleAtPoint(0);
    const auto place = Path::PlaceAt(m_aPoints, distance);
    return {Object().PointToWorld(place.Position()), Object().DirectionToWorld(place.Direction())};
}
