#include "game/services/simulated/SimulatedSocialNetwork.h"

#include "engine/render/Texture.h"

namespace social_network {

constexpr std::string_view kUserID = "100000000001";
constexpr std::string_view kUserName = "Sir Wrench-a-lot";

JsonValue Member(std::string key, JsonValue value) { return {JsonValue::Object{{std::move(key), std::move(value)}}}; }

}  // namespace social_network

std::optional<SocialNetwork::AccessToken> SimulatedSocialNetwork::CurrentAccessToken() const {
    if (!m_loggedIn) return std::nullopt;
    return AccessToken{.text = "simulated-" + std::string(social_network::kUserID),
                       .userID = std::string(social_network::kUserID)};
}

void SimulatedSocialNetwork::LogIn(const std::vector<std::string>&, std::function<void()> onDone) {
    AnswerLater([this, onDone = std::move(onDone)] {
        m_loggedIn = ShallBe("ask") || ShallBe("accept");
        onDone();
    });
}

void SimulatedSocialNetwork::Send(Request request, Reply reply) {
    AnswerLater([this, request = std::move(request), reply = std::move(reply)] { reply(AnswerTo(request)); });
}

SocialNetwork::Result SimulatedSocialNetwork::AnswerTo(const Request& request) const {
    using namespace social_network;
    if (!m_loggedIn || ShallBe("fail")) return {.error = "nobody is logged in"};
    if (request.path == "me/permissions") {
        const JsonValue granted{
            JsonValue::Object{{"permission", {std::string("user_friends")}}, {"status", {std::string("granted")}}}};
        return {.reply = Member("data", {JsonValue::List{granted}})};
    }
    if (request.path == "me?fields=name") return {.reply = Member("name", {std::string(kUserName)})};
    return {.reply = Member("data", {JsonValue::List{}})};
}

void SimulatedSocialNetwork::OpenFriendFinder(Reply reply) {
    AnswerLater([reply = std::move(reply)] { reply({.reply = social_network::Member("cancelled", {true})}); });
}

void SimulatedSocialNetwork::OpenShareDialog(std::string_view, std::string_view, std::string_view, std::string_view,
                                             Reply reply) {
    AnswerLater([reply = std::move(reply)] { reply({.reply = social_network::Member("cancelled", {true})}); });
}
