/*
 * Signs the player in to the platform's games service and passes requests on to it while the
 * player is signed in. Initialise starts the service and then either finds a login from an earlier
 * run, tries to sign in, or holds back because the player once declined. Every finished attempt
 * sets m_bAuthenticationAttempted and tells the callback. The note of a refusal lives in the
 * player's saved data, so it outlasts the run.
 */
#include "game/services/platform/ZRGPGServicesManager.h"

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/PerRun.h"
#include "engine/render/Texture.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/platform/GamesService.h"
#include "game/services/platform/PlatformServices.h"

ZRGPGServicesManager& ZRGPGServicesManager::GetInstance() { return PerRun<ZRGPGServicesManager>(); }

// Joins a prefix and the ending: "07" gives the configured prefix followed by 07, or the built-in
// prefix followed by 07 when none is configured.
std::string ZRGPGServicesManager::ServiceID(std::string_view ending) {
    constexpr std::string_view kProjectPrefix = "games01";  // a line of local-settings.txt
    return ZRData::GetInstance().GetValue(kProjectPrefix).value_or("IronKnightLocal0").append(ending);
}

void ZRGPGServicesManager::Initialise(OnGPGSAuthenticateAttempt callback) {
    // Stored before any return below, so a new callback takes over even when there is nothing left
    // to start.
    m_authCallback = std::move(callback);
    // An attempt that is already over is reported through a post to the main thread, not from
    // inside this call.
    if (m_bAuthenticationAttempted) return MainThread::Post([this] { TellWhetherSignedIn(); });
    // A start whose attempt has not finished is not repeated; the new callback hears when it ends.
    // Without a service nothing is told at all.
    if (m_Initialised || !GamesService::Exists()) return;
    GamesService::Instance().Start({.enableSavedGames = true, .requestServerAuthCode = true, .requestIDToken = true});
    m_Initialised = true;
    m_bAuthenticationAttempted = IsAuthenticated();  // since an earlier run
    if (m_bAuthenticationAttempted) return MainThread::Post([this] { TellWhetherSignedIn(); });
    // Only a player who has not declined is asked at the start. The attempt is unforced, which
    // passes because none has been made yet.
    if (!GameData::GetInstance().GetPlayerData().GetHasEverCancelledGPGSLogin()) return Authenticate(false);
    Log::Info("ZRGPGServicesManager.Initialise() NOT AUTHENTICATING (HasEverCancelledLogIn=true)");
    // Holding back counts as the attempt of this run, so a later unforced Authenticate does
    // nothing and only a forced one asks the player.
    m_bAuthenticationAttempted = true;
    TellWhetherSignedIn();
}

void ZRGPGServicesManager::Authenticate(bool force) {
    // Starting the service includes its own attempt, so nothing more is done here. The callback is
    // passed by value, so Initialise stores a copy of the same one.
    if (!m_Initialised) return Initialise(m_authCallback);
    if (!force && (IsAuthenticated() || m_bAuthenticationAttempted)) return;
    GamesService::Instance().SignIn([this](bool success) { OnAuthenticated(success); });
}

void ZRGPGServicesManager::OnAuthenticated(bool success) {
    m_bAuthenticationAttempted = true;
    // A failure without a network is not the player's choice and leaves the note as it was. With a
    // network, failure sets the note; success clears it in either case.
    if (success || ZRInternet::IsConnected()) NoteWhetherDeclined(!success);
    DeviceUtils::EnableImmersiveMode();
    TellWhetherSignedIn();
}

void ZRGPGServicesManager::NoteWhetherDeclined(bool declined) {
    GameData& data = GameData::GetInstance();
    // An unchanged note requests no save.
    if (data.GetPlayerData().GetHasEverCancelledGPGSLogin() == declined) return;
    data.GetPlayerData().SetHasEverCancelledGPGSLogin(declined);
    data.RequestSaveGame();
}

void ZRGPGServicesManager::TellWhetherSignedIn() const {
    // Works on a copy, because the callback may call Initialise, which replaces m_authCallback
    // while it is still running.
    if (const OnGPGSAuthenticateAttempt tell = m_authCallback) tell(IsAuthenticated());
}

void ZRGPGServicesManager::SignOut() {
    // Without a login there is nothing to end, and the callback hears nothing.
    if (!IsAuthenticated()) return;
    GamesService::Instance().SignOut();
    TellWhetherSignedIn();
}

bool ZRGPGServicesManager::IsAuthenticated() const {
    // The order matters: the service is reached only after it has been started and is known to
    // exist. The requests below rely on this one test and need none of their own.
    return m_Initialised && GamesService::Exists() && GamesService::Instance().IsSignedIn();
}

std::string ZRGPGServicesManager::GetLocalPlayerName() const {
    return IsAuthenticated() ? GamesService::Instance().PlayerName() : "";
}

std::string ZRGPGServicesManager::GetLocalPlayerID() const {
    return IsAuthenticated() ? GamesService::Instance().PlayerID() : "";
}

std::shared_ptr<Texture> ZRGPGServicesManager::GetLocalPlayerImage() const {
    return IsAuthenticated() ? GamesService::Instance().PlayerPicture() : nullptr;
}

bool ZRGPGServicesManager::ShowsUnlocks() const {
    // Asks only whether the service exists, so the answer does not depend on a login.
    return GamesService::Exists() && GamesService::Instance().ShowsUnlocks();
}

void ZRGPGServicesManager::UnlockAchievement(std::string_view achievementID) {
    if (IsAuthenticated()) GamesService::Instance().ReportProgress(achievementID, 100);
}

void ZRGPGServicesManager::IncrementAchievement(std::string_view achievementID, int steps) {
    if (IsAuthenticated()) GamesService::Instance().IncrementAchievement(achievementID, steps);
}

void ZRGPGServicesManager::SubmitScore(std::string_view leaderboardID, int score) {
    if (IsAuthenticated()) GamesService::Instance().PostScore(leaderboardID, score);
}

void ZRGPGServicesManager::ShowAchievements() {
    if (IsAuthenticated()) GamesService::Instance().ShowAchievements();
}

void ZRGPGServicesManager::ShowLeaderboards() {
    if (IsAuthenticated()) GamesService::Instance().ShowLeaderboards();
}

void ZRGPGServicesManager::ShowLeaderboard(std::string_view leaderboardID) {
    if (IsAuthenticated()) GamesService::Instance().ShowLeaderboards(leaderboardID);
}

void ZRGPGServicesManager::RequestServerAuthCode(const OnServerAuthCode& callback) {
    // Needs no login check: a missing service and a missing code both give an empty string, which
    // is reported as failure. The callback runs before this returns.
    const std::string code = GamesService::Exists() ? GamesService::Instance().ServerAuthCode() : "";
    if (callback) callback(!code.empty(), code);
}
