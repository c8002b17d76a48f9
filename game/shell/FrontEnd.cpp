#include "game/shell/FrontEnd.h"

#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/rendering/LightmapTransferApply.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void FrontEnd::Describe(Fields<FrontEnd>& f) {
    f.Base<Component>();
    FIELD(m_FE3DCamera);
    FIELD(m_KnightRoot);
    FIELD(m_VezidIverodRoot);
    FIELD(m_OstrevanKnightRoot);
    FIELD(m_VardrethKnightRoot);
}

void FrontEnd::ActivateKnight(std::shared_ptr<KnightState> knightState) {
    using enum KnightModel::MeshType;
    SceneObject* shown = nullptr;
    for (const auto& [family, root] : {std::pair{ZerazoduRadove, m_KnightRoot},
                                       {VezidIverod, m_VezidIverodRoot},
                                       {OstrevanKnight, m_OstrevanKnightRoot},
                                       {VardrethKnight, m_VardrethKnightRoot}}) {
        if (family == knightState->m_knightMesh) shown = root;
        if (root) root->SetActive(family == knightState->m_knightMesh);
    }
    WargearManagers::Get(KnightInstance::Player).Init(std::move(knightState), shown, nullptr, true);
}

void FrontEnd::OnCreated() {
    s_instance = this;
    Global::SetInGame(false);
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) loading->DisableAudioListener();
    Global::SetCurrentScene(Object().GetScene().Name());
    PerformanceManager::Init();  // loads the saved game, for the player's choices
    ZRPoolManager::Init();
    LightmapTransferApply::AssignLightmaps();
    StartRoutine(Open());
}

void FrontEnd::ExitFE() {
    m_exitRequested = true;
    Global::StartScreenFade(ScreenFades::Direction::Out);
    ZRUIScreenManager::GetInstance().FreezeExitingScreen(true);
    ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUIWithoutFadeOut);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->StopCurrentMusic(1);
}

void FrontEnd::OnFrame(float) {
    if (m_exitRequested) {
        if (Global::IsScreenFadeActive()) return;
        ZRUIScreenManager::GetInstance().FreezeExitingScreen(false);
        if (!ZRUIScreenManager::GetInstance().IsActive()) Global::LoadSelectedLevel();
        return;
    }
    const GameData& data = GameData::GetInstance();
    data.GetPlayerData().UpdateStructuralIntegrity(true);
    if (!m_opened) return;  // the rest needs a screen to be announced on
    data.GetCraftingData().UpdatePipelines();
    SupplyRun::CheckSalvageTeamAvailable();
}

void FrontEnd::OnDestroyed() { ZRPoolManager::Flush(); }

Routine FrontEnd::Open() {
    if (!Global::IsGlobalSceneReady()) {
        GameData::GetInstance().GetPlayerData().RefreshVIPLevel();  // an update may have moved the thresholds
        ZRCrashLogger::Init();
        Global::Init();
        co_await Wait::Until(Global::IsGlobalSceneReady);
    }

    ActivateKnight(GameData::GetInstance().GetActiveKnightState());

    // The missions' groups too, since the index page leads to their screens.
    ZRUIScreenManager::LoadScreenGroups(ZRUIScreenGroup::Usage_FrontEnd | ZRUIScreenGroup::Usage_Game, false);
    co_await Wait::Frames(2);  // the second lets the long frame of the load pass before anything fades in

    ZRUIScreenManager::EnableCameras(false, true, true, true);
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) loading->Dismiss(false);
    ZRVirtualCursor::SetAvailable(true);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->PlayMusic("FE_Main");
    if (!ZRUIScreenManager::GetInstance().IsActive())
        ZRUIScreenManager::ActivateScreen(ZRUIScreenManager::HOME_SCREEN_ID);
    GameData::GetInstance().SetBeenInFrontEnd();
    GameData::GetInstance().RequestSaveGame();
    m_opened = true;
}
