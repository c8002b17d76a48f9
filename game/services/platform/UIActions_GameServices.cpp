/*
 * Carries out what menu buttons ask of the social network and of the platform's games service. The
 * functions are static and keep nothing themselves: each asks ZRFacebook or ZRGPGServicesManager
 * for the present state and picks login, logout or the service from it. The two sides differ
 * without a network: ConfigureFacebookLogin and FacebookLoginOrInvite show a dialog, while the
 * games service buttons do nothing.
 */
#include "game/services/platform/UIActions_GameServices.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace game_services_actions {

void Ask(std::string_view dialog) {
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef(dialog),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
}

// Says so, and answers no, when the device has no network.
bool CanReachSocialNetwork() {
    if (ZRInternet::IsConnected()) return true;
    Ask("DialogDef_NoConnectionToFacebook");
    return false;
}

// Runs `useService` only if the player is signed in already. Otherwise the press just starts a
// forced sign-in, and `useService` is not called afterwards, so the player has to press again.
void SignInOr(void (*useService)()) {
    if (!ZRInternet::IsConnected()) return;
    ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    service.IsAuthenticated() ? useService() : service.Authenticate(true);
}

}  // namespace game_services_actions

void UIActions_GameServices::Describe(Fields<UIActions_GameServices>& f) {
    f.Base<Component>();
    OPERATION(ConfigureFacebookLogin);
    OPERATION(FacebookLoginOrInvite);
    OPERATION(InviteFBFriends);
    OPERATION(ConfigureGPGSLogin);
    OPERATION(EnterAchievements);
    OPERATION(EnterLeaderboards);
    OPERATION(PromptGameCenterDisabled);
    OPERATION(ConfigureTwitterLogin);
    OPERATION(SignInOutOfPlatformServices);
    OPERATION(ReAuthenticateGameCenter);
    OPERATION(OpenDevicePlatformServices);
}

void UIActions_GameServices::OnCreated() {
    // Later components leave the first one in place.
    if (!s_instance) s_instance = this;
}

void UIActions_GameServices::ConfigureFacebookLogin() {
    if (!game_services_actions::CanReachSocialNetwork()) return;
    ZRFacebook::IsLoggedIn() ? ZRFacebook::Logout() : ZRFacebook::Login();
}

void UIActions_GameServices::FacebookLoginOrInvite() {
    if (!game_services_actions::CanReachSocialNetwork()) return;
    ZRFacebook::IsLoggedIn() ? ZRFacebook::InviteFriends() : ZRFacebook::Login();
}

// Shows no dialog without a network; ZRFacebook::InviteFriends checks the login itself and then
// does nothing.
void UIActions_GameServices::InviteFBFriends() { ZRFacebook::InviteFriends(); }

void UIActions_GameServices::ConfigureGPGSLogin() {
    if (!ZRInternet::IsConnected()) return;
    ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    // Read once and kept, because both the note and the choice below must rest on the state before
    // the press.
    const bool signsOut = service.IsAuthenticated();
    // Signing out counts as declining, so the next start makes no attempt of its own; signing in
    // clears that. The note must come before Authenticate, which may go through Initialise, and
    // that makes no attempt while the note stands.
    ZRGPGServicesManager::NoteWhetherDeclined(signsOut);
    signsOut ? service.SignOut() : service.Authenticate(true);
}

void UIActions_GameServices::EnterAchievements() {
    Log::Info("Starting Achievements process... ");
    game_services_actions::SignInOr(&AchievementManager::ShowAchievements);
}

void UIActions_GameServices::EnterLeaderboards() {
    Log::Info("Starting Leaderboards process... ");
    game_services_actions::SignInOr(&LeaderboardManager::ShowLeaderboards);
}

void UIActions_GameServices::PromptGameCenterDisabled() {
    // On other screens the request passes without a dialog.
    if (ZRUIScreenManager::GetInstance().GetCurrentScreenName() == "Settings")
        game_services_actions::Ask("DialogDef_GameCenterDisabled");
}

void UIActions_GameServices::ConfigureTwitterLogin() { Log::Info("Starting Twitter log in/out process... "); }

void UIActions_GameServices::SignInOutOfPlatformServices() {
    Log::Info("Starting platform services log in/out process... ");
}
