#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Texture;

// The game's one way to the platform's games service. While the player is not signed in, requests do nothing.
class ZRGPGServicesManager {
public:
    using OnGPGSAuthenticateAttempt = std::function<void(bool isSignedIn)>;
    using OnServerAuthCode = std::function<void(bool success, const std::string& code)>;

    static ZRGPGServicesManager& GetInstance();
    // Of an achievement or a leaderboard, by the two characters in which they differ.
    static std::string ServiceID(std::string_view ending);

    // `callback` takes the place of the last one. It hears after every attempt to sign in, also after one that was
    // over before it came, and when the player signs out.
    void Initialise(OnGPGSAuthenticateAttempt callback);
    void Authenticate(bool force);  // only one attempt a run, unless forced
    void SignOut();
    static void NoteWhetherDeclined(bool declined);  // whoever has is not signed in by the next start

    bool IsAuthenticated() const;
    bool AuthenticationAttempted() const { return m_bAuthenticationAttempted; }
    bool IsInitialized() const { return m_Initialised; }
    std::string GetLocalPlayerName() const;
    std::string GetLocalPlayerID() const;
    std::shared_ptr<Texture> GetLocalPlayerImage() const;

    bool ShowsUnlocks() const;  // the service, by itself
    void UnlockAchievement(std::string_view achievementID);
    void IncrementAchievement(std::string_view achievementID, int steps);
    void SubmitScore(std::string_view leaderboardID, int score);
    void ShowAchievements();
    void ShowLeaderboards();
    void ShowLeaderboard(std::string_view leaderboardID);
    void RequestServerAuthCode(const OnServerAuthCode& callback);

private:
    void OnAuthenticated(bool success);
    void TellWhetherSignedIn() const;

    bool m_Initialised = false;
    bool m_bAuthenticationAttempted = false;
    OnGPGSAuthenticateAttempt m_authCallback;
};
