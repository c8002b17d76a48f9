#include "game/gamedata/records/GameDataSettings.h"

#include <cmath>

#include "engine/platform/Device.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/SavedValues.h"
#include "game/liveops/NewsData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

namespace {

struct SettingReader {
    void operator()(std::string_view key, bool& value) const { value = store.GetBool(key); }
    void operator()(std::string_view key, int& value, int fallback = 0) const { value = store.GetInt(key, fallback); }
    void operator()(std::string_view key, std::string& value) const { value = store.GetString(key); }
    void operator()(std::string_view key, std::vector<std::string>& names) const { names = LoadNames(store, key); }
    void operator()(std::string_view key, float& volume, float fallback) const {
        const float saved = store.GetFloat(key, fallback);
        volume = std::isnan(saved) ? fallback : std::clamp(saved, 0.f, 1.f);
    }

    const ZRKeyValueStore& store;
};

struct SettingWriter {
    void operator()(std::string_view key, bool value) const { store.SetBool(key, value); }
    void operator()(std::string_view key, int value, int = 0) const { store.SetInt(key, value); }
    void operator()(std::string_view key, const std::string& value) const { store.SetString(key, value); }
    void operator()(std::string_view key, const std::vector<std::string>& names) const {
        store.SetStringList(key, names);
    }
    void operator()(std::string_view key, float volume, float) const { store.SetFloat(key, volume); }

    ZRKeyValueStore& store;
};

}  // namespace

GameDataSettings::GameDataSettings() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataSettings::VisitKeys(const auto& visit) {
    const std::string device = "[" + GetDeviceIdStringForGraphicsSettings() + "]";
    visit("Settings.MusicVolume", MusicVolume, kDefaultMusicVolume);
    visit("Settings.SFXVolume", SfxVolume, 1.f);
    visit("Settings.VOVolume", VOVolume, 0.f);
    visit("Settings.FacebookLoginRewarded", FacebookLoginRewarded);
    visit("Settings.TwitterLoginDone", TwitterLoginDone);
    visit("Settings.ReceiveUpdates", ReceiveUpdates);
    visit("Settings.NewsIndexRead", NewsIndexRead, -1);
    visit("Settings.CombatDamageTextEnabled", CombatDamageTextEnabled);
    visit("Settings.PlayerHasRatedGameBefore", PlayerHasRatedGameBefore);
    visit("Settings.PlayerDeclinedToRateGameCount", PlayerDeclinedToRateGameCount);
    visit("Settings.PlayerDeclinedToRateGameForever", PlayerDeclinedToRateGameForever);
    visit("Settings.MissionCompletedCountSinceLastReviewGameDialogPrompted",
          MissionCompletedCountSinceLastReviewGameDialogPrompted);
    visit("Settings.BrennetOverheatDialogShown", BrennetOverheatDialogShown);
    visit("Settings.RewardedInvitedFBFriendID", RewardedInvitedFBFriendID);
    visit("Settings.SeenTutZoom3DT", SeenTutorial_Zoom_3DTouch);
    visit("Settings.SeenTutZoomPencil", SeenTutorial_Zoom_Pencil);
    visit("Settings.SeenTutCannon3DT", SeenTutorial_Cannon_3DTouch);
    visit("Settings.SeenTutCannonPencil", SeenTutorial_Cannon_Pencil);
    visit("Settings.SeenTutCannonFingers", SeenTutorial_Cannon_TwoFingers);
    visit("Settings.UsrVisQualLvl" + device, UserFacingVisQualityLevel, kNotChosen);
    visit("Settings.UsrResLvl" + device, UserFacingResolutionLevel, kNotChosen);
    visit("Settings.UsrFPSLimit" + device, UserFacingLimitTo30FPS, kNotChosen);
    visit("Settings.BlockUsernamePasswordAuth", BlockUsernamePasswordAuth);
    visit("Settings.GPIDONAccountUpgrade", GPIDOnAccountUpgrade);
}

void GameDataSettings::Load(const ZRKeyValueStore& store) {
    VisitKeys(SettingReader{store});
    ZRMusic::SetMasterVolume(MusicVolume);
    ZRAudio::SetMasterVolume(SfxVolume);
}

void GameDataSettings::Save(ZRKeyValueStore& store) { VisitKeys(SettingWriter{store}); }

std::string GameDataSettings::GetDeviceIdStringForGraphicsSettings() {
    std::string name = Device::Facts().name;
    std::erase_if(name, [](char c) {
        return !((c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == ' ' || c == '_');
    });
    return name;
}

int GameDataSettings::GetNumberOfNewNewsItems() {
    const auto news = ZRXmlResources::Instance().Find<NewsData>("NewsData");
    if (!news || news->NewsSceneList.empty()) return 0;
    const int first = news->NewsSceneList.front().Index;
    if (NewsIndexRead < first) NewsIndexRead = first - 1;
    return SaturatingAdd(news->NewsSceneList.back().Index, -int64_t{NewsIndexRead});
}
