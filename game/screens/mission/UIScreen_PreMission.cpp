#include "game/screens/mission/UIScreen_PreMission.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"

void UIScreen_PreMission::Describe(Fields<UIScreen_PreMission>& f) {
    f.Base<UIScreen>();
    FIELD(m_LoadingScreenContent).Required();
}

void UIScreen_PreMission::Enter() {
    LoadingScreen* loading = LoadingScreen::GetInstance();
    m_LoadingScreenContent->Object().SetActive(!loading);
    m_ActiveLoadingScreenContent = loading ? loading->GetContent() : m_LoadingScreenContent.Get();
    if (loading) {
        loading->SwitchToMainUILayer();
    } else {
        m_LoadingScreenContent->SetUpForLevel();
    }
    if (GameData::GetInstance().GetSettings().SfxVolume != 0) ZRAudio::MuteSoundEffects(false);
}

void UIScreen_PreMission::Process(float) {
    LoadingScreenContent* content = m_ActiveLoadingScreenContent;
    if (!CanProcessInput() || !content || !content->WasContinueButtonPressed()) return;
    content->Continue();
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Resume);
}
