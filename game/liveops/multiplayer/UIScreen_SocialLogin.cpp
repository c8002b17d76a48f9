/*
 * Polls the sign-in state of the services and the game's server each frame, and lets the player go
 * on once the server session and the destination's data are there. The connect buttons note the
 * attempt and wait for no result: it shows up later, when Process calls Refresh, which takes a new
 * Logins snapshot and redraws the panels if something changed. Process then either leaves by
 * itself or runs a clock towards the failure dialog. The destination name is static, shared with
 * whoever opens the page, and is cleared in Exit.
 */
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace social_login {

bool IsSignedInToGames() { return ZRGPGServicesManager::GetInstance().IsAuthenticated(); }

void ShowParts(SceneObject* connect, SceneObject* connected, bool isConnected) {
    SceneUtil::SetActive(connect, !isConnected);
    SceneUtil::SetActive(connected, isConnected);
}

}  // namespace social_login

void UIScreen_SocialLogin::Describe(Fields<UIScreen_SocialLogin>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_FBRoot).Required();
    FIELD(m_FBConnectRoot).Required();
    FIELD(m_FBConnectedRoot).Required();
    FIELD(m_FBMessage).Required();
    FIELD(m_GCConnectRoot);
    FIELD(m_GCConnectedRoot);
    FIELD(m_GCMessage);
    FIELD(m_GPGSConnectRoot).Required();
    FIELD(m_GPGSConnectedRoot).Required();
    FIELD(m_GPGSMessage).Required();
    FIELD(m_ContinueButton).Required();
    FIELD(m_goToGCDialogDef);
    FIELD(m_failedToConnectDialogDef).Required();
    OPERATION(ContinueButtonPressed);
    OPERATION(FBConnectPressed);
    OPERATION(GPGSConnectPressed);
    OPERATION(GCConnectPressed);
    OPERATION(GoToGameCenter);
}

// The last login type, written by ContinueButtonPressed, decides which service has to be signed in
// again. With "FB" stored and only the games service signed in, the result is still true. "None"
// and "GC" ask even if a service is signed in, while "Device" asks only if neither is.
bool UIScreen_SocialLogin::RequiresLoginPopup() {
    const bool network = ZRFacebook::IsLoggedIn(), games = social_login::IsSignedInToGames();
    if (!network && !games) return true;
    const std::string& last = GameData::GetInstance().GetPlayerData().GetLastSocialLoginType();
    if (last == "FB") return !network;
    if (last == "GPGS") return !games;
    return last == "None" || last == "GC";
}

// Event details need the periodic challenge, because ContinueButtonPressed makes it the active one
// just before going there. Other destinations have no such condition.
bool UIScreen_SocialLogin::IsAllowedToContinueToDestinationScreen() {
    return GetDestinationScreen() != "EventDetails" ||
           GameData::GetInstance().GetMultiplayerData().HasPeriodicChallengeData();
}

void UIScreen_SocialLogin::Enter() {
    UIFrontEndScreen::Enter();
    // Attempts and the clock belong to one visit. An attempt left over from an earlier one would
    // make Process leave at once.
    m_visit = {};
    // Forced, because m_logins still holds the last snapshot and an equal one would skip the
    // redraw. The reward text also depends on a player flag that is not part of Logins.
    Refresh(true);
    UICurrencyBar::EnableButtons(false);
    m_FBRoot->SetActive(true);
}

// Back from the destination leads to where the player was before the gate, not into the gate again. Whoever came from
// the destination itself finds its way back as it was.
void UIScreen_SocialLogin::Exit() {
    UIFrontEndScreen::Exit();
    UICurrencyBar::EnableButtons(true);
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* next = screens.GetNextScreen();
    const std::string before = screens.GetBackScreen(*this);
    if (next && next->GetName() == GetDestinationScreen() && before != next->GetName())
        screens.SetBackScreen(*next, before);
    // Comes last, since the comparison above still needs the name. Left in place, it would send a
    // later visit that sets no destination to the old one.
    SetDestinationScreen("");
}

UIScreen_SocialLogin::Logins UIScreen_SocialLogin::Logins::Now() {
    return {.m_NConnected = BackEnd::IfLoggedIn() != nullptr,
            .m_FBConnected = ZRFacebook::IsLoggedIn(),
            .m_FBConnecting = ZRFacebookInterface::GetInstance().LoggingInNow(),
            .m_GPGSConnected = social_login::IsSignedInToGames()};
}

void UIScreen_SocialLogin::Refresh(bool force) {
    const Logins logins = Logins::Now();
    // Stands before the early return because the challenge data can arrive without a change in
    // Logins; the button would otherwise stay disabled.
    m_ContinueButton->SetInteractable(logins.m_NConnected && IsAllowedToContinueToDestinationScreen());
    // The exchange is evaluated first, so the new snapshot is stored even when forced.
    // RefreshSocialNetworkPanel reads m_logins and relies on that.
    if (std::exchange(m_logins, logins) == logins && !force) return;

    RefreshSocialNetworkPanel();
    social_login::ShowParts(m_GCConnectRoot, m_GCConnectedRoot, logins.m_GCConnected);
    if (m_GCMessage)
        m_GCMessage->SetText(GameText::Get(logins.m_GCConnected ? "STR_SOCIAL_GC_CONNECTED" : "STR_SOCIAL_GC_CONNECT"));
    social_login::ShowParts(m_GPGSConnectRoot, m_GPGSConnectedRoot, logins.m_GPGSConnected);
    m_GPGSMessage->SetText(
        GameText::Get(logins.m_GPGSConnected ? "STR_SOCIAL_GPGS_CONNECTED" : "STR_SOCIAL_GPGS_CONNECT"));
}

void UIScreen_SocialLogin::RefreshSocialNetworkPanel() {
    social_login::ShowParts(m_FBConnectRoot, m_FBConnectedRoot, m_logins.m_FBConnected);
    // The first match wins: connected, then connecting, then the plain invitation for players who
    // already had the reward, and last the offer that names its amount.
    m_FBMessage->SetText([this]() -> std::string {
        if (m_logins.m_FBConnected) return GameText::Get("STR_SOCIAL_FB_CONNECTED");
        if (m_logins.m_FBConnecting) return GameText::Get("STR_SOCIAL_CONNECTING");
        if (GameData::GetInstance().GetPlayerData().GetHasRecievedFacebookIncentive())
            return GameText::Get("STR_SOCIAL_FB_CONNECT");
        return GameText::Format(
            "STR_SOCIAL_FB_CONNECT_REWARD",
            GameText::GetCurrencyString(ECurrencyType::Hard, CoreValues::Get().FacebookIncentiveHardCurrency));
    }());
}

void UIScreen_SocialLogin::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    Refresh(false);
    if (m_logins.m_NConnected) {
        // With the server connected, the page still waits for the destination's data and until it
        // is fully active.
        if (!IsAllowedToContinueToDestinationScreen() || GetState() != ZRUIScreenState::Active) return;
        // Only a login begun on this visit leads on by itself. A player who arrives already signed
        // in has to press the button.
        const bool hasSignedInHere = (m_visit.m_FBLoginAttempted && m_logins.m_FBConnected) ||
                                     (m_visit.m_GPGSLoginAttempted && m_logins.m_GPGSConnected);
        // isLeaving keeps the following frames from continuing again while the page is still being
        // left.
        if (hasSignedInHere && !m_visit.isLeaving) ContinueButtonPressed();
        return;
    }
    // Without a service connected or connecting the clock stands still, but it keeps the time it
    // has already counted.
    if (!m_logins.m_FBConnecting && !m_logins.m_FBConnected && !m_logins.m_GPGSConnected) return;
    // The game does not call its server before events are open.
    if (NManager::GetActivationStatus() == NakamaActivationStatus::Blocked_FromProgress) return;
    // Compares before and after adding, so the dialog is requested only in the frame that crosses
    // the limit: 4.98 + 0.03 gives 5.01 and asks, the next frame starts above 5 and does not.
    // Nothing resets the clock before the next Enter, so it comes at most once a visit.
    const bool hadTime = m_visit.m_connectionTimeout < k_fTimeoutDuration;
    m_visit.m_connectionTimeout += fTimeStep;
    if (hadTime && m_visit.m_connectionTimeout >= k_fTimeoutDuration)
        UIActions::RequestDialog(m_failedToConnectDialogDef);
}

void UIScreen_SocialLogin::ContinueButtonPressed() {
    m_visit.isLeaving = true;
    GameData& data = GameData::GetInstance();
    // Only one type is remembered, in this order: with both Facebook and the games service
    // connected it is "FB", and RequiresLoginPopup will later insist on Facebook.
    data.GetPlayerData().SetLastSocialLoginType(m_logins.m_FBConnected     ? "FB"
                                                : m_logins.m_GCConnected   ? "GC"
                                                : m_logins.m_GPGSConnected ? "GPGS"
                                                                           : "Device");
    data.RequestSaveGame();  // or the page would come again after a restart
    // A copy, because GetDestinationScreen returns a reference to the shared string that Exit
    // empties.
    const std::string destination = GetDestinationScreen();
    if (destination.empty()) return UIActions::GoToPreviousScreen();
    if (destination == "EventDetails")
        data.SetActivePeriodicChallenge(data.GetMultiplayerData().GetMultiplayerPeriodicChallenge());
    UIActions::GoToScreen(destination);
}

void UIScreen_SocialLogin::FBConnectPressed() {
    m_visit.m_FBLoginAttempted = true;
    ZRFacebook::Login();
}

void UIScreen_SocialLogin::GPGSConnectPressed() {
    m_visit.m_GPGSLoginAttempted = true;
    ZRGPGServicesManager::GetInstance().Authenticate(true);
}

void UIScreen_SocialLogin::GCConnectPressed() {
    m_visit.m_GCLoginAttempted = true;
    UIActions::RequestDialog(m_goToGCDialogDef);
}
