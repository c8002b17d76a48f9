#include "game/ui/screens/UIScreen.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen::Describe(Fields<UIScreen>& f) {
    f.Base<ZRUIScreen>();
    FIELD(UsesCurrencyBar);
    FIELD(UsesInGameUIBanners);
    FIELD(AllowCameraRotation);
    FIELD(m_onEnter);
    OPERATION(GoToScreen);
}

void UIScreen::InternalEnter(ZRUIScreenActivate eScreenActivate) {
    m_onEnter.Emit();
    ZRUIScreen::InternalEnter(eScreenActivate);
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && UsesCurrencyBar) bar->Show();
}

void UIScreen::InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) {
    const UIScreen* next = nextScreen ? nextScreen->As<UIScreen>() : nullptr;
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && !(next && next->UsesCurrencyBar)) bar->Hide(false);
    GameData::GetInstance().SaveGameIfRequired();
    ZRUIScreen::InternalBeginExit(eScreenActivate, nextScreen);
}

bool UIScreen::IdleOnCurrentScreen() const {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    return !ZRUIDialogManager::IsDialogActiveOrQueued() && GetState() == ZRUIScreenState::Active &&
           screens.GetNextScreen() == this && !screens.IsLoadingNextScreen();
}

void UIScreen::GoToScreen(std::string_view strScreenID) { ZRUIScreenManager::ActivateScreen(strScreenID); }
