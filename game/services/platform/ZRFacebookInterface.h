/*
 * Declares what every way to the social network must offer, together with the state they share.
 * ZRFacebook calls it and fills the three public callbacks; a derived class does the network work
 * and keeps the protected fields up to date. As an ISaveGameHandler it also takes part in saving,
 * with the two private login flags. Derived classes change those flags through RecordLogin, which
 * requests a save too.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/services/platform/SocialNetwork.h"

// Declared only, which is enough for the shared pointers here; code that uses a picture includes
// Texture.h.
class Texture;

// What the game keeps about its player at the social network, whichever way that is reached.
class ZRFacebookInterface : public ISaveGameHandler {
public:
    using LoggedInDelegate = std::function<void(bool success, bool isFirstLogin)>;
    using LoggedOutDelegate = std::function<void(bool isLoggedIn)>;
    using FriendsInvitedDelegate = std::function<void(int number, const std::vector<int64_t>& friendIDs)>;
    using ShareDialogDelegate = std::function<void()>;
    using RequestAchievementsDelegate = std::function<void(bool success, const std::vector<JsonValue>& achievements)>;

    static ZRFacebookInterface& GetInstance();  // made at the first call

    // Gives "NotKnown", not an empty string, unless a derived class overrides it, so a test for
    // empty does not show that the ID is missing.
    virtual std::string UserID() const { return m_userId; }
    // Empty unless a derived class has a token to give.
    virtual std::string Token() const { return {}; }
    virtual void AssignAvatar(const std::string& friendID, std::shared_ptr<Texture> picture);
    virtual void Init() = 0;
    // ZRFacebook calls it once a frame, as long as IsAvailable says yes.
    virtual void Update() = 0;
    virtual void OnDestroy() = 0;
    virtual void Login() = 0;
    virtual void DoPostLogin() = 0;  // tells whether the player is logged in, and takes note of it
    virtual void CheckLoginStatusAndShare(ShareDialogDelegate share) = 0;  // after a login if need be
    virtual void Logout() = 0;
    // Tells of the login alone; ZRFacebook::IsLoggedIn adds the test for a network connection.
    virtual bool IsLoggedIn() const = 0;
    virtual void GetFriendAvatar(const std::string& friendID) = 0;
    virtual void InviteFriends(std::string_view title, std::string_view message) = 0;
    virtual void ShareOnFeed(std::string_view caption, std::string_view pictureAddress, std::string_view linkName,
                             std::string_view link) = 0;
    virtual void PublishActiveChallenge(int score) = 0;
    // ZRFacebook calls it when the game returns from the background with the player logged in and
    // a network at hand.
    virtual void ForceUpdatePermissions() = 0;
    virtual void PublishAchievement(std::string_view id) = 0;
    virtual void GetAchievements(RequestAchievementsDelegate callback) = 0;
    virtual void DeleteAchievement(std::string_view id) = 0;
    // While this is false, ZRFacebook neither starts nor updates the object.
    virtual bool IsAvailable() const = 0;

    const std::string& UserName() const { return m_userName; }  // empty until it has been fetched
    void SetUserName(std::string name) { m_userName = std::move(name); }
    static std::string AppID() { return {}; }
    bool LoggingInNow() const { return m_loggingInNow; }
    bool WasLoggedIn() const { return m_wasLoggedIn; }
    bool HasEverLoggedIn() const { return m_hasEverLoggedIn; }
    bool HasPermission(std::string_view name) const;
    void OnLoginAttempt() {}
    void OnLogout() {}
    void RecordLogin(bool loggedIn);
    std::shared_ptr<Texture> GetFriendAvatarTexture(std::string_view friendID) const;

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // ZRFacebook::Init fills each of these only while it is empty, so the first owner keeps its
    // place. Any of them may be empty, and calling an empty std::function throws, so test before
    // the call.
    LoggedInDelegate m_facebookLoginCallback;
    LoggedOutDelegate m_facebookLogoutCallback;
    FriendsInvitedDelegate m_friendsInvitedCallback;

protected:
    static inline const ZRModuleLog s_Log{"FacebookInterface"};

    ShareDialogDelegate m_shareDialogDelegate;                          // waits for a login
    // The std::less<> lets HasPermission search with a string_view without building a string.
    std::map<std::string, std::string, std::less<>> m_permissionsDict;  // "granted", "declined"
    // Must be cleared when a login ends, also when it fails: while it is true, ZRFacebook::Login
    // does nothing and each return to the game without a login calls Init again.
    bool m_loggingInNow = false;                                        // a login dialog is open
    // Holds for this run only, whereas the private flag m_wasLoggedIn is saved.
    bool m_isLoggedIn = false;

private:
    static std::unique_ptr<ZRFacebookInterface> CreateInstance();

    std::string m_userName;
    std::string m_userId = "NotKnown";
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> m_avatars;  // by friend
    // The result of the last RecordLogin, in this run or an earlier one.
    bool m_wasLoggedIn = false;
    bool m_hasEverLoggedIn = false;
};
