#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/online/facade/BackEndFriend.h"
#include "game/shell/dialogs/UINotification.h"

// The toasts that tell of achievements, friends and the server, each with the record by which it is asked for.

class Achievement;
class Image;
class RawImage;
class Sprite;

class UIAchievementNotification final : public UINotification {
public:
    static void Describe(Fields<UIAchievementNotification>& f);
    void SetUp(Achievement& achievement);  // it is told when the toast has gone

private:
    void OnExpiry() override;

    Ref<TextLabel> m_achievementTitle, m_achievementDescription;

    Achievement* m_achievement = nullptr;  // achievements last the run
};

class UIAchievementNotificationData final : public ZRUINotificationData {
public:
    UIAchievementNotificationData(ZRUINotification* notification, Achievement& achievement)
        : ZRUINotificationData(notification), m_achievement(achievement) {}
    void SetUpNotification() override;

private:
    Achievement& m_achievement;
};

// Says that playing online needs a newer game. Its texts are the scene's.
class UIServerSettingsNotification final : public UINotification {
public:
    static void Describe(Fields<UIServerSettingsNotification>& f);
    void SetUp() {}
};

class UIServerSettingsNotificationData final : public ZRUINotificationData {
public:
    using ZRUINotificationData::ZRUINotificationData;
};

// Says whose score the player has beaten, and where. All names but the friend's are text ids.
class UIScoreBeatNotification final : public UINotification {
public:
    struct ChallengeIconMapper {
        static void Describe(Fields<ChallengeIconMapper>& f);

        std::string ChallengeId;
        std::shared_ptr<Sprite> Icon;
    };

    static void Describe(Fields<UIScoreBeatNotification>& f);

    void SetUp(std::string_view strLevelNameId, std::string_view strLevelChallengeId, const BackEndFriend& beaten);
    void SetUp(std::string_view strPeriodicChallengeLocID, const BackEndFriend& beaten);
    std::shared_ptr<Sprite> GetSpriteForChallenge(std::string_view strLevelChallengeId) const;  // by the id's last word

private:
    void Show(const BackEndFriend& beaten, std::string_view line, std::shared_ptr<Sprite> icon);

    std::vector<ChallengeIconMapper> m_ChallengeIcons;  // the first is the fallback
    Ref<TextLabel> m_YouBeatNameText, m_OnLevelText;
    Ref<SceneObject> m_FriendLevel;
    Ref<TextLabel> m_FriendLevelNumber;
    Ref<Image> m_ChallengeIcon;
    Ref<RawImage> m_FriendPic;
};

class UIScoreBeatNotificationData final : public ZRUINotificationData {
public:
    // An event has no level.
    UIScoreBeatNotificationData(ZRUINotification* notification, BackEndFriend beaten,
                                std::optional<std::string> levelNameId, std::string challengeId)
        : ZRUINotificationData(notification),
          m_friend(std::move(beaten)),
          m_strLevelYouBeatThemOn(std::move(levelNameId)),
          m_strLevelChallengeId(std::move(challengeId)) {}
    void SetUpNotification() override;

private:
    BackEndFriend m_friend;
    std::optional<std::string> m_strLevelYouBeatThemOn;
    std::string m_strLevelChallengeId;
};
