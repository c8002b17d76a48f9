// The facade's life, whether the server may be used, and the login.

#include "game/online/facade/BackEnd.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/online/calls/NManager.h"
#include "game/online/calls/ScorePostData.h"
#include "game/online/facade/DeviceWait.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/NakamaSettings.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/shell/dialogs/UIToasts.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace back_end {

constexpr float kLoginRetryDelays[] = {10, 20, 40, 60, 90, 120};  // seconds; the last for all that follow

bool BeganASecond() {
    return std::floor(Time::UnscaledNow()) != std::floor(Time::UnscaledNow() - Time::UnscaledDelta());
}

void LeaveThingsInOrder() {
    if (GameData::IsInitialised()) GameData::GetInstance().SaveGameIfRequired();
    AchievementManager::GetInstance().SynchroniseOnlineIfRequired();
}

}  // namespace back_end

BackEnd::BackEnd() = default;
BackEnd::~BackEnd() = default;

void BackEnd::Describe(Fields<BackEnd>& f) { f.Base<Component>(); }

BackEnd* BackEnd::IfLoggedIn() {
    BackEnd* backEnd = GetInstance();
    return backEnd && backEnd->IsNakamaLoggedIn() ? backEnd : nullptr;
}

bool BackEnd::IsTimeOnItsWay() {
    const BackEnd* backEnd = IfLoggedIn();
    return backEnd && !backEnd->IsSyncedTimeValid();
}

void BackEnd::Create() {
    if (!GetInstance()) SceneObject::Create("[BackEnd]").Add<BackEnd>();
}

void BackEnd::OnCreated() {
    if (s_instance) return;
    s_instance = this;
    Object().KeepAcrossScenes();
    m_NSupported = false;
    Init();
    StartRoutine(NakamaSalesManager::RefreshOnceLoggedIn());
}

// The settings are processed within, and may start the client before the rest of the facade is made anew.
void BackEnd::Init() {
    m_gameCenterAuthDone = true;  // this platform has none
    ZRGPGServicesManager::GetInstance().Initialise(IfAlive(&BackEnd::OnGPGSAuthentication));
    const ZRData& data = ZRData::GetInstance();
    NakamaSettings::SetApiKey(data.GetValue("data01").value_or(""));
    NakamaSettings::SetApiSecret(data.GetValue("data02").value_or(""));
    ZRFacebook::Init(IfAlive(&BackEnd::OnFBLogin), IfAlive(&BackEnd::OnFBLogout), IfAlive(&BackEnd::OnFriendsInvited));
    ServerSettingsInterface::Init(NakamaSettings::PreviewBuild(), IfAlive(&BackEnd::OnSettingsDownloaded));
    m_backEndFriends.Reset();
    m_backEndTime = {};
    if (NManager::GetActivationStatus() != NakamaActivationStatus::Active && back_end::BeganASecond())
        UpdateBackEndSupported(false, false);
}

void BackEnd::OnFrame(float) {
    const float seconds = Time::UnscaledDelta();
    UpdateLogin(seconds);
    if (IsNakamaLoggedIn()) DoPeriodicWork(seconds);
    ReportConnection();
    CheckWhetherBannedMayLogIn();
}

void BackEnd::OnApplicationPaused() {
    back_end::LeaveThingsInOrder();
    m_backEndTime.InvalidateTimeCheck();
}

void BackEnd::OnApplicationResumed() {
    m_loginRetryTimerActive = false;
    m_backEndTime.CheckTime();
}

void BackEnd::OnApplicationQuitting() {
    back_end::LeaveThingsInOrder();
    NakamaSettings::SetApiKey({});
    NakamaSettings::SetApiSecret({});
}

// Whether the server may be used.

void BackEnd::OnSettingsDownloaded(bool /*isFirstDownload*/, bool usedCachedSettings) {
    UpdateBackEndSupported(false, usedCachedSettings);
}

NakamaActivationStatus BackEnd::CheckServerFlags() const {
    using enum NakamaActivationStatus;
    const ZRVersionNumber running = ZRVersionNumber::GetCurrentVersionNumber();
    const ZRVersionNumber server = ServerSettingsInterface::GetServerVersion();
    const ZRVersionNumber required = ServerSettingsInterface::GetRequiredClientVersion();
    const GameData& data = GameData::GetInstance();
    if (!ServerSettingsInterface::GetBool("GameSparks.Active", false)) return Blocked_FromServerSettings;
    if (!running.IsValid() || !server.IsValid() || !required.IsValid()) return Blocked_InvalidVersionOrNoServerSettings;
    if (running < required) return Blocked_ClientTooOld;
    if (server > required) return Blocked_ServerMaintenance;
    if (m_playerIsFlaggedAsBanned && ServerSettingsInterface::GetBool("Nakama.BlockBannedUsers", false))
        return Blocked_FromBeingBanned;
    if (!data.IsFeatureUnlocked(FeatureAccess::Multiplayer) && !data.IsFeatureUnlocked(FeatureAccess::DailyChallenge))
        return Blocked_FromProgress;
    return Active;
}

void BackEnd::UpdateBackEndSupported(bool, bool) {
    const NakamaActivationStatus status = CheckServerFlags();
    const bool wasSupported = std::exchange(m_NSupported, status == NakamaActivationStatus::Active);
    if (m_NSupported && !m_nakama) InitNakama();
    NManager::SetActivationStatus(status);
    if (!wasSupported && m_NSupported) SetRefreshRates();
    SetNetworkAvailableFlag(NetworkAvailableFlag::Nakama, m_NSupported);
    if (m_nakama) m_nakama->SetIsSupported(m_NSupported);

    if (!NManager::ActivationStatusHasJustChangedTo(NakamaActivationStatus::Blocked_ByNewerServerSettingsVersion))
        return;
    if (ZRUINotification* toast = ZRUINotificationManager::GetListedNotification("UIServerSettingsNotification"))
        ZRUINotificationManager::QueueEntry(std::make_unique<UIServerSettingsNotificationData>(toast));
}

bool BackEnd::IsNakamaLockedOut() const { return NManager::GetActivationStatus() != NakamaActivationStatus::Active; }

void BackEnd::FlagAsBanned() {
    m_playerIsFlaggedAsBanned = true;
    UpdateBackEndSupported(false, false);
}

void BackEnd::InitNakama() {
    m_waitingForAutomaticAuthenticationUsingSavedToken = true;
    m_requestedLoginType = NakamaLoginType::SavedAuthToken;
    NManager::Init(IfAlive(&BackEnd::OnNMessageRecieved), IfAlive(&BackEnd::OnNActive),
                   IfAlive(&BackEnd::OnPostScoreTimedOut), IfAlive(&BackEnd::OnPostScoreSuccess),
                   IfAlive(&BackEnd::OnRemovePostScoreAttempt),
                   IfAlive(&BackEnd::OnAuthenticationUsingSavedNTokenResult));
    m_nakama = NManager::GetInstance();

    // A token of the service before this one.
    const std::string savedToken = Preferences::GetString("gamesparks.authtoken");
    if (!savedToken.empty() && savedToken != "0") return;
    m_waitingForAutomaticAuthenticationUsingSavedToken = false;
    SetNetworkAvailableFlag(NetworkAvailableFlag::SavedAuthToken, false);
    OnNAuthenticatedFail();
}

void BackEnd::OnAuthenticationUsingSavedNTokenResult(bool success) {
    m_waitingForAutomaticAuthenticationUsingSavedToken = false;
    SetNetworkAvailableFlag(NetworkAvailableFlag::SavedAuthToken, success);
    m_attemptedLoginType = NakamaLoginType::SavedAuthToken;
    success ? OnNAuthenticatedSuccess() : OnNAuthenticatedFail();
}

// What the player is signed in to.

void BackEnd::OnGPGSAuthentication(bool success) {
    m_GPGSAuthDone = true;
    SetNetworkAvailableFlag(NetworkAvailableFlag::Google, success);
    if (ZRCloudSaveManager* cloud = ZRCloudSaveManager::GetInstance(); success && cloud) cloud->RequestCloudSaveRead();
}

void BackEnd::OnGameCenterAuthentication(bool success) {
    m_gameCenterAuthDone = true;
    SetNetworkAvailableFlag(NetworkAvailableFlag::GameCenter, success);
}

void BackEnd::OnFBLogin(bool result, bool /*isFirstLogin*/) {
    if (result) {
        if (!GameData::GetInstance().GetPlayerData().GetHasRecievedFacebookIncentive()) AwardFacebookIncentive();
        Analytics::GetCastedInstance().RecordEvent_SocialConnect(Analytics::ESocialPlatform::FACEBOOK,
                                                                 ZRFacebook::UserName(), ZRFacebook::UserID());
        UpdateBackEndSupported(false, false);
    }
    m_facebookAuthDone = true;
    SetNetworkAvailableFlag(NetworkAvailableFlag::Facebook, result);
}

void BackEnd::OnFBLogout(bool) { SetNetworkAvailableFlag(NetworkAvailableFlag::Facebook, false); }

void BackEnd::AwardFacebookIncentive() {
    GameData& data = GameData::GetInstance();
    const int gold = CoreValues::Get().FacebookIncentiveHardCurrency;
    data.GetPlayerData().AddCurrency(gold, ECurrencyType::Hard);
    data.GetPlayerData().SetHasRecievedFacebookIncentive();
    data.RequestSaveGame();
    UISimpleNotificationData::Queue(
        GameText::Get("STRDLG_FACEBOOK_REWARD_TITLE"),
        GameText::Format("STRDLG_FACEBOOK_REWARD_MSG", GameText::GetCurrencyString(ECurrencyType::Hard, gold)));
    Analytics::GetCastedInstance().RecordEvent_SocialReward(
        Analytics::ESocialPlatform::FACEBOOK, AnalyticsHelper::CreateReward("Connect", ECurrencyType::Hard, gold));
}

// The login.

NManager* BackEnd::LoggedInClient() const { return m_nakama && m_nakama->IsLoggedIn() ? m_nakama.Get() : nullptr; }
bool BackEnd::IsNakamaLoggedIn() const { return LoggedInClient() != nullptr; }
std::string BackEnd::NakamaDisplayName() const { return m_nakama ? m_nakama->UserDisplayName() : ""; }
std::string BackEnd::NakamaUserID() const { return m_nakama ? m_nakama->UserID() : ""; }

NakamaLoginType BackEnd::GetLoginType() const {
    if (!m_networkAvailableFlags.Has(NetworkAvailableFlag::Nakama)) return NakamaLoginType::None;
    if (m_networkAvailableFlags.Has(NetworkAvailableFlag::Facebook)) return NakamaLoginType::Facebook;
    if (m_networkAvailableFlags.Has(NetworkAvailableFlag::Google)) return NakamaLoginType::Google;
    if (m_networkAvailableFlags.Has(NetworkAvailableFlag::GameCenter)) return NakamaLoginType::GameCenter;
    return NakamaLoginType::None;
}

void BackEnd::UpdateLogin(float seconds) {
    bool permitted = IsLoginPermitted(seconds);
    if (m_attemptingLogin) {
        permitted = false;
        m_attemptingLoginTimer += seconds;
        if (m_attemptingLoginTimer > c_maxTimeLoginAttempt) OnNAuthenticatedFail();
    }
    if (!m_nakama) return;

    const bool connected = ZRInternet::IsConnected();
    if (m_networkAvailableFlags != m_prevNetworkAvailableFlags) {
        m_prevNetworkAvailableFlags = m_networkAvailableFlags;
        m_requestedLoginType = GetLoginType();
        if (m_requestedLoginType != m_currentLoginType) m_requestChangeLoginState = true;
    }
    if (permitted && std::exchange(m_requestChangeLoginState, false) && m_requestedLoginType != m_currentLoginType)
        AttemptChangeLoginState();

    const bool wantsNone = m_requestedLoginType == NakamaLoginType::None;
    const bool isAsWanted = m_requestedLoginType == m_currentLoginType && m_nakama->IsLoggedIn() != wantsNone;
    if (permitted && !isAsWanted && (wantsNone || connected)) RunLoginRetryTimer();
    if (wantsNone ? !m_nakama->IsAuthenticated() : !connected || isAsWanted) ResetLoginRetries();
}

// Whether this frame may begin a login.
bool BackEnd::IsLoginPermitted(float seconds) {
    if (m_waitingForAutomaticAuthenticationUsingSavedToken) {
        m_attemptingLoginTimer += seconds;
        if (std::exchange(m_firstUpdateLoop, false)) {
            m_attemptingLoginTimer = 0;
            return false;
        }
        if (m_attemptingLoginTimer <= c_maxTimeLoginAttempt) return false;
        m_waitingForAutomaticAuthenticationUsingSavedToken = false;
        SetNetworkAvailableFlag(NetworkAvailableFlag::SavedAuthToken, false);
        OnNAuthenticatedFail();
    } else {
        if (IsNakamaLoggedIn() && !HasSignedOutOfLogin()) return false;
        if (!m_GPGSAuthDone || !m_gameCenterAuthDone || !m_facebookAuthDone) return false;
    }
    return !m_playerIsFlaggedAsBanned || !m_preventBannedUsersLogin;
}

// Whether the player has since left the service that the login came from.
bool BackEnd::HasSignedOutOfLogin() const {
    return (m_currentLoginType == NakamaLoginType::Facebook &&
            !m_networkAvailableFlags.Has(NetworkAvailableFlag::Facebook)) ||
           (m_currentLoginType == NakamaLoginType::Google &&
            !m_networkAvailableFlags.Has(NetworkAvailableFlag::Google));
}

void BackEnd::RunLoginRetryTimer() {
    constexpr TimeSpan kLongest = TimeSpan::FromSeconds(*std::rbegin(back_end::kLoginRetryDelays));
    if (!std::exchange(m_loginRetryTimerActive, true)) {
        const int last = static_cast<int>(std::size(back_end::kLoginRetryDelays)) - 1;
        m_nextLoginAttemptTime =
            DateTime::UtcNow().AddSeconds(back_end::kLoginRetryDelays[std::clamp(m_numLoginRetryAttempts, 0, last)]);
    } else if (IsDeviceWaitOver(m_nextLoginAttemptTime, kLongest)) {
        m_loginRetryTimerActive = false;
        AttemptChangeLoginState();
        ++m_numLoginRetryAttempts;
    }
}

void BackEnd::ResetLoginRetries() {
    m_numLoginRetryAttempts = 0;
    m_loginRetryTimerActive = false;
}

Routine BackEnd::TryLoggingIntoNakama() {
    while (!IsNakamaLoggedIn()) {
        AttemptChangeLoginState();
        co_await Wait::UnscaledSeconds(1);
    }
}

void BackEnd::StartAttemptLoginState() {
    m_attemptingLogin = true;
    m_attemptingLoginTimer = 0;
}

void BackEnd::AttemptChangeLoginState() {
    m_currentLoginType = NakamaLoginType::None;
    if (m_requestedLoginType == NakamaLoginType::None) {
        NLogOut();
    } else if (m_nakama) {
        if (!m_nakama->IsLoggedIn()) m_nakama->Reconnect();
        m_attemptedLoginType = m_requestedLoginType;
        const LoginCallback onSuccess = IfAlive(&BackEnd::OnNAuthenticatedSuccess);
        const LoginCallback onFail = IfAlive(&BackEnd::OnNAuthenticatedFail);
        if (m_requestedLoginType == NakamaLoginType::Facebook) {
            StartAttemptLoginState();
            m_nakama->FacebookConnectionRequest(ZRFacebook::AccessToken(), onSuccess, onFail);
            m_playerSocialName = ZRFacebook::UserName();
        } else if (m_requestedLoginType == NakamaLoginType::Google) {
            const ZRGPGServicesManager& games = ZRGPGServicesManager::GetInstance();
            if (games.IsAuthenticated()) {
                m_playerSocialName = games.GetLocalPlayerName();
                StartAttemptLoginState();
                m_nakama->UsernamePasswordAuthenticationRequest(onSuccess, onFail, "ZRGPGS" + games.GetLocalPlayerID(),
                                                                {}, GetInitialUserDisplayName(),
                                                                /*registerIfNotFound=*/false);
            } else {
                OnNAuthenticatedFail();
            }
        }
    }
    m_timeLastLoginAttempt = DateTime::UtcNow();
}

void BackEnd::NLogOut() {
    if (m_nakama) {
        if (m_nakama->IsLoggedIn()) m_nakama->LogOut();
        m_nakama->Disconnect();
        m_backEndFriends.Reset();
    }
    m_currentLoginType = NakamaLoginType::None;
}

void BackEnd::OnNAuthenticatedSuccess(const NAuthenticationResponse*) {
    m_attemptingLogin = false;
    CheckForUserNameUpdate(false);
    m_backEndTime.CheckTime();
    m_backEndFriends.RefreshFriendsList(true);
    const GameData& data = GameData::GetInstance();
    data.GetPeriodicChallengeCollection().ResetRanksOnAccountChange();
    data.GetPeriodicChallengeCollection().RefreshWithAllAvailablePeriodicChallenges();
    m_numLoginRetryAttempts = 0;
    m_currentLoginType = m_attemptedLoginType;
    SendPushRegistrationRequest();
    if (m_nakama && !data.GetPlayerData().HasSyncedLeaderboards())
        m_nakama->SyncLeaderboards([] {
            GameData::GetInstance().GetPlayerData().SetHasSyncedLeaderboards();
            GameData::GetInstance().RequestSaveGame();
        });

    if (m_nakama && !std::exchange(m_haveSetPlayerLanguageSegment, true))
        m_nakama->SetPlayerLanguage(EnumName(ZRLanguages::GetCurrentLanguage()));
    if (m_nakama && !std::exchange(m_haveSetClientVersionSegment, true))
        m_nakama->SetClientVersion(ZRVersionNumber::GetCurrentVersionNumberStr());
    if (!m_haveSetVIPLevel) UpdateVIPLevel();
    m_needToReportNakamaConnectedAnalytics = true;
    SendKnightProfileNow();
}

void BackEnd::OnNAuthenticatedFail(const NAuthenticationResponse*) {
    if (!std::exchange(m_attemptingLogin, false)) return;
    m_currentLoginType = NakamaLoginType::None;
    if (m_nakama) m_nakama->LogOut();
}
