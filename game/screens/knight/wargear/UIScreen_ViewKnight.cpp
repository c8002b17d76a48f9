/*
 * Runs a screen with two views, the player's knight and the friends list, of which one is active
 * at a time. The choice is kept in per-run state outside the instance, so ShowView reads it on
 * Enter as well as after a tab press. Process keeps the buttons in step with the login and the
 * server settings each frame, and refreshes the friends list on a timer while that view is open.
 * The remaining methods pass button presses on to other screens and services.
 */
#include "game/screens/knight/wargear/UIScreen_ViewKnight.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/liveops/multiplayer/FriendsListPanel.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/screens/knight/customisation/CustomisationWidgets.h"
#include "game/screens/knight/customisation/KnightProfilePanels.h"
#include "game/screens/knight/customisation/UIScreen_EnterName.h"
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/frontend/UIScreen_Home.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_ViewKnight::Describe(Fields<UIScreen_ViewKnight>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_yourKnightRoot).Required();
    FIELD(m_yourFriendsRoot).Required();
    FIELD(m_basicInfoSocial).Required();
    FIELD(m_basicInfo).Required();
    FIELD(m_statsPanel).Required();
    FIELD(m_friendsListPanel).Required();
    FIELD(m_knightButton);
    FIELD(m_friendsButton);
    FIELD(m_inviteButton).Required();
    FIELD(m_socialLoginButton).Required();
    FIELD(m_wargearButton).Required();
    FIELD(m_craftingButton).Required();
    FIELD(m_shareSnapshotButton).Required();
    FIELD(m_craftingNotification);
    FIELD(m_customisationNotification);
    OPERATION(ShowYourKnightPressed);
    OPERATION(ShowYourFriendsPressed);
    OPERATION(RefreshYourFriendsView);
    OPERATION(GoToCrafting);
    OPERATION(RenameKnight);
    OPERATION(InviteFriends);
    OPERATION(ArPhotoModeAccessedAnalyticsEvent);
}

// The tutorial flags are updated before they are read for the two buttons. Those are set here
// only, so a tutorial completed while this screen is open unlocks them at the next Enter.
void UIScreen_ViewKnight::Enter() {
    RefreshButtons();
    ShowView();
    WargearTutorialsChecker::UpdateTutorialFlags();

    // The mission, the wargear mode and the advisor live outside this screen, so they are set
    // afresh on each visit, whatever the player did before.
    UIActions_Missions::SetCurrentMission(-1);
    UIActions::SetWargearScreenMode(WargearScreenMode::Normal);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->GetWargearAdvisor().Deactivate();

    const bool learned = WargearTutorialsChecker::IsWargearDetailEquipTutorialComplete() &&
                         WargearTutorialsChecker::IsCraftingTutorialComplete();
    m_wargearButton->SetInteractable(learned);
    m_craftingButton->SetInteractable(learned);
    UIFrontEndScreen::Enter();
}

// Called each frame as well as on Enter, because the player may log in or out while the screen is
// open. Inviting and logging in exclude each other, and sharing stays hidden unless the server
// setting turns it on.
void UIScreen_ViewKnight::RefreshButtons() {
    m_inviteButton->Object().SetActive(ZRFacebook::IsLoggedIn());
    m_socialLoginButton->Object().SetActive(!ZRFacebook::IsLoggedIn());
    m_shareSnapshotButton->Object().SetActive(ServerSettingsInterface::GetBool("Sharing.PhotoSharing", false));
    if (m_craftingNotification) m_craftingNotification->Refresh();
    if (m_customisationNotification) m_customisationNotification->Refresh();
}

void UIScreen_ViewKnight::ChangeView(bool friends) {
    // Must be written before ShowView, which reads the choice from there.
    ViewingFriends() = friends;
    ShowView();
}

void UIScreen_ViewKnight::ShowView() {
    const bool friends = ViewingFriends();
    m_yourKnightRoot->SetActive(!friends);
    m_yourFriendsRoot->SetActive(friends);
    for (ZRUIScreenButton* tab : {m_knightButton.Get(), m_friendsButton.Get()})
        if (UINavButton* look = tab ? tab->As<UINavButton>() : nullptr)
            look->SetSelected(friends == (tab == m_friendsButton));
    if (friends)
        RefreshYourFriendsView();
    else
        ShowKnight();
}

void UIScreen_ViewKnight::RefreshYourFriendsView() { m_friendsListPanel->Refresh(); }

// Without a login the social name falls back to the knight's own, so the two are equal and the
// plain panel is shown. Only a differing social name brings up the other panel, and just one of
// them is active.
void UIScreen_ViewKnight::ShowKnight() {
    const std::string name = GameData::GetInstance().GetPlayerData().GetKnightName();
    const BackEnd* backEnd = BackEnd::IfLoggedIn();
    const std::string socialName = backEnd ? backEnd->GetPlayerSocialName(true) : name;
    const bool isKnownOtherwise = socialName != name;
    m_basicInfoSocial->Object().SetActive(isKnownOtherwise);
    m_basicInfo->Object().SetActive(!isKnownOtherwise);
    (isKnownOtherwise ? m_basicInfoSocial : m_basicInfo)->ShowPlayer(name, socialName);
    m_statsPanel->PopulateStatsPanel(nullptr, nullptr);
}

void UIScreen_ViewKnight::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    RefreshButtons();
    // Profile requests are handled in either view, but not while the screen is in a state other
    // than Active.
    if (GetState() == ZRUIScreenState::Active) m_friendsListPanel->ProcessKnightProfileRequests();
    if (!ViewingFriends()) return;
    // The timer runs only in the friends view. With steps of 0.4 s it goes from 1 to 0.6, 0.2 and
    // -0.2, so the third step refreshes; it then restarts at a full second and the overshoot is
    // not carried over. Switching to the view refreshes at once through ShowView, whatever is left
    // on the timer.
    m_friendsListTimer -= fTimeStep;
    if (m_friendsListTimer > 0) return;
    m_friendsListTimer = k_refreshFriendsListPeriod;
    RefreshYourFriendsView();
}

void UIScreen_ViewKnight::GoToCrafting() { UIActions::GoToCraftingScreen(); }

void UIScreen_ViewKnight::RenameKnight() {
    // Set before the change of screen, so that the name screen already finds it when it opens.
    UIScreen_EnterName::SetIsRenaming();
    UIActions::GoToScreen("EnterName");
}

void UIScreen_ViewKnight::InviteFriends() { UIScreen_Home::InviteFBFriends(); }

void UIScreen_ViewKnight::ArPhotoModeAccessedAnalyticsEvent() {
    Analytics::GetCastedInstance().RecordEvent_PhotoModeEntered("ViewKnightPhotoButton");
}
