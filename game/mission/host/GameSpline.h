#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/mission/Path.h"
#include "game/mission/host/LevelActionList.h"
#include "game/mission/scripting/KeyEventResponder.h"
#include "game/player/EPlayerMovementSpeed.h"

struct GameSplinePoint : PathPoint {
    static void Describe(Fields<GameSplinePoint>& f);

    int m_iControlPoint = -1;
};

// An authored point of the knight's path, with what happens when the knight passes it.
struct GameSplineControlPoint : GameSplinePoint {
    static void Describe(Fields<GameSplineControlPoint>& f);

    LevelActionList::Items& GetLevelActions() { return m_LevelActionList.GetLevelActions(); }
    KeyEventResponder& GetKeyEventResponder() { return m_KeyEventResponder; }

    LevelActionList m_LevelActionList;
    EPlayerMovementSpeed m_TargetSpeed = EPlayerMovementSpeed::Walk;  // these two are notes for authors
    bool m_FlipDirection = false;
    KeyEventResponder m_KeyEventResponder;

private:
    bool ReadListener(std::string_view text);
};

struct GameSplineSample {
    Vec3 vPos;  // both in the world
    Vec3 vDir;
};

using GameSplineSmoothing = PathSmoothing;

// A path that the knight walks: control points, and the samples that are made from them when it loads.
class GameSpline final : public Component {
public:
    static void Describe(Fields<GameSpline>& f);
    static GameSpline* FindSpline(std::string_view splineID);  // the first of the mission that had this ID
    static void ClearSplines();

    std::vector<GameSplineControlPoint>& GetControlPoints() { return m_ControlPoints; }
    GameSplineControlPoint* GetControlPoint(int index);  // none outside the list
    const std::vector<GameSplinePoint>& GetPoints() const { return m_aPoints; }
    float GetTotalLength() const { return m_fLength; }
    const std::string& GetSplineID() const { return m_sSplineID; }
    int GetNumSubdivSteps() const { return m_iSubdivSteps; }
    int ControlPointToRealPoint(int index) const;
    int FindLastCheckpoint();  // its control point; -1 for none

    GameSplineSample SampleAtPoint(int index) const;
    GameSplineSample SampleAtDistance(float distance) const;  // beyond its ends the path goes straight on
    int FindPointByDistance(float distance) const { return Path::FindSegment(m_aPoints, distance); }

    void SnapToGround();  // once it stands in its place, among its scenery
    void Resample();      // after a control point has been moved

    void OnLoaded() override;
    void OnCreated() override;

    std::vector<GameSplineControlPoint> m_ControlPoints;
    int m_iSubdivSteps = 4;  // samples from one control point to the next
    GameSplineSmoothing m_eSmoothing = GameSplineSmoothing::CatmullRom2D;
    bool m_bSnapToGround = true;
    std::string m_sSplineID = "Main";

private:
    void BuildPoints(const SceneObject* ground);

    std::vector<GameSplinePoint> m_aPoints;
    float m_fLength = 0;  // metres
};
