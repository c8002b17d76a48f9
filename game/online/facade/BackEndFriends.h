#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "game/foundation/data/DateTime.h"
#include "game/online/facade/BackEndFriend.h"

class NData;

// The player's friends of the social network who play, with the player's own entry first. The list is fetched after
// each login and then every few minutes; pictures come later, one by one.
class BackEndFriends {
public:
    void Reset() { *this = {}; }
    void RefreshFriendsList(bool bRefreshExternalFriends);
    void Update();  // while logged in
    void GetFriendsList();
    void OnFriendsReceived(const std::vector<NData>& friends);
    void RefreshOwnEntry();  // with what the player has become since the list came

    int GetNumFriends() const { return static_cast<int>(m_friends.size()); }  // with the player
    std::vector<BackEndFriend>& GetFriends() { return m_friends; }
    const std::vector<BackEndFriend>& GetFriends() const { return m_friends; }
    const BackEndFriend* GetFriendByUserID(std::string_view id) const;

    void SetScoreBeat(std::string_view friendId, std::string_view challengeId);  // a toast follows
    void GetAvatarPics(bool bOnlyCheckForRecieved);
    void DisplayScoreBeatenPopups();
    void Conditional_DebugLocalScoreBeatNotificationDisplay() {}

private:
    std::vector<BackEndFriend> m_friends;
    TimeSpan m_avatarRecieveInterval = TimeSpan::FromSeconds(2);
    // UTC by the device's clock.
    DateTime m_nextFriendsListRefresh = DateTime::UtcNow();
    DateTime m_nextAvatarCheck = DateTime::UtcNow();
    DateTime m_nextAvatarRecievedCheck = DateTime::UtcNow();
    bool m_isAwaitingAvatars = false;
    bool m_wasOnNetwork = false;  // the social network, whose pictures can be had from then on
    bool m_refreshExternalFriends = false;
    bool m_refreshRequested = false;
};
