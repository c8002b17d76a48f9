#include "game/shell/frontend/UIScreen_Home.h"

#include <algorithm>

#include "engine/app/Engine.h"
#include "engine/data/Fields.h"
#include "engine/platform/Opener.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/Inventory.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/UIActions_GameServices.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIScreen_Deal.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/dev/DeveloperMode.h"
#include "game/shell/frontend/FrontEndPopupManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

namespace home_screen {

constexpr float c_recommendedActivitiesActivationDelay = 0.2f;  // seconds

bool IsUnlocked(FeatureAccess feature) { return GameData::GetInstance().IsFeatureUnlocked(feature); }

bool IsLockedOut() { return BackEnd::GetInstance() && BackEnd::GetInstance()->IsNakamaLockedOut(); }

bool IsLoginNeeded() {
    return !BackEnd::IfLoggedIn() && !IsLockedOut() && UIScreen_SocialLogin::RequiresLoginPopup() &&
           ZRInternet::IsConnected();
}

// How much there is for Home's cards to suggest: a login, the events, a season that has begun. Each may come late.
int HeardFromServer() {
    if (!BackEnd::IfLoggedIn() || BackEnd::IsTimeOnItsWay()) return 0;
    const GameData& data = GameData::GetInstance();
    return 1 + (data.GetPeriodicChallengeCollection().ChallengeCount() > 0) + data.GetMultiplayerData().IsEventActive();
}

bool CanBePressed(const UINavButton* button) {
    return button && button->Object().IsActiveInHierarchy() && button->InteractableFlag();
}

void SetLook(UINavButton* button, bool interactable, bool highlighted) {
    if (!button) return;
    if (button->InteractableFlag() != interactable) button->SetInteractable(interactable);
    button->SetHighlighted(highlighted);
}

void ShowCount(UINavButtonNotifier* badge, int count) {
    if (badge) badge->SetState(count > 0, count, true);
}

}  // namespace home_screen

void UIScreen_Home::Describe(Fields<UIScreen_Home>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_suppliesScreenButton);
    FIELD(m_suppliesScreenTimer);
    FIELD(m_suppliesScreenNotifier);
    FIELD(m_wargearNotifier);
    FIELD(m_craftingNotification);
    FIELD(m_questsButton);
    FIELD(m_multiplayerButton);
    FIELD(m_dailyChallengeButton);
    FIELD(m_challengesNotifier);
    FIELD(m_campaignButton);
    FIELD(m_rightPanel_NewRA);
    FIELD(m_saleBanner);
    FIELD(m_devMenuButton);
    FIELD(m_confirmExitGameDialogDef);
    FIELD(m_xjPhotoCompetition);
    FIELD(m_xjARPhotoCompetition);
    FIELD(m_discordButton);
    FIELD(m_discordLink);
    OPERATION(OnMultiplayerBtnPressed);
    OPERATION(ViewKnightButtonPressed);
    OPERATION(InviteFBFriends);
    OPERATION(ArPhotoModeAccessedAnalyticsEvent);
    OPERATION(OnConfirmExitGame);
    OPERATION(OnConfirmQuitGame);
}

void UIScreen_Home::OnLoaded() {
    if (!s_instance) s_instance = this;
    m_popupManager = Object().Get<FrontEndPopupManager>();
    if (m_rightPanel_NewRA)
        for (auto* panel : m_rightPanel_NewRA->GetAllBelow<ZRRecommendedActivityHolder>(Hidden::Include))
            m_recommendedActivityPanels.push_back(panel);
    if (!m_discordButton) return;
    m_discordButton->onClick.Listen(*this, [this] { OpenDiscord(); });
    m_discordButton->Object().SetActive(!m_discordLink.empty());
}

bool UIScreen_Home::EventsButtonIsActive() {
    return s_instance && home_screen::CanBePressed(s_instance->m_dailyChallengeButton);
}

bool UIScreen_Home::MultiplayerButtonIsActive() {
    return s_instance && home_screen::CanBePressed(s_instance->m_multiplayerButton);
}

bool UIScreen_Home::CurrentScreenIsHomeScreen() const {
    return ZRUIScreenManager::GetInstance().GetCurrentScreen() == this;
}

// Coming and going

void UIScreen_Home::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("FEScreen_Home", false);
}

void UIScreen_Home::Enter() {
    UIFrontEndScreen::Enter();
    UIScreen_Deal::SetLastChanceDeal(nullptr, /*testMode*/ false);  // whoever is home has left that page for good
    const GameData& data = GameData::GetInstance();
    data.GetMainKnightState()->RefreshFromInventoryAndGameData();
    data.GetPlayerData().RecalcStats();  // the saved game may be another since the last time
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) {
        frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, false);
        frontEnd->IsInPhotoCompetitionFlow = false;
    }
    RefreshOnEnterOrResume();
}

void UIScreen_Home::Exit() {
    UIActions::SetScrapWorstItemsCallback({});
    m_waitingToRefreshWhenIdle = false;
    UIFrontEndScreen::Exit();
}

void UIScreen_Home::OnApplicationResumed() {
    if (!CurrentScreenIsHomeScreen()) return;
    if (IdleOnCurrentScreen())
        RefreshOnEnterOrResume();
    else
        m_waitingToRefreshWhenIdle = true;
}

void UIScreen_Home::RefreshOnEnterOrResume() {
    SceneUtil::SetActive(m_devMenuButton, DeveloperMode::IsOn());
    InitFeatureButtonsAndTimers();
    UIActions::SetScrapWorstItemsCallback([home = Ref(this)](bool) {
        if (home) home->InitFeatureButtonsAndTimers();
    });
    RefreshRecommendations();
    RefreshBanners();
    if (m_popupManager) m_popupManager->InitOrRefresh();
    m_waitingToRefreshWhenIdle = false;
}

void UIScreen_Home::RefreshRecommendations() {
    m_heardWhenCardsWereChosen = home_screen::HeardFromServer();
    m_salesKnownToCards = IAPSaleManager::GetInstance().CountSales();
    SceneUtil::SetActive(m_rightPanel_NewRA, true);
    bool anyToShow = false;
    for (ZRRecommendedActivityHolder* panel : m_recommendedActivityPanels) {
        panel->Refresh(true);
        anyToShow |= panel->SelectedActivityCount() > 0;
    }
    SceneUtil::SetActive(m_rightPanel_NewRA, anyToShow);
    m_timeUntilActivateRecActivities = home_screen::c_recommendedActivitiesActivationDelay;
}

void UIScreen_Home::RefreshBanners() {
    const bool contest = NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoComp);
    const bool contestInAR = PhotoModeAR::GetArAvailable() && NakamaSalesManager::IsServerTimedEventActive(
                                                                  NakamaSalesManager::TimedEventTypes::XJPhotoCompAR);
    const IAPSale* sale = IAPSaleManager::GetInstance().GetCurrentBroadSale();
    SceneUtil::SetActive(m_xjPhotoCompetition, contest);
    SceneUtil::SetActive(m_xjARPhotoCompetition, contestInAR);
    SceneUtil::SetActive(m_saleBanner, !contest && !contestInAR && sale && !sale->IsThemed() &&
                                           home_screen::IsUnlocked(FeatureAccess::RecommendedUpper));
}

// The buttons' states

void UIScreen_Home::InitFeatureButtonsAndTimers() {
    using namespace home_screen;
    const bool overLimit =
        !GameData::GetInstance().GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard);
    for (UINavButton* button : {m_suppliesScreenButton, m_questsButton, m_dailyChallengeButton})
        if (button) button->SetSemiInteractible(overLimit);
    if (m_suppliesScreenButton) m_suppliesScreenButton->SetHighlighted(false);
    if (m_suppliesScreenTimer) m_suppliesScreenTimer->SetState(false);
    ShowCount(m_suppliesScreenNotifier, 0);
    if (m_questsButton) m_questsButton->SetHighlighted(false);
    Update_MultiplayerBtnState();
    m_dailyChallengeUnlocked = IsUnlocked(FeatureAccess::DailyChallenge);
    Update_EventsTimer();
    ShowCount(m_challengesNotifier, 0);
    ShowWhatIsBetterInStore();
}

void UIScreen_Home::ShowWhatIsBetterInStore() {
    m_itemsCounted = GameData::GetInstance().GetInventory().GetNumNonCrates();
    const bool open = home_screen::IsUnlocked(FeatureAccess::Wargear);
    home_screen::ShowCount(m_wargearNotifier, open ? WargearAdvisor::CountSlotsWithStrongerItems() : 0);
}

int UIScreen_Home::GetNumSuppliesScreenClaimableItemsOrNextDue(TimeSpan& nextDue) {
    int count = SupplyRun::IsFreeSalvageAvailable() ? 1 : 0;
    FreeSupplyDropManager* drops = FreeSupplyDropManager::Instance();
    for (const SupplyDropType type : {SupplyDropType::Uncommon, SupplyDropType::Rare, SupplyDropType::Epic})
        if (drops) count += drops->GetNumFreeSupplyDropsForCollection(type);
    if (const DailyRewards* daily = DailyRewards::GetInstance()) count += daily->GetNumAvailableDailyRewards();
    if (count > 0) return count;

    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    nextDue = std::min(SupplyRun::GetLeftTime(), now.Date().AddDays(1) - now);
    if (TimeSpan untilDrop; drops) {
        drops->GetNextFreeSupplyDrop(untilDrop);
        nextDue = std::min(nextDue, untilDrop);
    }
    return 0;
}

void UIScreen_Home::Update_SuppliesBadges() {
    if (!home_screen::IsUnlocked(FeatureAccess::SupplyRun)) return;
    TimeSpan nextDue;
    const int count = GetNumSuppliesScreenClaimableItemsOrNextDue(nextDue);
    home_screen::ShowCount(m_suppliesScreenNotifier, count);
    if (m_suppliesScreenTimer) m_suppliesScreenTimer->SetState(count == 0, nextDue, false, false);
    if (m_suppliesScreenButton) m_suppliesScreenButton->SetHighlighted(count > 0);
}

void UIScreen_Home::Update_MultiplayerBtnState() {
    using namespace home_screen;
    if (!m_multiplayerButton) return;
    const bool unlocked = IsUnlocked(FeatureAccess::Multiplayer);
    const bool login = unlocked && IsLoginNeeded();
    SetLook(m_multiplayerButton, login || (unlocked && GameData::GetInstance().GetMultiplayerData().IsEventActive()),
            login);

    const SceneObject* tip =
        m_multiplayerButton->m_toolTip ? m_multiplayerButton->m_toolTip->GetToolTipTextGO() : nullptr;
    TextLabel* why = tip ? tip->Get<TextLabel>() : nullptr;
    if (!why) return;
    if (unlocked) {
        if (!BackEnd::IfLoggedIn()) return;  // the tip itself knows what keeps the player offline
        const auto& season = GameData::GetInstance().GetMultiplayerData().GetMultiplayerPeriodicChallenge();
        const bool countsPrizes = season && season->isProcessingRewards();
        return why->SetText(
            GameText::Get(countsPrizes ? "STR_TOOLTIP_MP_PROCESSING_REWARDS" : "STR_MULTIPLAYER_NO_SEASON"));
    }
    const int levelsLeft = GameDataUnlocking::GetAmountOfLevelsLeftToUnlockBeforeMultiplayer();
    why->SetText(levelsLeft < 2 ? GameText::Get("STR_MULTIPLAYER_MOREMISSIONS_SINGLE")
                                : GameText::Format("STR_MULTIPLAYER_MOREMISSIONS_PLURAL", levelsLeft));
}

void UIScreen_Home::Update_EventsTimer() {
    using namespace home_screen;
    const PeriodicChallengeCollection& events = GameData::GetInstance().GetPeriodicChallengeCollection();
    const bool login = m_dailyChallengeUnlocked && IsLoginNeeded();
    const bool open =
        m_dailyChallengeUnlocked && events.ChallengeCount() > 0 && BackEnd::IfLoggedIn() && !IsLockedOut();
    SetLook(m_dailyChallengeButton, login || open, login);
    ShowCount(m_challengesNotifier, open ? events.GetNumAvailableUnplayedEvents() : 0);
}

// The frame

void UIScreen_Home::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    const bool idle = IdleOnCurrentScreen();
    if (idle && m_waitingToRefreshWhenIdle) RefreshOnEnterOrResume();
    Update_SuppliesBadges();
    if (m_craftingNotification) m_craftingNotification->Refresh();
    Update_EventsTimer();
    Update_MultiplayerBtnState();
    if (idle && home_screen::HeardFromServer() > m_heardWhenCardsWereChosen) RefreshRecommendations();
    // A sale's card comes or goes with the next slide: to choose all anew at once would hide the duels' for a day.
    const size_t sales = IAPSaleManager::GetInstance().CountSales();
    if (std::exchange(m_salesKnownToCards, sales) != sales)
        ZRRecommendedActivityHolder::ReEvaluateActivitiesOnTransition();
    // A pack may be bought here, from its card.
    if (m_itemsCounted != GameData::GetInstance().GetInventory().GetNumNonCrates()) ShowWhatIsBetterInStore();
    RefreshBanners();  // the server may call a sale or a contest late, and either ends
    PollCloudSave();
    if (!idle) {
        m_showConfirmExitDialog = false;  // or it would come up later, unasked
        return;
    }
    StartRecommendationsIfDue(fTimeStep);
    AnswerBackKey();
}

void UIScreen_Home::PollCloudSave() {
    ZRCloudSaveManager* cloud = ZRCloudSaveManager::GetInstance();
    if (cloud && ZRGPGServicesManager::GetInstance().IsAuthenticated() &&
        (DateTime::UtcNow() - ZRCloudSaveManager::GetLastCloudRetrieval()).Duration() > s_timeBetweenCloudSavePolls)
        cloud->RequestCloudSaveRead();
}

void UIScreen_Home::StartRecommendationsIfDue(float seconds) {
    std::optional<float>& wait = m_timeUntilActivateRecActivities;
    if (!wait || (*wait -= seconds) > 0) return;
    if (GameData::GetInstance().NewVersionNotificationRequired()) {
        wait = home_screen::c_recommendedActivitiesActivationDelay;
        return;
    }
    for (ZRRecommendedActivityHolder* panel : m_recommendedActivityPanels) panel->Pause(false);
    wait.reset();
}

// The dialog comes a frame after the key, which would otherwise close it again.
void UIScreen_Home::AnswerBackKey() {
    if (std::exchange(m_showConfirmExitDialog, false))
        UIActions::RequestDialog(m_confirmExitGameDialogDef.Get());
    else
        m_showConfirmExitDialog = Global::BackButtonPressed();
}

void UIScreen_Home::OnFrame(float) {
    if (m_popupManager) m_popupManager->Update_(GetState(), IdleOnCurrentScreen());

    const int second = Math::TruncateToInt(Time::UnscaledNow());
    if (std::exchange(m_secondOfLastServerCheck, second) == second) return;
    BackEnd* backEnd = BackEnd::GetInstance();
    if (backEnd && NManager::GetActivationStatus() != NakamaActivationStatus::Active)
        backEnd->UpdateBackEndSupported(false, false);
}

// What the buttons do

void UIScreen_Home::OnMultiplayerBtnPressed() {
    GameData& data = GameData::GetInstance();
    if (!data.GetMultiplayerData().IsEventActive() && !UIScreen_SocialLogin::RequiresLoginPopup()) return;
    data.SetActivePeriodicChallenge(data.GetMultiplayerData().GetMultiplayerPeriodicChallenge());
    UIActions::GoToScreenWithInventoryLimitCheck("EventDetails");
}

void UIScreen_Home::ViewKnightButtonPressed() {
    // Or else the hangar's camera is on its way to another page.
    if (!s_instance || s_instance->GetState() != ZRUIScreenState::Active) return;
    if (FrontEnd::GetInstance() && FrontEnd::GetInstance()->IsDraggingCamera()) return;
    ZRAudio::PlayUIButtonSound(EUIButtonAudio::Nav);
    UIActions::GoToScreen("ViewKnight");
}

void UIScreen_Home::InviteFBFriends() {
    if (ZRFacebook::IsLoggedIn())
        ZRFacebook::InviteFriends();
    else
        UIActions_GameServices::ConfigureFacebookLogin();
}

void UIScreen_Home::ArPhotoModeAccessedAnalyticsEvent() {
    Analytics::GetCastedInstance().RecordEvent_PhotoModeEntered("ARButton");
}

void UIScreen_Home::OpenDiscord() const { Opener::Open({.address = m_discordLink}); }

void UIScreen_Home::OnConfirmExitGame() {
    GameData::GetInstance().SaveGameNow();
    Window::Instance().Minimise();
}

void UIScreen_Home::OnConfirmQuitGame() {
    GameData::GetInstance().SaveGameNow();
    Engine::Instance().Quit();
}
