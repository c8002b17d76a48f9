/*
 * Stores and restores the player's options under fixed text keys, then passes the loaded music
 * volume, sound volume and damage text choice to the systems that use them. Load and Save both run
 * through VisitKeys, so a key and its field are paired in one place. The remaining methods build
 * the device part of the graphics keys and answer questions from the loaded fields.
 */
#include "game/gamedata/records/GameDataSettings.h"

#include "engine/platform/Device.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/mission/host/GameFeatures.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

GameDataSettings::GameDataSettings() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

// The visitor is a reader in Load and a writer in Save. Renaming a key here cuts existing saves
// off from the value stored under the old name.
void GameDataSettings::VisitKeys(const auto& visit) {
    const std::string device = "[" + GetDeviceIdStringForGraphicsSettings() + "]";
    visit("Settings.MusicVolume", MusicVolume, {.fallback = kDefaultMusicVolume, .least = 0, .most = 1});
    visit("Settings.SFXVolume", SfxVolume, {.fallback = 1, .least = 0, .most = 1});
    visit("Settings.VOVolume", VOVolume, {.fallback = 0, .least = 0, .most = 1});
    visit("Settings.FacebookLoginRewarded", FacebookLoginRewarded);
    visit("Settings.TwitterLoginDone", TwitterLoginDone);
    visit("Settings.ReceiveUpdates", ReceiveUpdates);
    visit("Settings.NewsIndexRead", NewsIndexRead, {.fallback = -1});
    visit("Settings.CombatDamageTextEnabled", CombatDamageTextEnabled);
    visit("Settings.PlayerHasRatedGameBefore", PlayerHasRatedGameBefore);
    visit("Settings.PlayerDeclinedToRateGameCount", PlayerDeclinedToRateGameCount);
    visit("Settings.PlayerDeclinedToRateGameForever", PlayerDeclinedToRateGameForever);
    visit("Settings.MissionCompletedCountSinceLastReviewGameDialogPrompted",
          MissionCompletedCountSinceLastReviewGameDialogPrompted);
    visit("Settings.BrennetOverheatDialogShown", BrennetOverheatDialogShown);
    visit("Settings.ServerNoticeShown", ServerNoticeShown);
    visit("Settings.RewardedInvitedFBFriendID", RewardedInvitedFBFriendID);
    visit("Settings.SeenTutZoom3DT", SeenTutorial_Zoom_3DTouch);
    visit("Settings.SeenTutZoomPencil", SeenTutorial_Zoom_Pencil);
    visit("Settings.SeenTutCannon3DT", SeenTutorial_Cannon_3DTouch);
    visit("Settings.SeenTutCannonPencil", SeenTutorial_Cannon_Pencil);
    visit("Settings.SeenTutCannonFingers", SeenTutorial_Cannon_TwoFingers);
    // On a device named "iPad13,4" this key becomes "Settings.UsrVisQualLvl[iPad134]", so another
    // device's choice sits under another key.
    visit("Settings.UsrVisQualLvl" + device, UserFacingVisQualityLevel, {.fallback = kNotChosen});
    visit("Settings.UsrResLvl" + device, UserFacingResolutionLevel, {.fallback = kNotChosen});
    visit("Settings.UsrFPSLimit" + device, UserFacingLimitTo30FPS, {.fallback = kNotChosen});
    visit("Settings.BlockUsernamePasswordAuth", BlockUsernamePasswordAuth);
    visit("Settings.GPIDONAccountUpgrade", GPIDOnAccountUpgrade);
}

void GameDataSettings::Load(const ZRKeyValueStore& store) {
    VisitKeys(SavedKeyReader{store});
    // These calls must follow VisitKeys, since they pass on the fields it has just filled.
    ZRMusic::SetMasterVolume(MusicVolume);
    ZRAudio::SetMasterVolume(SfxVolume);
    GameFeatures::GetInstance().SetCombatDamageText(CombatDamageTextEnabled);
}

void GameDataSettings::Save(ZRKeyValueStore& store) { VisitKeys(SavedKeyWriter{store}); }

// Keeps only ASCII letters, digits, spaces and underscores. Names that differ only in other
// characters give the same id, and changing the filter would change the keys of saved choices.
std::string GameDataSettings::GetDeviceIdStringForGraphicsSettings() {
    std::string name = Device::Facts().name;
    std::erase_if(name, [](char c) {
        return !((c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == ' ' || c == '_');
    });
    return name;
}

// A limit of zero or less gives true even with an empty list.
bool GameDataSettings::IsEveryFriendRewarded() const {
    return std::ssize(RewardedInvitedFBFriendID) >= CoreValues::Get().SocialValues.MaxRewardedFBInvite;
}

// Counts by index, so the list must run in ascending order, and gaps in it count as items. With
// items 5 to 9 and nothing read (-1), the mark moves up to 4 and the result is 5; with 7 read it
// is 2.
int GameDataSettings::GetNumberOfNewNewsItems() {
    const auto news = ZRXmlResources::Instance().Find<NewsData>("NewsData");
    if (!news || news->NewsSceneList.empty()) return 0;
    const int first = news->NewsSceneList.front().Index;
    // Without this, indices before the first listed item would count as new. It changes the field
    // itself, so a later save keeps the raised mark.
    if (NewsIndexRead < first) NewsIndexRead = first - 1;
    // Widened before negating, because the negative of the lowest int does not fit in an int.
    return SaturatingAdd(news->NewsSceneList.back().Index, -int64_t{NewsIndexRead});
}
