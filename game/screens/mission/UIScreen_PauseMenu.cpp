#include "game/screens/mission/UIScreen_PauseMenu.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/mission/LostLootDisplay.h"
#include "game/screens/mission/UIDialog_LootReviveNag.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/UINavButton.h"

namespace pause_menu {

void ShowSwitch(UINavButton* button, TextLabel* label, bool on, std::string_view textID) {
    if (button) button->SetSelected(on);
    if (label) label->SetText(GameText::Get(textID));
}

void RaiseMusicInMelee() {
    const Player* knight = Game::GetWalker();
    ZRMusic* music = ZRMusic::GetInstance();
    if (knight && knight->IsInMeleeMode() && music) music->IncreaseVolume(1, 1);
}

}  // namespace pause_menu

void UIScreen_PauseMenu::Describe(Fields<UIScreen_PauseMenu>& f) {
    f.Base<UIScreen>();
    FIELD(m_cheatButtons);
    FIELD(m_cheatStarsText);
    FIELD(m_hideDuringPrologue);
    FIELD(m_hideDuringCutscenes);
    FIELD(m_SFXButtonText);
    FIELD(m_musicButtonText);
    FIELD(m_VOButtonText);
    FIELD(m_SFXButton);
    FIELD(m_MusicButton);
    FIELD(m_VOButton);
    FIELD(m_missionName).Required();
    FIELD(m_missionObjective).Required();
    FIELD(m_exitButtonText).Required();
    FIELD(m_lootReviveNag).Required();
    FIELD(m_lootCrates);
    FIELD(m_exitGameDialogDef);
    OPERATION(ResumeButtonPressed);
    OPERATION(RestartButtonPressed);
    OPERATION(ExitButtonPressed);
    OPERATION(ToggleSFX);
    OPERATION(ToggleMusic);
    OPERATION(ToggleVO);
    OPERATION(CheatyIWinButtonPressed);
    OPERATION(CheatyToggleWinStars);
    OPERATION(ShowExitGameDialog);
    OPERATION(ExitGame);
}

void UIScreen_PauseMenu::Enter() {
    const GameData& data = GameData::GetInstance();
    EnableCurrencyBar(data.IsPrologueDone());
    UIScreen::Enter();
    ItemList loot = ScoreData::GetInstance().GetCurrentLoot();
    if (m_lootCrates) m_lootCrates->Show(loot);
    SceneUtil::SetActive(m_cheatButtons, false);
    SceneUtil::SetActive(m_hideDuringPrologue, !data.IsPrologueActive());
    // Who leaves the prologue never comes back to it.
    m_exitButtonText->SetText(GameText::Get(data.IsPrologueActive() ? "STR_SKIP_FIRST_BATTLE" : "STR_NAV_HANGAR"));
    ShowMission();
    PlayPauseMusic();
    UpdateAudioToggles();
}

void UIScreen_PauseMenu::ShowMission() {
    const GameData& data = GameData::GetInstance();
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    const GameDataPeriodicChallengeBase* event = data.GetActivePeriodicChallenge();
    if (!challenge) return;
    if (challenge->IsPeriodicChallenge() && event) {
        m_missionName->SetText(event->GetFormattedEventName());
        m_missionObjective->SetText(event->GetFormattedEventInfo());
        return;
    }
    m_missionName->SetText(challenge->GetLevel().GetMissionTitle());
    if (challenge->GetID() == "Story") return m_missionObjective->SetText(GameText::Get(challenge->GetShortDesc()));
    const std::string objective = challenge->GetChallengeIdStringLocalisationId();
    m_missionObjective->SetText(
        fmt::format("{}: {}", Culture::ToUpper(GameText::Get(objective)), GameText::Get(objective + "_DESC_SHORT")));
}

// The music

void UIScreen_PauseMenu::PlayPauseMusic() {
    ZRMusic* music = ZRMusic::GetInstance();
    if (!music) return;
    // It still plays when the player pauses again at once, and must not become the mission's.
    if (const ZRMusicPlace place = music->PlaceAfterFade(c_TimeToFadeOutGameMusic); place.musicID != c_PauseMusicID) {
        m_timeInGameMusicStopped = place.clipTime;
        m_InGameMusicID = place.musicID;
        m_prevClipVol = music->GetStoredVolume();
    }
    if (const Player* knight = Game::GetWalker(); knight && knight->IsDead()) m_InGameMusicID.clear();  // it fades out
    music->PlayMusic(c_PauseMusicID, true, 1, c_TimeToFadeOutGameMusic, 0, false);
}

void UIScreen_PauseMenu::OnLeavePauseMenu() {
    pause_menu::RaiseMusicInMelee();
    ZRMusic* music = ZRMusic::GetInstance();
    if (!music) return;
    if (m_InGameMusicID.empty()) return music->StopCurrentMusic(c_TimeToFadeOutGameMusic);
    music->PlayMusic(m_InGameMusicID, true, m_prevClipVol, c_TimeToFadeOutGameMusic, m_timeInGameMusicStopped);
}

void UIScreen_PauseMenu::UpdateAudioToggles() {
    using pause_menu::ShowSwitch;
    const GameDataSettings& settings = GameData::GetInstance().GetSettings();
    const bool effects = settings.SfxVolume > 0, music = settings.MusicVolume > 0, voices = settings.VOVolume > 0;
    ShowSwitch(m_SFXButton, m_SFXButtonText, effects, effects ? "STR_SFX_ON" : "STR_SFX_OFF");
    if (ExternalAudioHandler::Active())
        ShowSwitch(m_MusicButton, m_musicButtonText, false, "STR_MUSIC_UNAVAILABLE");
    else
        ShowSwitch(m_MusicButton, m_musicButtonText, music, music ? "STR_MUSIC_ON" : "STR_MUSIC_OFF");
    ShowSwitch(m_VOButton, m_VOButtonText, voices, voices ? "STR_VO_ON" : "STR_VO_OFF");
}

void UIScreen_PauseMenu::ToggleSFX() {
    UIActions::ToggleSFX();
    UpdateAudioToggles();
}

void UIScreen_PauseMenu::ToggleMusic() {
    UIActions::ToggleMusic();
    UpdateAudioToggles();
}

void UIScreen_PauseMenu::ToggleVO() {
    UIActions::ToggleVO();
    UpdateAudioToggles();
}

// The ways out

void UIScreen_PauseMenu::ResumeButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Resume);
    OnLeavePauseMenu();
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->OnExitPause();
}

void UIScreen_PauseMenu::RestartButtonPressed() {
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart([menu = Ref<UIScreen_PauseMenu>(this)] {
        if (menu) menu->RequestRestartMission();
    });
}

void UIScreen_PauseMenu::RequestRestartMission() {
    if (!DoLootReviveNag(ELootNagFunction::Restart)) RestartMission();
}

void UIScreen_PauseMenu::RestartMission() {
    ReduceStructuralIntegrity(false);
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    OnLeavePauseMenu();
    pause_menu::RaiseMusicInMelee();
}

void UIScreen_PauseMenu::ExitButtonPressed() {
    if (!DoLootReviveNag(ELootNagFunction::Quit)) ExitMission();
}

void UIScreen_PauseMenu::ExitMission() {
    ReduceStructuralIntegrity(false);
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    OnLeavePauseMenu();
    pause_menu::RaiseMusicInMelee();
    Analytics::GetCastedInstance().RecordEvent_MissionAbandoned();
}

bool UIScreen_PauseMenu::DoLootReviveNag(ELootNagFunction function) {
    return UIDialog_LootReviveNag::Ask(
        *m_lootReviveNag, ScoreData::GetInstance().GetCurrentLoot(),
        {.location = ELootNagLocation::PauseScreen, .function = function, .goAhead = [this, function] {
             function == ELootNagFunction::Restart ? RestartMission() : ExitMission();
         }});
}

void UIScreen_PauseMenu::ReduceStructuralIntegrity(bool onlyPreview) {
    const GameData& data = GameData::GetInstance();
    const Player* knight = Game::GetWalker();
    if (data.IsPeriodicChallengeActive() || !knight) return;
    const float health = Math::Clamp01(knight->GetHP() / knight->GetInitialHP());
    data.GetPlayerData().ReduceStructuralIntegrity(health, onlyPreview);
}

void UIScreen_PauseMenu::Exit() {
    UIScreen::Exit();
    GameData::GetInstance().GetPlayerData().ResetPreviewedStructuralIntegrity();
}
