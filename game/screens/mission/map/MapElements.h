#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class MissionModel;

// The 3D campaign map in the front end's scene: a root for each chapter with a model for each of its missions, and the
// camera that follows the screen's pages. One model, the focus, can stay up alone while its mission is read about.
class MapElements final : public Component {
public:
    static void Describe(Fields<MapElements>& f);
    static MapElements* GetInstance();  // the front end's; none in a mission

    void Enter();
    void Exit();
    bool IsEnabled() const;

    // A page is a chapter that is available, from chapter 1 on. The last page is the patrols'.
    void SetUpAvailableChapters();
    int GetNumAvailableChapters() const { return static_cast<int>(m_availableChapterList.size()); }
    bool IsChapterUnlocked(int page) const;
    void SetChapterPosition(float pages) { m_chapterScrollPos = pages; }
    void UpdateMapDisplay();
    void ResetAllMissionModels();

    int GetNumMissions(int page) const;
    MissionModel* GetMissionModel(int page, int mission) const;  // none for what is not there
    const std::string& GetMissionID(int page, int mission, bool& isActive) const;
    Vec2 GetLabelOffset(int page, int mission) const;
    Vec3 GetMissionPosition(int page, int mission) const;  // where its button's line begins
    Vec3 GetMissionPosition(int mission) const { return GetMissionPosition(m_activeChapter, mission); }

    void AssignFocusMission(int levelIndex);  // the map's first model if no other has that level
    void SelectFocusMission();
    void DeselectFocusMission();
    MissionModel* GetFocusMission() const { return m_focusMission; }
    Vec3 GetFocusMissionLookAtPosition() const;
    void ModifyNextCameraPositionToPointAtMissionModel(std::string_view cameraPositionName) const;

    void OnCreated() override;

private:
    std::vector<MissionModel*> ListedModels() const;
    void FilmPages() const;

    Ref<SceneObject> m_grid;
    std::vector<Ref<SceneObject>> m_chapters;  // from chapter 1 on, and the patrols last
    Vec3 m_cameraOffsetFromMissionModel;
    Ref<SceneObject> m_mapCameraPositionObj;
    Vec3 m_cameraOffsetFromChapterRoot;
    float m_cameraTargetHeightOnChapterRoot = 0;
    float m_missionZoomFor43Aspect = 1.35f;  // times the first offset

    float m_chapterScrollPos = 0;  // in pages
    int m_activeChapter = 0;       // the page; -1 right after Enter
    std::vector<Ref<SceneObject>> m_availableChapterList;
    Ref<MissionModel> m_focusMission;
    bool m_focusMissionSelected = false;
};
