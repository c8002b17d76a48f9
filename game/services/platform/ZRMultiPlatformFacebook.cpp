/*
 * Ties the game to the social network's client library: start-up, login and logout, permission
 * checks, and requests for names, pictures, achievements, invitations and shares. A login runs
 * from Login through OnLoginDialogClosed and RequestLoginPermissions to CheckPermissions. The
 * start and login replies set m_needToDoPostLogin, and Update, which has to be called regularly,
 * then runs DoPostLogin, where the game's login callback is told. A share asked for while logged
 * out waits in m_shareDialogDelegate along that path. Replies capture this, so the object must
 * live as long as one may still arrive.
 */
#include "game/services/platform/ZRMultiPlatformFacebook.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/render/Texture.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/foundation/runtime/ZRInternet.h"

namespace multi_platform_facebook {

// Compared with the status texts in a reply, and also the value that required permissions start
// with, so one that the reply leaves out counts as declined.
constexpr std::string_view kDeclined = "declined";

// The library's own answer alone; the member IsLoggedIn also wants m_isLoggedIn to be set.
bool IsLibraryLoggedIn() { return SocialNetwork::Exists() && SocialNetwork::Instance().IsLoggedIn(); }

std::optional<SocialNetwork::AccessToken> Token() {
    return SocialNetwork::Exists() ? SocialNetwork::Instance().CurrentAccessToken() : std::nullopt;
}

// Without a network object the request is dropped and the reply never runs, so no caller may count
// on being answered.
void Send(
    SocialNetwork::Request request, SocialNetwork::Reply reply = [](const auto&) {}) {
    if (SocialNetwork::Exists()) SocialNetwork::Instance().Send(std::move(request), std::move(reply));
}

// The result refers into the reply and is valid only as long as that is. A missing entry, or one
// that is not a list, gives the shared empty list, which is static so that the reference stays
// good.
const JsonValue::List& ListIn(const JsonValue& reply, std::string_view key) {
    static const JsonValue::List kNone;
    const JsonValue* entry = reply.Find(key);
    const auto* list = entry ? entry->As<JsonValue::List>() : nullptr;
    return list ? *list : kNone;
}

// A list of texts, or one text with commas. What is no number is passed over.
std::vector<int64_t> InvitedFriends(const JsonValue& to) {
    std::vector<int64_t> ids;
    const auto add = [&ids](std::string_view text) {
        if (const std::optional<int64_t> id = Invariant::ParseLong(text)) ids.push_back(*id);
    };
    if (const auto* list = to.As<JsonValue::List>()) {
        for (const JsonValue& item : *list) add(item.ToText());
    } else {
        // Split hands out views into this text, so it needs a name that outlives the loop.
        // "12,x,7" gives 12 and 7.
        const std::string text = to.ToText();
        for (const std::string_view part : Strings::Split(text, ',')) add(part);
    }
    return ids;
}

}  // namespace multi_platform_facebook

std::string ZRMultiPlatformFacebook::UserID() const {
    const auto token = multi_platform_facebook::Token();
    return token ? token->userID : "";
}

std::string ZRMultiPlatformFacebook::Token() const {
    const auto token = multi_platform_facebook::Token();
    return token ? token->text : "";
}

void ZRMultiPlatformFacebook::Init() {
    m_hasCalledInit = true;
    // Leaving here keeps m_hasActuallyCalledFBInit false, which is what makes Update call again
    // once there is a connection.
    if (!ZRInternet::IsConnected() || !SocialNetwork::Exists()) return;  // Update tries again
    InitPermissions();
    SocialNetwork::Instance().Start([this] { OnInit(); });
    m_hasActuallyCalledFBInit = true;
}

// Has to run before a permission check, because CheckPermissions only overwrites what the reply
// mentions and would otherwise count statuses from an earlier login.
void ZRMultiPlatformFacebook::InitPermissions() {
    m_permissionsDict.clear();
    std::ranges::fill(m_requiredPermissionStatuses, multi_platform_facebook::kDeclined);
    for (const std::string& permission : m_requiredPermissions)
        m_permissionsDict[permission] = multi_platform_facebook::kDeclined;
    m_allRequiredPermissions = fmt::format("{}", fmt::join(m_requiredPermissions, ","));
}

void ZRMultiPlatformFacebook::Update() {
    if (m_hasCalledInit && !m_hasActuallyCalledFBInit && ZRInternet::IsConnected()) Init();
    // The flag is cleared before the call, so a login that finishes during DoPostLogin can set it
    // again for the next Update.
    if (std::exchange(m_needToDoPostLogin, false)) DoPostLogin();
}

// Runs after start-up as well as after a login, so the callback also hears when nobody is logged
// in; only the name request and the record need a login.
void ZRMultiPlatformFacebook::DoPostLogin() {
    const bool loggedIn = multi_platform_facebook::IsLibraryLoggedIn();
    // HasEverLoggedIn is asked before RecordLogin(true) below, so the second argument tells of the
    // time before this login. The callback is copied first, so it may replace the member while it
    // runs.
    if (const LoggedInDelegate tell = m_facebookLoginCallback) tell(loggedIn, !HasEverLoggedIn());
    if (!loggedIn) return;
    RequestUserName();
    RecordLogin(true);
}

bool ZRMultiPlatformFacebook::IsLoggedIn() const {
    return m_isLoggedIn && multi_platform_facebook::IsLibraryLoggedIn();
}

// Logging in and out

void ZRMultiPlatformFacebook::Login() {
    InitPermissions();
    // Someone already logged in needs no dialog, only a fresh look at the permissions.
    if (IsLoggedIn() || !SocialNetwork::Exists()) return RequestLoginPermissions();
    m_loggingInNow = true;
    SocialNetwork::Instance().LogIn(m_requiredPermissions, [this] { OnLoginDialogClosed(); });
}

// The dialog's closing does not tell how it ended, so the library is asked. Without a login the
// waiting share is dropped, or a later login would bring it up unexpectedly.
void ZRMultiPlatformFacebook::OnLoginDialogClosed() {
    m_loggingInNow = false;
    if (multi_platform_facebook::IsLibraryLoggedIn())
        RequestLoginPermissions();
    else
        m_shareDialogDelegate = {};
}

// Asks which permissions the player gave and completes the login from the reply. Both outcomes of
// the check set the flag for Update; an error ends in OnPermissionsFailed instead.
void ZRMultiPlatformFacebook::RequestLoginPermissions() {
    multi_platform_facebook::Send({.path = "me/permissions"}, [this](const SocialNetwork::Result& result) {
        // The login counts without the permission too: the player just sees no friends.
        const auto logIn = [this] {
            m_needToDoPostLogin = true;
            m_loggingInNow = false;
        };
        CheckPermissions(result, logIn, logIn, [this] { OnPermissionsFailed(); });
        // The member is emptied before the call, so the share runs once, and one that the share
        // itself puts there is kept.
        if (const ShareDialogDelegate share = std::exchange(m_shareDialogDelegate, {})) share();
    });
}

// Refreshes the statuses without touching the login when the reply is good; only an error can lead
// to a logout.
void ZRMultiPlatformFacebook::ForceUpdatePermissions() {
    InitPermissions();
    multi_platform_facebook::Send({.path = "me/permissions"}, [this](const SocialNetwork::Result& result) {
        CheckPermissions(
            result, [] {}, [] {}, [this] { OnPermissionsFailed(); });
    });
}

// Sorts the reply's entries into the dictionary and the required statuses, then calls exactly one
// of the three delegates. With "user_friends" required and a reply that lists only "email" as
// granted, the dictionary gains "email", the required status stays "declined", the count is 1 and
// declined() runs.
void ZRMultiPlatformFacebook::CheckPermissions(const SocialNetwork::Result& result,
                                               const DeclinedPermissionDelegate& declined,
                                               const GrantedPermissionDelegate& granted,
                                               const FailedPermissionDelegate& failed) {
    using namespace multi_platform_facebook;
    if (!result.error.empty()) return failed();
    for (const JsonValue& entry : ListIn(result.reply, "data")) {
        const std::string permission = ZRJSONUtil::GetString(entry, "permission"),
                          status = ZRJSONUtil::GetString(entry, "status");
        const auto required = std::ranges::find(m_requiredPermissions, permission);
        if (required == m_requiredPermissions.end()) {
            // A permission that is not required is just noted, and the first status given for it
            // stays.
            m_permissionsDict.try_emplace(permission, status);
            continue;
        }
        // The position in m_requiredPermissions is also the position of its status, so the two
        // lists must keep the same length and order.
        m_requiredPermissionStatuses[required - m_requiredPermissions.begin()] = m_permissionsDict[permission] = status;
    }
    std::ranges::count(m_requiredPermissionStatuses, kDeclined) > 0 ? declined() : granted();
}

// If the library has no login any more, there is nothing to end, and the logout callback is not
// told.
void ZRMultiPlatformFacebook::OnPermissionsFailed() {
    if (multi_platform_facebook::IsLibraryLoggedIn()) Logout();
}

void ZRMultiPlatformFacebook::Logout() {
    if (SocialNetwork::Exists()) SocialNetwork::Instance().LogOut();
    // Cleared before the callback, so that IsLoggedIn is already false when the callback asks.
    m_isLoggedIn = false;
    // The library is asked after LogOut, so the callback gets the state that the logout really
    // left.
    if (const LoggedOutDelegate tell = m_facebookLogoutCallback) tell(multi_platform_facebook::IsLibraryLoggedIn());
    RecordLogin(false);
}

// Offline, the share is dropped at once. Logged in, it runs before this returns. Otherwise it is
// parked first and then Login starts, so that the login's replies find it.
void ZRMultiPlatformFacebook::CheckLoginStatusAndShare(ShareDialogDelegate share) {
    if (!ZRInternet::IsConnected()) return;
    if (IsLoggedIn()) return share();
    m_shareDialogDelegate = std::move(share);
    Login();
}

// Requests

void ZRMultiPlatformFacebook::RequestUserName() {
    multi_platform_facebook::Send({.path = "me?fields=name"}, [this](const SocialNetwork::Result& result) {
        // An error or a reply without a name leaves the old name as it is.
        const JsonValue* name = result.error.empty() ? result.reply.Find("name") : nullptr;
        if (name) SetUserName(name->ToText());
    });
}

// The identifier is copied into the reply, because the caller's string may be gone when the
// picture comes.
void ZRMultiPlatformFacebook::GetFriendAvatar(const std::string& friendID) {
    multi_platform_facebook::Send({.path = friendID + "/picture?type=square&width=120&height=120"},
                                  [this, friendID](const SocialNetwork::Result& result) {
                                      if (result.error.empty()) AssignAvatar(friendID, result.picture);
                                  });
}

void ZRMultiPlatformFacebook::PublishActiveChallenge(int score) {
    multi_platform_facebook::Send(
        {.method = SocialNetwork::Method::Post, .path = "me/scores", .fields = {{"score", std::to_string(score)}}});
}

void ZRMultiPlatformFacebook::PublishAchievement(std::string_view id) {
    multi_platform_facebook::Send({.method = SocialNetwork::Method::Post,
                                   .path = "/me/achievements",
                                   .fields = {{"achievement", std::string(id)}}});
}

// Same path and field as in PublishAchievement; only the method tells the two apart.
void ZRMultiPlatformFacebook::DeleteAchievement(std::string_view id) {
    if (!IsLoggedIn()) return;
    multi_platform_facebook::Send({.method = SocialNetwork::Method::Delete,
                                   .path = "/me/achievements",
                                   .fields = {{"achievement", std::string(id)}}});
}

// The callback gets false and an empty list on an error. Otherwise it gets true, with a list that
// may be empty.
void ZRMultiPlatformFacebook::GetAchievements(RequestAchievementsDelegate callback) {
    using namespace multi_platform_facebook;
    Send({.path = "/me/achievements"}, [callback = std::move(callback)](const SocialNetwork::Result& result) {
        std::vector<JsonValue> achievements;
        if (!result.error.empty()) return callback(false, achievements);
        // The wanted object lies two levels down, as in {"data": [{"data": {"achievement":
        // ...}}]}. Entries without it are skipped, so the result can be shorter than the reply's
        // list.
        for (const JsonValue& entry : ListIn(result.reply, "data")) {
            const JsonValue* data = entry.Find("data");
            if (const JsonValue* achievement = data ? data->Find("achievement") : nullptr)
                achievements.push_back(*achievement);
        }
        callback(true, achievements);
    });
}

// Dialogs

void ZRMultiPlatformFacebook::InviteFriends(std::string_view, std::string_view) {
    if (SocialNetwork::Exists())
        SocialNetwork::Instance().OpenFriendFinder(
            [this](const SocialNetwork::Result& result) { OnInviteFriendsCallback(result); });
}

// Tells the game how many friends were invited, and which. An error, a cancelled dialog and a
// reply without "to" all report 0 and an empty list.
void ZRMultiPlatformFacebook::OnInviteFriendsCallback(const SocialNetwork::Result& result) {
    std::vector<int64_t> ids;
    const JsonValue* to = result.reply.Find("to");
    if (result.error.empty() && !result.reply.Find("error")) {
        // Looked at before "to", so a cancelled invitation counts no friends. It still records the
        // login, as the successful one does.
        if (result.reply.Find("cancelled")) {
            RecordLogin(true);
        } else if (to) {
            ids = multi_platform_facebook::InvitedFriends(*to);
            RecordLogin(true);
        }
    }
    if (const FriendsInvitedDelegate tell = m_friendsInvitedCallback) tell(static_cast<int>(ids.size()), ids);
}

void ZRMultiPlatformFacebook::ShareOnFeed(std::string_view caption, std::string_view pictureAddress,
                                          std::string_view linkName, std::string_view link) {
    if (!SocialNetwork::Exists()) return;
    SocialNetwork::Instance().OpenShareDialog(caption, pictureAddress, linkName, link,
                                              [this](const SocialNetwork::Result& result) {
                                                  // Either entry means that the dialog was really
                                                  // answered, cancelled or posted, and both record the
                                                  // login. Other replies change nothing.
                                                  if (result.reply.Find("cancelled") || result.reply.Find("id"))
                                                      RecordLogin(true);
                                              });
}
