#include "game/online/facade/BackEndFriends.h"

#include <algorithm>
#include <utility>

#include "engine/render/Texture.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/DeviceWait.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/shell/dialogs/UIToasts.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace back_end_friends {

TimeSpan Interval(RefreshInterval interval) {
    BackEnd* backEnd = BackEnd::GetInstance();
    return backEnd ? backEnd->GetRefreshInterval(interval) : TimeSpan::Zero();
}

BackEndFriend PlayersOwnEntry() {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    BackEndFriend entry{.bIsLocalPlayer = true,
                        .strFacebookID = ZRFacebook::UserID(),
                        .iLevel = player.GetCurrentLevel(),
                        .iGearRating = player.GetPlayerKnightGearScore()};
    if (const BackEnd* backEnd = BackEnd::GetInstance()) {
        entry.strUID = backEnd->NakamaUserID();
        entry.strDisplayName = backEnd->NakamaDisplayName();
    }
    return entry;
}

BackEndFriend ReadFriend(const NData& data) {
    const auto text = [&](std::string_view key) { return data.GetString(key).value_or(""); };
    return {.strUID = text("userId"),
            .strDisplayName = text("userName"),
            .strFacebookID = text("facebookId"),
            .strGameCenterID = text("gameCenterId"),
            .strFacebookName = text("facebookName"),
            .strGameCenterName = text("gameCenterName"),
            .iLevel = data.GetInt("level").value_or(1),
            .iGearRating = data.GetInt("gearRating").value_or(1),
            .iDefaultAvatar = data.GetInt("avatar").value_or(1)};
}

// The picture, once it has come. One of the social network is asked for when `request` says so.
std::shared_ptr<Texture> FindPicture(const BackEndFriend& entry, bool request) {
    if (!entry.strFacebookID.empty() && ZRFacebook::IsLoggedIn()) {
        std::shared_ptr<Texture> picture = ZRFacebook::GetFriendAvatarTexture(entry.strFacebookID);
        if (!picture && request) ZRFacebook::RequestFriendAvatar(entry.strFacebookID);
        return picture;
    }
    const ZRGPGServicesManager& games = ZRGPGServicesManager::GetInstance();
    const bool isOfGames = entry.bIsLocalPlayer && entry.strGameCenterID.empty() && entry.strFacebookID.empty();
    return isOfGames && games.IsAuthenticated() ? games.GetLocalPlayerImage() : nullptr;
}

void AnnounceBeaten(const BackEndFriend& beaten) {
    ZRUINotification* toast = ZRUINotificationManager::GetListedNotification("UIScoreBeatNotification");
    if (!toast) return;
    const auto [levelID, challengeID] =
        NManager::ParseLevelAndChallengeStringIDFromFriendBeaten(beaten.strScoreBeatChallengeId);
    const GameDataLevel* level = levelID ? GameData::GetInstance().GetLevelByID(*levelID) : nullptr;
    if (!level)
        return ZRUINotificationManager::QueueEntry(
            std::make_unique<UIScoreBeatNotificationData>(toast, beaten, std::nullopt, challengeID));
    const GameDataChallenge* challenge = level->GetChallenge(challengeID);
    if (!challenge) return;
    ZRUINotificationManager::QueueEntry(std::make_unique<UIScoreBeatNotificationData>(
        toast, beaten, level->GetName(), challenge->GetChallengeIdStringLocalisationId()));
}

}  // namespace back_end_friends

void BackEndFriends::RefreshFriendsList(bool bRefreshExternalFriends) {
    m_refreshRequested = true;
    m_refreshExternalFriends = bRefreshExternalFriends;
    m_nextFriendsListRefresh = DateTime::UtcNow() + back_end_friends::Interval(RefreshInterval::FriendsList);
}

void BackEndFriends::Update() {
    using back_end_friends::Interval;
    if (IsDeviceWaitOver(m_nextFriendsListRefresh, Interval(RefreshInterval::FriendsList))) RefreshFriendsList(true);
    m_refreshExternalFriends = false;
    if (m_refreshRequested && (!ZRFacebook::IsLoggedIn() || !ZRFacebook::UserName().empty())) {
        m_refreshRequested = false;
        GetFriendsList();
    }
    const bool isOnNetwork = ZRFacebook::IsLoggedIn();
    if (!std::exchange(m_wasOnNetwork, isOnNetwork) && isOnNetwork)
        m_nextAvatarCheck = {};  // who was nobody has a face
    const TimeSpan avatarInterval = Interval(RefreshInterval::AvatarRequest);
    if (m_isAwaitingAvatars && IsDeviceWaitOver(m_nextAvatarCheck, avatarInterval)) {
        m_nextAvatarCheck = DateTime::UtcNow() + avatarInterval;
        GetAvatarPics(false);
    }
    if (m_isAwaitingAvatars && IsDeviceWaitOver(m_nextAvatarRecievedCheck, m_avatarRecieveInterval)) {
        m_nextAvatarRecievedCheck = DateTime::UtcNow() + m_avatarRecieveInterval;
        GetAvatarPics(true);
    }
    DisplayScoreBeatenPopups();
}

void BackEndFriends::GetFriendsList() {
    BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd) return;
    backEnd->RequestCombinedFriends([](const std::vector<NData>& friends) {
        if (BackEnd* current = BackEnd::IfLoggedIn()) current->GetFriends().OnFriendsReceived(friends);
    });
}

void BackEndFriends::OnFriendsReceived(const std::vector<NData>& friends) {
    m_friends = {back_end_friends::PlayersOwnEntry()};
    for (const NData& data : friends) m_friends.push_back(back_end_friends::ReadFriend(data));
    GetAvatarPics(false);
}

void BackEndFriends::RefreshOwnEntry() {
    const auto own = std::ranges::find(m_friends, true, &BackEndFriend::bIsLocalPlayer);
    if (own == m_friends.end()) return;
    const BackEndFriend now = back_end_friends::PlayersOwnEntry();
    own->strDisplayName = now.strDisplayName;
    own->iLevel = now.iLevel;
    own->iGearRating = now.iGearRating;
}

const BackEndFriend* BackEndFriends::GetFriendByUserID(std::string_view id) const {
    const auto found = std::ranges::find(m_friends, id, &BackEndFriend::strUID);
    return found == m_friends.end() ? nullptr : &*found;
}

void BackEndFriends::SetScoreBeat(std::string_view friendId, std::string_view challengeId) {
    for (BackEndFriend& entry : m_friends)
        if (entry.strUID == friendId) entry.strScoreBeatChallengeId = challengeId;
}

void BackEndFriends::GetAvatarPics(bool bOnlyCheckForRecieved) {
    m_isAwaitingAvatars = false;
    for (BackEndFriend& entry : m_friends) {
        if (entry.texAvatar && !entry.bHasDefaultAvatar) continue;
        if (std::shared_ptr<Texture> picture = back_end_friends::FindPicture(entry, !bOnlyCheckForRecieved)) {
            picture->sampling.wrap = TextureWrap::Clamp;  // a file's repeats, and bleeds over its opposite edge
            entry.texAvatar = std::move(picture);
            entry.bHasDefaultAvatar = false;
        } else {
            m_isAwaitingAvatars = true;
        }
    }
}

void BackEndFriends::DisplayScoreBeatenPopups() {
    for (BackEndFriend& entry : m_friends) {
        if (entry.strScoreBeatChallengeId.empty()) continue;
        back_end_friends::AnnounceBeaten(entry);
        entry.strScoreBeatChallengeId.clear();
    }
}

// The reward for invitations. Each friend counts once in a saved game, and only so many.
void BackEnd::OnFriendsInvited(int count, const std::vector<int64_t>& friendIds) {
    ZRFacebook::OnFriendsInvitedCallback(count, friendIds);
    GameData& data = GameData::GetInstance();
    std::vector<std::string>& rewarded = data.GetSettings().RewardedInvitedFBFriendID;
    std::vector<std::string> added;
    for (const int64_t id : friendIds) {
        if (std::ranges::find(rewarded, std::to_string(id)) != rewarded.end()) continue;
        added.push_back(std::to_string(id));
        data.GetQuestSystem().HandleQuestEvent(EQuestEvent::FacebookInvite);
    }
    const int newCount = static_cast<int>(added.size()), oldCount = static_cast<int>(rewarded.size());
    Analytics& analytics = Analytics::GetCastedInstance();
    if (newCount > 0) analytics.RecordEvent_FacebookInviteFriends("New", newCount);
    if (oldCount > 0) analytics.RecordEvent_FacebookInviteFriends("Existing", oldCount);

    const auto& values = CoreValues::Get().SocialValues;
    const int paid = std::min(values.MaxRewardedFBInvite - oldCount, newCount);
    rewarded.insert(rewarded.end(), added.begin(), added.end());
    if (paid > 0) {
        const int gold = values.HardCurrencyPerRewardedFBInvite * paid;
        const std::string amount = GameText::GetCurrencyString(ECurrencyType::Hard, gold);
        data.GetPlayerData().AddCurrency(gold, ECurrencyType::Hard);
        UISimpleNotificationData::Queue(
            GameText::Get("STRDLG_FACEBOOK_REWARD_TITLE"),
            paid == 1 ? GameText::Format("STRDLG_FACEBOOK_FRIEND_INVITE_MSG_REWARD_SINGULAR", amount)
                      : GameText::Format("STRDLG_FACEBOOK_FRIEND_INVITE_MSG_REWARD_PLURAL", paid, amount));
        analytics.RecordEvent_SocialReward(Analytics::ESocialPlatform::FACEBOOK,
                                           AnalyticsHelper::CreateReward("Invite", ECurrencyType::Hard, gold));
    } else if (count > 0) {
        UISimpleNotificationData::Queue(GameText::Get("STR_FACEBOOK"),
                                        GameText::Get("STRDLG_FACEBOOK_FRIEND_INVITE_MSG_NONUNIQUE"));
    }
    data.RequestSaveGame();
}
