#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/services/platform/ZRFacebookInterface.h"

struct WebResponse;

// The game's one way to the social network: who is logged in, friends and their pictures, invitations.
class ZRFacebook final : public Component {
public:
    static constexpr float FORCE_UPDATE_TIME = 30;  // seconds

    static void Describe(Fields<ZRFacebook>& f);
    // Each callback takes a place only while that is free. The first hears once after the start whether anyone is
    // logged in.
    static void Init(ZRFacebookInterface::LoggedInDelegate onLogin, ZRFacebookInterface::LoggedOutDelegate onLogout,
                     ZRFacebookInterface::FriendsInvitedDelegate onFriendsInvited);

    static bool IsLoggedIn();  // and the device has a network
    static void Login();
    static void Logout();
    static void DoPostLogin();
    static void InviteFriends();
    static bool HasPermission(std::string_view name);
    static std::string AccessToken();
    static std::string UserID();
    static std::string UserName();
    static bool WasLoggedIn();
    static bool HasEverLoggedIn();
    static void PublishActiveChallenge(int score);
    static void ShareOnFeed() {}
    static void DoPostInviteFriends() {}

    static void RequestFriendAvatar(const std::string& friendID);
    static std::shared_ptr<Texture> GetFriendAvatarTexture(std::string_view friendID);  // none until it has come
    static void DownloadFriendAvatar(std::string friendID, std::string avatarUrl);      // one after the other

    static void OnFriendsInvitedCallback(int number, const std::vector<int64_t>& friendIDs);
    static int GetNumFriendsInvited();

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;
    void OnApplicationResumed() override;

private:
    struct AvatarToDownload {
        std::string friendId;
        std::string avatarUrl;
    };
    struct Invitations {
        int s_numFriendsInvited = 0;
        float m_friendsInviteExitedTime = 0;  // seconds
    };
    static constexpr float m_initialFriendsInviteExitedTime = 0.4f;

    void DownloadNextAvatar();
    void OnAvatarDownloaded(const std::string& friendID, const WebResponse& response);

    static inline Ref<ZRFacebook> s_instance;
    static inline const ZRModuleLog s_Log{"Facebook"};

    std::deque<AvatarToDownload> m_avatarsToDownload;
    bool m_downloadingAnAvatar = false;
};
