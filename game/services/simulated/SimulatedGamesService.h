#pragma once

#include <map>
#include <set>

#include "game/services/platform/GamesService.h"
#include "game/services/simulated/SimulatedService.h"

// Stands in for the platform's games service: somebody is signed in on this machine, and what they reach is kept beside
// the cloud's saved game. Sessions may have the next sign-in refused.
class SimulatedGamesService final : public GamesService, public SimulatedService {
public:
    SimulatedGamesService();

    void Start(const Configuration&) override {}
    void SignIn(std::function<void(bool success)> onDone) override;
    void SignOut() override { m_signedIn = false; }
    bool IsSignedIn() const override { return m_signedIn; }

    std::string PlayerID() const override { return m_account.playerID; }
    std::string PlayerName() const override { return {}; }  // the knight's is shown instead
    std::shared_ptr<Texture> PlayerPicture() const override { return nullptr; }
    std::string ServerAuthCode() const override { return {}; }
    std::string IDToken() const override { return {}; }

    bool ShowsUnlocks() const override { return false; }
    void ReportProgress(std::string_view achievementID, float percent) override;
    void IncrementAchievement(std::string_view, int) override {}  // its page shows the game's own counts
    void PostScore(std::string_view leaderboardID, int64_t score) override;
    void ShowAchievements() override;
    void ShowLeaderboards(std::string_view leaderboardID) override;

    bool IsUnlocked(std::string_view achievementID) const { return m_account.unlocked.contains(achievementID); }

private:
    struct Account {
        std::string playerID;  // made once
        std::set<std::string, std::less<>> unlocked;
        std::map<std::string, int64_t, std::less<>> scores;  // the best, by leaderboard
    };

    void Load();
    void Save() const;

    Account m_account;
    bool m_signedIn = false;  // each run begins without
};
