#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Service.h"

class Texture;

// The client library of the platform's games service: the player's account there, achievements and leaderboards. Its
// saved games are the CloudSaveService. Answers come on the main thread in a later frame.
class GamesService : public Service<GamesService> {
public:
    struct Configuration {
        bool enableSavedGames = false;
        bool requestServerAuthCode = false;
        bool forceRefresh = false;  // of that code
        bool requestIDToken = false;
    };

    virtual ~GamesService() = default;

    virtual void Start(const Configuration& configuration) = 0;
    virtual void SignIn(std::function<void(bool success)> onDone) = 0;
    virtual void SignOut() = 0;
    virtual bool IsSignedIn() const = 0;

    virtual std::string PlayerID() const = 0;
    virtual std::string PlayerName() const = 0;
    virtual std::shared_ptr<Texture> PlayerPicture() const = 0;
    virtual std::string ServerAuthCode() const = 0;  // empty when it has none, as is the next
    virtual std::string IDToken() const = 0;         // by which a server knows the player's account

    virtual bool ShowsUnlocks() const = 0;  // by itself, as some phones do
    virtual void ReportProgress(std::string_view achievementID, float percent) = 0;
    virtual void IncrementAchievement(std::string_view achievementID, int steps) = 0;
    virtual void PostScore(std::string_view leaderboardID, int64_t score) = 0;
    virtual void ShowAchievements() = 0;
    virtual void ShowLeaderboards(std::string_view leaderboardID = {}) = 0;  // empty: all
};
