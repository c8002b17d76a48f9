/*
 * Puts a static front before ZRFacebookInterface and drives it from a component that outlives
 * scene changes. Init makes that component and files the callbacks; from then on its frames count
 * down the invitation timer, fetch friends' pictures and update the network object. Most of the
 * state lives in the network object, and the component itself holds just the queue of pictures.
 * Calls that need a login check IsLoggedIn first and otherwise do nothing.
 */
#include "game/services/platform/ZRFacebook.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/platform/Web.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/services/analytics/Analytics.h"

namespace {

ZRFacebookInterface& Network() { return ZRFacebookInterface::GetInstance(); }

}  // namespace

void ZRFacebook::Describe(Fields<ZRFacebook>& f) { f.Base<Component>(); }

void ZRFacebook::Init(ZRFacebookInterface::LoggedInDelegate onLogin, ZRFacebookInterface::LoggedOutDelegate onLogout,
                      ZRFacebookInterface::FriendsInvitedDelegate onFriendsInvited) {
    // A second Init makes no second component, but it can still fill callback places that are
    // empty.
    if (!s_instance) {
        s_Log.Write("Init");
        s_instance = &SceneObject::Create("[ZRFacebook]").Add<ZRFacebook>();
    }
    if (!Network().m_facebookLoginCallback) Network().m_facebookLoginCallback = std::move(onLogin);
    if (!Network().m_facebookLogoutCallback) Network().m_facebookLogoutCallback = std::move(onLogout);
    if (!Network().m_friendsInvitedCallback) Network().m_friendsInvitedCallback = std::move(onFriendsInvited);
}

void ZRFacebook::OnFirstFrame() {
    Object().KeepAcrossScenes();
    // The network object starts here and not in Init, so the callbacks given to Init are in place
    // by then.
    if (Network().IsAvailable()) Network().Init();
}

void ZRFacebook::OnFrame(float dt) {
    if (!Network().IsAvailable()) return;
    float& sinceInvitation = PerRun<Invitations>().m_friendsInviteExitedTime;
    // Counts down and stops at zero: 0.4 with a frame of 0.1 seconds leaves 0.3, and 0.05 with the
    // same frame leaves 0, not a negative time.
    sinceInvitation = std::max(0.f, sinceInvitation - dt);
    DownloadNextAvatar();
    Network().Update();
}

void ZRFacebook::OnDestroyed() { Network().OnDestroy(); }

void ZRFacebook::OnApplicationResumed() {
    if (!IsLoggedIn()) {
        // Back from the background with a login still marked as open, the network object is
        // started anew. IsLoggedIn is also false without a network, so this branch covers that
        // case too.
        if (Network().LoggingInNow()) Network().Init();
    } else if (ZRInternet::IsConnected_()) {
        Network().ForceUpdatePermissions();
    }
}

// Without a network this is false even if the network object still holds a login.
bool ZRFacebook::IsLoggedIn() { return ZRInternet::IsConnected() && Network().IsLoggedIn(); }

void ZRFacebook::Login() {
    // A login under way blocks another, so pressing twice opens no second one.
    if (ZRInternet::IsConnected() && !Network().LoggingInNow()) Network().Login();
}

void ZRFacebook::Logout() { Network().Logout(); }

void ZRFacebook::DoPostLogin() {
    if (IsLoggedIn()) Network().DoPostLogin();
}

void ZRFacebook::InviteFriends() {
    if (IsLoggedIn())
        Network().InviteFriends(GameText::Get("STR_FBINVITATION_TITLE"), GameText::Get("STR_FBINVITATION_MESSAGE"));
}

bool ZRFacebook::HasPermission(std::string_view name) { return Network().HasPermission(name); }
std::string ZRFacebook::AccessToken() { return Network().Token(); }
std::string ZRFacebook::UserID() { return Network().UserID(); }
std::string ZRFacebook::UserName() { return Network().UserName(); }
bool ZRFacebook::WasLoggedIn() { return Network().WasLoggedIn(); }
bool ZRFacebook::HasEverLoggedIn() { return Network().HasEverLoggedIn(); }

void ZRFacebook::PublishActiveChallenge(int score) {
    if (IsLoggedIn()) Network().PublishActiveChallenge(score);
}

// Friends

void ZRFacebook::RequestFriendAvatar(const std::string& friendID) { Network().GetFriendAvatar(friendID); }

std::shared_ptr<Texture> ZRFacebook::GetFriendAvatarTexture(std::string_view friendID) {
    return Network().GetFriendAvatarTexture(friendID);
}

void ZRFacebook::DownloadFriendAvatar(std::string friendID, std::string avatarUrl) {
    // Without the component or a login the request is dropped, not kept for later.
    if (s_instance && IsLoggedIn())
        s_instance->m_avatarsToDownload.push_back({std::move(friendID), std::move(avatarUrl)});
}

void ZRFacebook::DownloadNextAvatar() {
    // One download runs at a time; the others wait in the order in which they were asked for.
    if (m_downloadingAnAvatar || m_avatarsToDownload.empty()) return;
    const AvatarToDownload next = std::move(m_avatarsToDownload.front());
    m_avatarsToDownload.pop_front();
    m_downloadingAnAvatar = true;
    // The answer may come after the component is gone, so the callback holds a Ref and tests it
    // before use.
    Web::Send({.url = next.avatarUrl}, [self = Ref(this), id = next.friendId](const WebResponse& response) {
        if (self) self->OnAvatarDownloaded(id, response);
    });
}

void ZRFacebook::OnAvatarDownloaded(const std::string& friendID, const WebResponse& response) {
    // Cleared before the answer is looked at, so that a failed download does not hold up the rest
    // of the queue.
    m_downloadingAnAvatar = false;
    std::shared_ptr<Texture> picture = response.Succeeded() ? Texture::Decode(response.body) : nullptr;
    // A failed or unreadable picture leaves the friend's earlier one in place and is not asked for
    // again here.
    if (picture) Network().AssignAvatar(friendID, std::move(picture));
}

void ZRFacebook::OnFriendsInvitedCallback(int number, const std::vector<int64_t>& friendIDs) {
    // Replaces the whole record, so the number is that of the latest invitation and no sum: 3
    // friends and then 2 leave 2. The timer starts again at 0.4 seconds.
    PerRun<Invitations>() = {.s_numFriendsInvited = number,
                             .m_friendsInviteExitedTime = m_initialFriendsInviteExitedTime};
    Analytics::GetCastedInstance().RecordEvent_InviteSent("", ZRAnalytics::EInviteType::Facebook, friendIDs);
}

int ZRFacebook::GetNumFriendsInvited() { return PerRun<Invitations>().s_numFriendsInvited; }
