/*
 * Declares the variant of the game's social interface that works through SocialNetwork. Calls
 * start requests and return, while results come back through private callbacks or delegates. Init
 * and Update work together through the three flags at the end: the first two let a start that
 * failed for lack of a connection be repeated, the third carries a finished start or login over to
 * the next Update.
 */
#pragma once

#include "game/services/platform/ZRFacebookInterface.h"

// The social network through its client library.
class ZRMultiPlatformFacebook final : public ZRFacebookInterface {
public:
    std::string UserID() const override;
    std::string Token() const override;
    void Init() override;
    void Update() override;
    void OnDestroy() override {}
    void Login() override;
    void DoPostLogin() override;
    void CheckLoginStatusAndShare(ShareDialogDelegate share) override;
    void Logout() override;
    bool IsLoggedIn() const override;
    void GetFriendAvatar(const std::string& friendID) override;
    void InviteFriends(std::string_view title, std::string_view message) override;
    void ShareOnFeed(std::string_view caption, std::string_view pictureAddress, std::string_view linkName,
                     std::string_view link) override;
    void PublishActiveChallenge(int score) override;
    void ForceUpdatePermissions() override;
    void PublishAchievement(std::string_view id) override;
    void GetAchievements(RequestAchievementsDelegate callback) override;
    void DeleteAchievement(std::string_view id) override;
    bool IsAvailable() const override { return true; }

private:
    using DeclinedPermissionDelegate = std::function<void()>;
    using GrantedPermissionDelegate = std::function<void()>;
    using FailedPermissionDelegate = std::function<void()>;

    void InitPermissions();
    // Only sets the flag, so the game's login callback runs from Update and not from inside the
    // library's start-up.
    void OnInit() { m_needToDoPostLogin = true; }
    void OnLoginDialogClosed();
    void RequestLoginPermissions();
    void CheckPermissions(const SocialNetwork::Result& result, const DeclinedPermissionDelegate& declined,
                          const GrantedPermissionDelegate& granted, const FailedPermissionDelegate& failed);
    void OnPermissionsFailed();
    void RequestUserName();
    void OnInviteFriendsCallback(const SocialNetwork::Result& result);

    std::vector<std::string> m_requiredPermissions = {"user_friends"};
    // Runs parallel to m_requiredPermissions: a permission added there needs an entry here too, as
    // CheckPermissions writes by position.
    std::vector<std::string> m_requiredPermissionStatuses = {"declined"};
    std::string m_allRequiredPermissions;
    bool m_hasCalledInit = false;
    // True once the library's Start has been called, which may be long after m_hasCalledInit.
    bool m_hasActuallyCalledFBInit = false;
    bool m_needToDoPostLogin = false;
};
