#include "game/shell/dialogs/UIToasts.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/services/platform/AchievementManager.h"

void UIAchievementNotification::Describe(Fields<UIAchievementNotification>& f) {
    f.Base<UINotification>();
    FIELD(m_achievementTitle);
    FIELD(m_achievementDescription);
}

void UIAchievementNotification::SetUp(Achievement& achievement) {
    m_achievement = &achievement;
    if (m_achievementTitle) m_achievementTitle->SetText(GameText::Get(achievement.Name()));
    if (m_achievementDescription) m_achievementDescription->SetText(GameText::Get(achievement.Description()));
}

void UIAchievementNotification::OnExpiry() {
    if (Achievement* shown = std::exchange(m_achievement, nullptr)) shown->DisplayFinishedCallback();
}

void UIAchievementNotificationData::SetUpNotification() {
    if (auto* toast = m_notification->As<UIAchievementNotification>()) toast->SetUp(m_achievement);
}

void UIServerSettingsNotification::Describe(Fields<UIServerSettingsNotification>& f) { f.Base<UINotification>(); }

void UIScoreBeatNotification::ChallengeIconMapper::Describe(Fields<ChallengeIconMapper>& f) {
    FIELD(ChallengeId);
    FIELD(Icon);
}

void UIScoreBeatNotification::Describe(Fields<UIScoreBeatNotification>& f) {
    f.Base<UINotification>();
    FIELD(m_ChallengeIcons);
    FIELD(m_YouBeatNameText);
    FIELD(m_OnLevelText);
    FIELD(m_FriendLevel);
    FIELD(m_FriendLevelNumber);
    FIELD(m_ChallengeIcon);
    FIELD(m_FriendPic);
}

void UIScoreBeatNotification::SetUp(std::string_view strLevelNameId, std::string_view strLevelChallengeId,
                                    const BackEndFriend& beaten) {
    Show(beaten,
         GameText::Format("STR_SCOREBEAT_ONLEVEL0_CHALLENGEID1", GameText::Get(strLevelNameId),
                          GameText::Get(strLevelChallengeId)),
         GetSpriteForChallenge(strLevelChallengeId));
}

void UIScoreBeatNotification::SetUp(std::string_view strPeriodicChallengeLocID, const BackEndFriend& beaten) {
    Show(beaten, GameText::Format("STR_SCOREBEAT_ONPERIODIC_CHALLENGEID0", GameText::Get(strPeriodicChallengeLocID)),
         nullptr);
}

void UIScoreBeatNotification::Show(const BackEndFriend& beaten, std::string_view line, std::shared_ptr<Sprite> icon) {
    if (m_YouBeatNameText) m_YouBeatNameText->SetPlainText(beaten.GetSocialName());
    if (m_OnLevelText) m_OnLevelText->SetText(line);
    if (m_ChallengeIcon) {
        m_ChallengeIcon->Object().SetActive(icon != nullptr);
        m_ChallengeIcon->SetSprite(std::move(icon));
    }
    if (m_FriendPic) {
        m_FriendPic->Object().SetActive(beaten.texAvatar != nullptr);
        m_FriendPic->SetTexture(beaten.texAvatar);
    }
    SceneUtil::SetActive(m_FriendLevel, !beaten.texAvatar);
    const int level = std::clamp(beaten.iLevel, 1, GameDataLevelling::GetPlayerLevelCap());
    if (m_FriendLevelNumber) m_FriendLevelNumber->SetText(GameText::Format("STR_FORMAT_INT", level));
}

std::shared_ptr<Sprite> UIScoreBeatNotification::GetSpriteForChallenge(std::string_view strLevelChallengeId) const {
    const size_t gap = strLevelChallengeId.rfind('_');
    const std::string_view tail = gap == std::string_view::npos ? "" : strLevelChallengeId.substr(gap + 1);
    for (const ChallengeIconMapper& mapper : m_ChallengeIcons)
        if (!tail.empty() && UpperCase(mapper.ChallengeId) == tail) return mapper.Icon;
    return m_ChallengeIcons.empty() ? nullptr : m_ChallengeIcons.front().Icon;
}

void UIScoreBeatNotificationData::SetUpNotification() {
    auto* toast = m_notification->As<UIScoreBeatNotification>();
    if (!toast) return;
    if (m_strLevelYouBeatThemOn)
        toast->SetUp(*m_strLevelYouBeatThemOn, m_strLevelChallengeId, m_friend);
    else
        toast->SetUp(m_strLevelChallengeId, m_friend);
}
