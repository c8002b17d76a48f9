#include "game/screens/mission/map/UIScreenBase_Map.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace map_screens {

// One map and one hangar serve them all.
struct Showing {
    bool s_showingMap = false;
    bool s_showingScene = true;
};

void ShowMap(bool show) {
    PerRun<Showing>().s_showingMap = show;
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->EnableMap(show);
}

void ShowScene(bool show) {
    PerRun<Showing>().s_showingScene = show;
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->EnableEnvironment(show);
}

bool IsLeavingMap() {
    const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen();
    return next && next->GetName() != "CampaignMap" && next->GetName() != "MissionDetails";
}

}  // namespace map_screens

void UIScreenBase_Map::Describe(Fields<UIScreenBase_Map>& f) { f.Base<UIFrontEndScreen>(); }

void UIScreenBase_Map::ClearMapShowing() { PerRun<map_screens::Showing>().s_showingMap = false; }

void UIScreenBase_Map::Enter() { PerRun<map_screens::Showing>() = {}; }

void UIScreenBase_Map::UpdateState() {
    using namespace map_screens;
    if (!PerRun<Showing>().s_showingMap) ShowMap(true);
    if (GetState() == ZRUIScreenState::Active && PerRun<Showing>().s_showingScene) ShowScene(false);
}

void UIScreenBase_Map::BeginExit(ZRUIScreenActivate) {
    if (map_screens::IsLeavingMap()) map_screens::ShowScene(true);
}

void UIScreenBase_Map::Exit() {
    using namespace map_screens;
    if (!IsLeavingMap()) return;
    ShowMap(false);
    // As it began to fade, it was still on the way to another page of the map.
    if (!PerRun<Showing>().s_showingScene) ShowScene(true);
}

void UIScreenBase_Map::SwitchToMap() {
    map_screens::ShowMap(true);
    map_screens::ShowScene(false);
    UpdateDisplay();
}

void UIScreenBase_Map::SwitchToMainScene() {
    map_screens::ShowMap(false);
    map_screens::ShowScene(true);
}
