#include "game/online/facade/BackEndFriends.h"

#include <algorithm>

#include "game/online/transport/NData.h"

void BackEndFriends::RefreshFriendsList(bool) {}
void BackEndFriends::Update() {}
void BackEndFriends::GetFriendsList() {}
void BackEndFriends::OnFriendsReceived(const std::vector<NData>&) {}

const BackEndFriend* BackEndFriends::GetFriendByUserID(std::string_view id) const {
    const auto found = std::ranges::find(m_friends, id, &BackEndFriend::strUID);
    return found == m_friends.end() ? nullptr : &*found;
}

void BackEndFriends::SetScoreBeat(std::string_view friendId, std::string_view challengeId) {
    for (BackEndFriend& entry : m_friends)
        if (entry.strUID == friendId) entry.strScoreBeatChallengeId = challengeId;
}

void BackEndFriends::GetAvatarPics(bool) {}
void BackEndFriends::DisplayScoreBeatenPopups() {}
