#pragma once

#include "game/services/platform/SocialNetwork.h"
#include "game/services/simulated/SimulatedService.h"

// Stands in for the social network. Nobody is logged in until the player does so, under an invented name; this device
// remembers it.
class SimulatedSocialNetwork final : public SocialNetwork, public SimulatedService {
public:
    SimulatedSocialNetwork() : SimulatedService("social", {"ask", "accept", "cancel", "fail"}) {}

    void Start(std::function<void()> onStarted) override { AnswerLater(std::move(onStarted)); }
    bool IsLoggedIn() const override;
    std::optional<AccessToken> CurrentAccessToken() const override;
    void LogIn(const std::vector<std::string>& readPermissions, std::function<void()> onDone) override;
    void LogOut() override { Remember(false); }
    void Send(Request request, Reply reply) override;
    void OpenFriendFinder(Reply reply) override;
    void OpenShareDialog(std::string_view caption, std::string_view pictureAddress, std::string_view linkName,
                         std::string_view link, Reply reply) override;

private:
    static void Remember(bool loggedIn);
    Result AnswerTo(const Request& request) const;
};
