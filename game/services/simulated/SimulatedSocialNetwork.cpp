#include "game/services/simulated/SimulatedSocialNetwork.h"

#include <fmt/format.h>

#include <memory>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Texture.h"
#include "engine/text/Markup.h"
#include "game/foundation/text/GameText.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/transport/DeployedServerClient.h"
#include "game/services/simulated/SimulatedPage.h"

namespace social_network {

constexpr std::string_view kLoggedInKey = "SimulatedSocialNetwork.LoggedIn";
constexpr std::string_view kUserID = "100000000001";
constexpr std::string_view kUserName = "Robin Ashwright";
constexpr int64_t kFirstFriend = 100000000101;  // those who can be invited have numbers for names

JsonValue Member(std::string key, JsonValue value) { return {JsonValue::Object{{std::move(key), std::move(value)}}}; }

std::shared_ptr<Texture> PictureOf(const ServerRival& rival) {
    return Assets::Load<Texture>("Friends/" + rival.userID);
}

}  // namespace social_network

bool SimulatedSocialNetwork::IsLoggedIn() const { return Preferences::GetInt(social_network::kLoggedInKey) != 0; }

void SimulatedSocialNetwork::Remember(bool loggedIn) {
    Preferences::SetInt(social_network::kLoggedInKey, loggedIn);
    Preferences::Save();
}

std::optional<SocialNetwork::AccessToken> SimulatedSocialNetwork::CurrentAccessToken() const {
    if (!IsLoggedIn()) return std::nullopt;
    return AccessToken{.text = "simulated-" + std::string(social_network::kUserID),
                       .userID = std::string(social_network::kUserID)};
}

void SimulatedSocialNetwork::LogIn(const std::vector<std::string>&, std::function<void()> onDone) {
    const auto end = [onDone = std::move(onDone)](bool loggedIn) {
        Remember(loggedIn);
        onDone();
    };
    // A server on the network knows nobody by a simulated name.
    if (ShallBe("fail") || !DeployedServerClient::ReadLocalSettings()._host.empty())
        return AnswerLater([end] { end(false); });
    if (!ShallBe("ask")) return AnswerLater([this, end] { end(ShallBe("accept")); });
    AnswerLater([this, end] {
        SimulatedPage::Open(
            {.title = GameText::Get("STR_SOCIAL_LOGIN"),
             .message = GameText::Format("STR_SOCIAL_LOGIN_AS", social_network::kUserName),
             .main = {GameText::Get("STR_FBCONNECT"), [this, end] { AnswerLater([end] { end(true); }); }},
             .back = {GameText::Get("STR_CANCEL"), [this, end] { AnswerLater([end] { end(false); }); }}});
    });
}

void SimulatedSocialNetwork::Send(Request request, Reply reply) {
    AnswerLater([this, request = std::move(request), reply = std::move(reply)] { reply(AnswerTo(request)); });
}

SocialNetwork::Result SimulatedSocialNetwork::AnswerTo(const Request& request) const {
    using namespace social_network;
    if (!IsLoggedIn() || ShallBe("fail")) return {.error = "nobody is logged in"};
    if (request.path == "me/permissions") {
        const JsonValue granted{
            JsonValue::Object{{"permission", {std::string("user_friends")}}, {"status", {std::string("granted")}}}};
        return {.reply = Member("data", {JsonValue::List{granted}})};
    }
    if (request.path == "me/photos") {
        for (const auto& [name, text] : request.fields) Log::Info(fmt::format("posted a photo, {}: {}", name, text));
    }
    if (request.path == "me?fields=name") return {.reply = Member("name", {std::string(kUserName)})};
    if (const size_t end = request.path.find("/picture"); end != std::string::npos) {
        const ServerRival* rival = ServerRivals::Find(request.path.substr(0, end));
        return rival ? Result{.picture = PictureOf(*rival)} : Result{.error = "there is nobody of that name"};
    }
    return {.reply = Member("data", {JsonValue::List{}})};
}

void SimulatedSocialNetwork::OpenFriendFinder(Reply reply) {
    using namespace social_network;
    if (!ShallBe("ask")) return AnswerLater([reply] { reply({.reply = Member("cancelled", {true})}); });
    AnswerLater([this, reply] {
        const auto invited = std::make_shared<JsonValue::List>();
        SimulatedPage& page = SimulatedPage::Open(
            {.title = GameText::Get("STR_FB_INVITE_FRIENDS"),
             .message = GameText::Get("STR_FBINVITATION_MESSAGE"),
             .back = {GameText::Get("STR_CLOSE"), [this, reply, invited] {
                          const auto answer = invited->empty() ? Member("cancelled", {true}) : Member("to", {*invited});
                          AnswerLater([reply, answer] { reply({.reply = answer}); });
                      }}});
        for (const ServerRival* rival : ServerRivals::Friends())
            page.AddRow({.title = Markup::Escape(rival->ownName),
                         .detail = Markup::Escape(rival->name),
                         .picture = PictureOf(*rival),
                         .action = GameText::Get("STR_INVITE"),
                         .onAction = [invited, id = kFirstFriend + rival->index](SimulatedPageRow& row) {
                             invited->push_back({std::to_string(id)});
                             row.SetDone();
                         }});
    });
}

void SimulatedSocialNetwork::OpenShareDialog(std::string_view caption, std::string_view, std::string_view linkName,
                                             std::string_view, Reply reply) {
    using social_network::Member;
    AnswerLater([this, message = fmt::format("{}\n{}", Markup::Escape(caption), Markup::Escape(linkName)), reply] {
        const auto answer = [this, reply](JsonValue value) {
            return [this, reply, value] { AnswerLater([reply, value] { reply({.reply = value}); }); };
        };
        SimulatedPage::Open({.title = GameText::Get("STR_SOCIAL_SHARE"),
                             .message = message,
                             .main = {GameText::Get("STR_OK"), answer(Member("id", {std::string("1")}))},
                             .back = {GameText::Get("STR_CANCEL"), answer(Member("cancelled", {true}))}});
    });
}
