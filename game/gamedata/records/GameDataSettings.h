#pragma once

#include <string>
#include <vector>

#include "game/gamedata/hub/ISaveGameHandler.h"

// The player's options and a few one-time marks. Whoever changes a field asks for a save.
class GameDataSettings final : public ISaveGameHandler {
public:
    static constexpr float kDefaultMusicVolume = 0.4f;
    static constexpr int kNotChosen = -1;  // the device's default applies

    GameDataSettings();
    void Load(const ZRKeyValueStore& store) override;  // also sets volumes and whether damage is shown
    void Save(ZRKeyValueStore& store) override;

    static std::string GetDeviceIdStringForGraphicsSettings();
    bool IsEveryFriendRewarded() const;  // of as many invited ones as are paid for
    int GetNumberOfNewNewsItems();

    float MusicVolume = kDefaultMusicVolume;  // 0 to 1
    float SfxVolume = 1;                      // 0 to 1
    float VOVolume = 0;                       // 0 to 1
    int NewsIndexRead = -1;
    bool FacebookLoginRewarded = false;
    bool TwitterLoginDone = false;
    bool ReceiveUpdates = false;
    bool CombatDamageTextEnabled = false;

    bool PlayerHasRatedGameBefore = false;
    int PlayerDeclinedToRateGameCount = 0;
    bool PlayerDeclinedToRateGameForever = false;
    int MissionCompletedCountSinceLastReviewGameDialogPrompted = 0;

    bool BrennetOverheatDialogShown = false;
    bool ServerNoticeShown = false;
    std::vector<std::string> RewardedInvitedFBFriendID;
    bool SeenTutorial_Zoom_3DTouch = false;
    bool SeenTutorial_Zoom_Pencil = false;
    bool SeenTutorial_Cannon_3DTouch = false;
    bool SeenTutorial_Cannon_Pencil = false;
    bool SeenTutorial_Cannon_TwoFingers = false;

    // Saved for each device, so that a game that comes through the cloud does not bring another's choices.
    int UserFacingVisQualityLevel = kNotChosen;
    int UserFacingResolutionLevel = kNotChosen;
    int UserFacingLimitTo30FPS = kNotChosen;

    // Set when the server account is upgraded to one of the platform's games service.
    bool BlockUsernamePasswordAuth = false;
    std::string GPIDOnAccountUpgrade;

private:
    void VisitKeys(const auto& visit);
};
