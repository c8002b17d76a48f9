#include "game/shell/UIScreen_Settings.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/ui/actions/UIActions.h"

void UIScreen_Settings::Describe(Fields<UIScreen_Settings>& f) {
    f.Base<UIScreen>();
    FIELD(m_musicSpriteToggle);
    FIELD(m_SFXSpriteToggle);
    OPERATION(ToggleMusic);
    OPERATION(ToggleSFX);
}

void UIScreen_Settings::InternalEnter(ZRUIScreenActivate eScreenActivate) {
    UIScreen::InternalEnter(eScreenActivate);
    RefreshSwitches();
}

void UIScreen_Settings::InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) {
    UIScreen::InternalBeginExit(eScreenActivate, nextScreen);
    GameData::GetInstance().SaveGameNow();
}

void UIScreen_Settings::ToggleMusic() {
    UIActions::ToggleMusic();
    RefreshSwitches();
}

void UIScreen_Settings::ToggleSFX() {
    UIActions::ToggleSFX();
    RefreshSwitches();
}

void UIScreen_Settings::RefreshSwitches() {
    const GameDataSettings& settings = GameData::GetInstance().GetSettings();
    if (m_musicSpriteToggle) m_musicSpriteToggle->Toggle(settings.MusicVolume > 0 && !ExternalAudioHandler::Active());
    if (m_SFXSpriteToggle) m_SFXSpriteToggle->Toggle(settings.SfxVolume > 0);
}
