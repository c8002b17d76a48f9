/*
 * Keeps a text report on the state of the server connection on a label while ShowBackEndDebug() is
 * true. Each frame the report is built anew as one string: Describe() gathers the activation
 * status, versions, settings, notifications and patrol, and hands the login and the friends to two
 * helpers that append to the same string. No part of an earlier report is reused, so a change
 * shows on the next frame.
 */
#include "game/online/facade/BackEndDebug.h"

#include <fmt/format.h>

#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Markup.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/Invariant.h"
#include "game/liveops/serversettings/ZRServerSettings.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSettings.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotifications.h"

namespace back_end_debug {

// None of these colour tags is closed in the text below, so a colour runs on until the next tag.
// Each new piece of text therefore has to set its own.
constexpr const char* white = "<#ffffff>";
constexpr const char* yellow = "<#ffff00>";
constexpr const char* green = "<#40ff40>";
constexpr const char* red = "<#ff4040>";
constexpr const char* blue = "<#40ccff>";

// Describe() calls this only when the activation status is Active and a BackEnd exists. The same
// loginInfo is labelled as the current login or as the previous one, depending on whether there is
// a login now.
void AppendLogin(std::string& text, const BackEnd& backEnd) {
    const BackEnd::Details details = backEnd.TestGetGSDetails();
    text += fmt::format("{}GS UserID: {}{}\n", white, yellow, details.userId);
    // The name is free text, so it is escaped to keep it from being read as markup.
    text += fmt::format("{}GS Display Name: {}{}\n", white, yellow, Markup::Escape(details.displayName));
    text +=
        fmt::format("{}ZRFacebook.IsLoggedIn: {}{}\n", white, yellow, Invariant::FormatBool(ZRFacebook::IsLoggedIn()));
    text += fmt::format("{}GPGS.IsAuthenticated: {}{}\n", white, yellow,
                        Invariant::FormatBool(ZRGPGServicesManager::GetInstance().IsAuthenticated()));
    if (backEnd.IsNakamaLoggedIn()) {
        text +=
            fmt::format("{}GS Logged In: {}{}{}, GS Env. = {}{}\n", white, green, details.isLoggedIn, white,
                        NakamaSettings::PreviewBuild() ? blue : red, EnumName(ZRServerSettings::MasterUsePreview()));
        text += fmt::format("{}GS Login Type: {}{}\n", white, yellow, details.loginInfo);
    } else {
        // isAvailable is text, not a bool. Lowering its case makes "True" and "true" both green,
        // while anything else, even an empty string, is red.
        text += fmt::format("{}GS Logged In: {}{}, {}GS Available? :{}{}\n", white, red, details.isLoggedIn, white,
                            LowerCase(details.isAvailable) == "true" ? green : red, details.isAvailable);
        text += fmt::format("{}GS Prev Login: {}{}\n", white, yellow, details.loginInfo);
    }
}

void AppendFriends(std::string& text, const BackEndFriends& friends) {
    text += fmt::format("\n{}Friends List\n", white);
    for (const BackEndFriend& entry : friends.GetFriends()) {
        // For a friend with a Facebook ID and a picture this grows to " FB pic "; for the player
        // with a picture it is "ME! pic ", as the player's own IDs are not tagged.
        std::string tags = entry.bIsLocalPlayer ? "ME! " : " ";
        if (!entry.bIsLocalPlayer && !entry.strGameCenterID.empty()) tags += "GC ";
        if (!entry.bIsLocalPlayer && !entry.strFacebookID.empty()) tags += "FB ";
        if (entry.texAvatar) tags += "pic ";
        const std::string line = fmt::format("[{}] - <lv{}> GS:{}  {}  ID: {}", tags, entry.iLevel, entry.iGearRating,
                                             entry.strDisplayName, entry.strUID);
        // The whole line is escaped, not just the name, because "<lv12>" has the look of a tag
        // too. The colour is added outside, so that it still works as one.
        text += fmt::format("{}{}\n", yellow, Markup::Escape(line));
    }
    // The player's own entry can be in the list, so a count of 1 still means no friends.
    if (friends.GetNumFriends() <= 1) text += fmt::format("{}You have no friends :(\n", red);
}

std::string Describe() {
    using Server = ServerSettingsInterface;
    const NakamaActivationStatus status = NManager::GetActivationStatus();
    const BackEnd* backEnd = BackEnd::GetInstance();
    std::string text = fmt::format("{}GS Activation Status: {}{}\n", white, yellow, EnumName(status));
    // Without an active client or a BackEnd the login part gives way to a warning, but the rest of
    // the report is still written.
    if (status == NakamaActivationStatus::Active && backEnd)
        AppendLogin(text, *backEnd);
    else
        text += fmt::format("{}!!! Nakama Not Active !!!\n", red);

    const std::string running = ZRVersionNumber::GetCurrentVersionNumberStr();
    text += fmt::format("\n{}Versions:{} Client: {}, RequiredClient: {}, Server: {}, LatestClient: {}\n", white, yellow,
                        ZRVersionNumber::GetCurrentVersionNumber().ToString(),
                        Server::GetRequiredClientVersion().ToString(), Server::GetServerVersion().ToString(),
                        Server::GetVersionNumber("LatestVersion").ToString());
    text += fmt::format("{}ServerSettings: {}Cached: {}, Server: {}, {}{}\n", white, yellow,
                        Server::GetServerSettingsVersionLocal().ToString(),
                        Server::GetServerSettingsVersionServer().ToString(), white, Server::GetCheckStatus());

    const ZRNotifications& notifications = ZRNotifications::GetInstance();
    const auto registered = [](bool is) { return fmt::format("{}{}", is ? green : red, is ? "Yay!" : "Nope!"); };
    // Has no line break, because the local half below finishes the same line.
    text += fmt::format("{}Notifs Enabled, Remote: {}", white,
                        registered(notifications.IsRegisteredForRemoteNotifications()));
    text += fmt::format("{}, Local : {}\n", white, registered(notifications.IsRegisteredForLocalNotifications()));
    text += fmt::format("{}Push Token: {}{}\n", white, yellow, notifications.GetDeviceTokenInfo());

    if (const PatrolManager* patrol = PatrolManager::GetInstance())
        text += fmt::format("\n{}Patrol Seed: {}{}\n", white, yellow, patrol->Seed());
    // Ends without a line break; the friends part begins with one.
    if (!running.empty()) text += fmt::format("\n{}Bundle Version: {}{}", white, yellow, running);
    if (backEnd) AppendFriends(text, backEnd->GetFriends());
    return text;
}

}  // namespace back_end_debug

void BackEndDebug::Describe(Fields<BackEndDebug>& f) {
    f.Base<Component>();
    // Required because both frame methods use the label without a null check.
    FIELD(m_label).Required();
}

void BackEndDebug::OnFirstFrame() {
    m_label->SetText("");
    m_label->SetEnabled(false);
}

void BackEndDebug::OnFrame(float) {
    // While switched off the label is hidden and the report is not built; its old text stays, but
    // is replaced in the same frame that shows it again.
    m_label->SetEnabled(ShowBackEndDebug());
    if (ShowBackEndDebug()) m_label->SetText(back_end_debug::Describe());
}
