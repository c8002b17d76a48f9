#include "game/screens/mission/map/MapElements.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/shell/FrontEnd.h"

namespace map_elements {

constexpr float kFocusTurn = 25;  // degrees per second

}  // namespace map_elements

void MapElements::Describe(Fields<MapElements>& f) {
    f.Base<Component>();
    FIELD(m_grid);
    FIELD(m_chapters);
    FIELD(m_cameraOffsetFromMissionModel);
    FIELD(m_mapCameraPositionObj);
    FIELD(m_cameraOffsetFromChapterRoot);
    FIELD(m_cameraTargetHeightOnChapterRoot);
    FIELD(m_missionZoomFor43Aspect);
}

MapElements* MapElements::GetInstance() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    return frontEnd ? frontEnd->GetMapElements() : nullptr;
}

void MapElements::OnCreated() {
    SceneUtil::SetActive(m_chapters, false);
    Object().SetActive(false);
}

void MapElements::Enter() {
    m_activeChapter = -1;
    Object().SetActive(true);
    SceneUtil::SetActive(m_grid, true);
}

void MapElements::Exit() {
    Object().SetActive(false);
    SceneUtil::SetActive(m_grid, false);
}

bool MapElements::IsEnabled() const { return Object().IsActive(); }

// The pages

void MapElements::SetUpAvailableChapters() {
    m_availableChapterList.clear();
    if (m_chapters.empty()) return;
    const GameData& data = GameData::GetInstance();
    const int numCampaignRoots = static_cast<int>(m_chapters.size()) - 1;
    for (int i = 0; i < numCampaignRoots; ++i) SceneUtil::SetActive(m_chapters[i], false);
    for (int i = 1; i < data.GetNumChapters(); ++i) {
        if (!data.GetChapter(i).IsAvailable()) continue;
        Ref<SceneObject>& root = m_availableChapterList.emplace_back();
        if (i <= numCampaignRoots) root = m_chapters[i - 1];
        if (!root) Log::Slip(Object().AuthoredAt(), "m_chapters has no root for " + data.GetChapter(i).GetID());
    }
    if (data.GetPatrols().IsAvailable()) m_availableChapterList.push_back(m_chapters.back());
    ResetAllMissionModels();
}

bool MapElements::IsChapterUnlocked(int page) const {
    if (page >= GetNumAvailableChapters()) return false;
    return page == GetNumAvailableChapters() - 1 || GameDataUnlocking::GetChapterUnlocked(page + 1);
}

std::vector<MissionModel*> MapElements::ListedModels() const {
    std::vector<MissionModel*> models;
    for (int page = 0; page < GetNumAvailableChapters(); ++page)
        for (int mission = 0; mission < GetNumMissions(page); ++mission)
            if (MissionModel* model = GetMissionModel(page, mission)) models.push_back(model);
    return models;
}

void MapElements::ResetAllMissionModels() {
    for (MissionModel* model : ListedModels()) model->Reset();
}

int MapElements::GetNumMissions(int page) const {
    const bool exists = page >= 0 && page < GetNumAvailableChapters() && m_availableChapterList[page];
    return exists ? m_availableChapterList[page]->ChildCount() : 0;
}

MissionModel* MapElements::GetMissionModel(int page, int mission) const {
    const bool exists = mission >= 0 && mission < GetNumMissions(page);
    return exists ? m_availableChapterList[page]->Child(mission).Get<MissionModel>() : nullptr;
}

const std::string& MapElements::GetMissionID(int page, int mission, bool& isActive) const {
    static const std::string kNone;
    const MissionModel* model = GetMissionModel(page, mission);
    isActive = model && model->Object().IsActive();
    return model ? model->GetMissionID() : kNone;
}

Vec2 MapElements::GetLabelOffset(int page, int mission) const {
    const MissionModel* model = GetMissionModel(page, mission);
    return model ? model->GetLabelOffset() : Vec2();
}

Vec3 MapElements::GetMissionPosition(int page, int mission) const {
    const MissionModel* model = GetMissionModel(page, mission);
    return model ? model->GetUIConnector().Position() : Vec3();
}

// The frame

void MapElements::UpdateMapDisplay() {
    if (m_availableChapterList.empty()) SetUpAvailableChapters();
    if (m_focusMissionSelected && m_focusMission) {
        SceneObject& focus = m_focusMission->Object();
        focus.SetRotation(Math::AngleAxis(map_elements::kFocusTurn * Time::Delta(), Math::kUp) * focus.Rotation());
        return;
    }
    if (m_availableChapterList.empty()) return;

    const int lastPage = GetNumAvailableChapters() - 1;
    const auto rounded = static_cast<float>(Math::RoundToInt(m_chapterScrollPos));
    m_activeChapter = Math::Clamp(Math::RoundToInt(m_chapterScrollPos), 0, lastPage);
    const int neighbour = m_chapterScrollPos < rounded   ? m_activeChapter - 1
                          : m_chapterScrollPos > rounded ? m_activeChapter + 1
                                                         : -1;
    for (int page = 0; page <= lastPage; ++page) {
        SceneObject* root = m_availableChapterList[page];
        if (!root) continue;
        const bool shown = (page == m_activeChapter || page == neighbour) && IsChapterUnlocked(page);
        if (root->IsActive() != shown) root->SetActive(shown);
        if (const Vec3 place = root->LocalPosition(); place.y != 0) root->SetLocalPosition({place.x, 0, place.z});
    }
    FilmPages();
}

void MapElements::FilmPages() const {
    const int lastPage = GetNumAvailableChapters() - 1;
    const int nearest = Math::RoundToInt(m_chapterScrollPos);
    const float beyond = m_chapterScrollPos - static_cast<float>(nearest);
    const int direction = beyond > 0 ? 1 : beyond < 0 ? -1 : 0;
    const SceneObject* from = m_availableChapterList[Math::Clamp(nearest, 0, lastPage)];
    const SceneObject* to = m_availableChapterList[Math::Clamp(nearest + direction, 0, lastPage)];
    if (!from || !to || !m_mapCameraPositionObj) return;

    const Vec3 middle = Math::Lerp(from->Position(), to->Position(), std::abs(beyond));
    const Vec3 place = middle + m_cameraOffsetFromChapterRoot;
    const Vec3 target = middle + Math::kUp * m_cameraTargetHeightOnChapterRoot;
    if (m_mapCameraPositionObj->Position() == place) return;
    m_mapCameraPositionObj->SetPlace(place, Math::LookRotation(target - place));
}

// The focus

void MapElements::AssignFocusMission(int levelIndex) {
    const std::vector<MissionModel*> models = ListedModels();
    m_focusMission = models.empty() ? nullptr : models.front();
    for (MissionModel* model : models) {
        if (model->GetMissionIndex() != levelIndex) continue;
        m_focusMission = model;
        model->CancelWaitingForUnlock();  // nobody is briefed for a mission that looks closed
    }
}

void MapElements::SelectFocusMission() {
    m_focusMissionSelected = true;
    for (MissionModel* model : ListedModels())
        if (model != m_focusMission) model->Hide();
}

void MapElements::DeselectFocusMission() {
    if (std::exchange(m_focusMissionSelected, false) && m_focusMission) m_focusMission->ResetRotation();
    m_focusMission = nullptr;
    for (MissionModel* model : ListedModels()) model->Show();
}

Vec3 MapElements::GetFocusMissionLookAtPosition() const {
    return m_focusMission ? m_focusMission->Object().Position() : Vec3();
}

void MapElements::ModifyNextCameraPositionToPointAtMissionModel(std::string_view cameraPositionName) const {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    SceneObject* camera = frontEnd ? frontEnd->GetCameraPositionObject(cameraPositionName) : nullptr;
    if (!camera || !m_focusMission) return;
    const float zoom = Math::Lerp(1.f, m_missionZoomFor43Aspect, FrontEnd::GetAspectModifier());
    camera->SetPosition(GetFocusMissionLookAtPosition() + zoom * m_cameraOffsetFromMissionModel);
}
