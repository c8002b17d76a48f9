#include "game/liveops/events/UIScreen_EventDetails.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/liveops/events/EventBanner.h"
#include "game/liveops/events/PeriodicChallengeInventoryDesc.h"
#include "game/liveops/events/PeriodicChallengeRewardTierBar.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/liveops/multiplayer/MultiplayerPVPStatsDataView.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/PageNavigationDots.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"

namespace event_details {

bool IsAuthenticated() { return BackEnd::IfLoggedIn() != nullptr; }

}  // namespace event_details

void UIScreen_Multiplayer_Overview::Describe(Fields<UIScreen_Multiplayer_Overview>& f) {
    f.Base<UIScreen_EventDetails>();
}

void UIScreen_EventDetails::Describe(Fields<UIScreen_EventDetails>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_title).Required();
    FIELD(m_subtitle).Required();
    FIELD(m_banner).Required();
    FIELD(m_eventIcon).Required();
    FIELD(m_tierBar).Required();
    FIELD(m_tierBarTweener).Required();
    FIELD(m_pageTitle).Required();
    FIELD(m_pageInfo).Required();
    FIELD(m_pageDots).Required();
    FIELD(m_leaderboardPanel).Required();
    FIELD(m_deployButtonLabel).Required();
    FIELD(m_preChallengePanel).Required();
    FIELD(m_postChallengePanel).Required();
    FIELD(m_description).Required();
    FIELD(m_adButton).Required();
    FIELD(m_deployButton).Required();
    FIELD(m_rewardsButton).Required();
    FIELD(m_greyscaleMaterial);
    FIELD(m_topPlayerWinText).Required();
    FIELD(m_enemyLevelText).Required();
    FIELD(m_enemyLevelGlow);
    FIELD(m_loadoutHeader).Required();
    FIELD(m_topTierRewards).Required();
    FIELD(m_loadoutItems).Required();
    FIELD(m_enemyLevelTextColors);
    FIELD(m_normalEventObjects);
    FIELD(m_multiplayerObjects);
    FIELD(m_valourMedalButton).Required();
    FIELD(m_selectOpponentButton).Required();
    FIELD(m_selectOpponentLabel).Required();
    FIELD(m_knightStatView).Required();
    FIELD(m_tokenToolTipRoot).Required();
    FIELD(m_tokenToolTipText).Required();
    FIELD(m_tokenToolTipTweener).Required();
    FIELD(m_tokenExtraMessageRoot).Required();
    FIELD(m_tokenExtraMessageText).Required();
    FIELD(m_tokenCounter).Required();
    FIELD(m_developerTokenPanel);
    OPERATION(OnPlayButtonPressed);
    OPERATION(DisplayRewards);
    OPERATION(DisplayAdvertDialog);
    OPERATION(ChangePage);
    OPERATION(NextPage);
    OPERATION(PreviousPage);
    OPERATION(MultiplayerGoToSelectOpponentScreen);
    OPERATION(Back);
}

// Coming and going

void UIScreen_EventDetails::Enter() {
    UIFrontEndScreen::Enter();
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const std::string previousScreen = screens.GetPreviousScreenName();
    const bool isFromRewards = previousScreen == "EventRewards";
    m_rankShownInTier = -1;
    m_periodicChallengeData = GameDataPeriodicChallengeBase::GetActive();
    m_numPages = 0;
    if (!m_periodicChallengeData) return;  // the first frame leads home

    m_periodicChallengeData->RequestRankRefresh();
    if (!isFromRewards) ShowKnight();
    m_playedKnightAnim = isFromRewards;

    m_isMultiplayer = m_periodicChallengeData->GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer;
    Kept().s_isMultiplayer = m_isMultiplayer;
    SceneUtil::SetActive(m_normalEventObjects, !m_isMultiplayer);
    SceneUtil::SetActive(m_multiplayerObjects, m_isMultiplayer);
    SetCameraRotationAllowed(m_isMultiplayer);
    if (m_isMultiplayer) EnterMultiplayer(previousScreen);
    RefreshTokenDisplay();
    const bool isBack = screens.GetBackScreen(previousScreen) == GetName();  // from a page that this one led to
    if (isBack) m_leaderboardPanel->SetSelectedView(Kept().s_boardView);
    Refresh(true, !isBack);
}

void UIScreen_EventDetails::ShowKnight() {
    Kept().s_occurrenceOfKnight = m_periodicChallengeData->ChallengeIndex();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->SetupKnight(FEKnightLocation::EventKnight, m_periodicChallengeData->GetKnightState(), true);
}

void UIScreen_EventDetails::EnterMultiplayer(std::string_view previousScreen) {
    GameData& data = GameData::GetInstance();
    GameDataMultiplayer& multiplayer = data.GetMultiplayerData();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->DisableAllNPCKnightObjects();
    IAPPackManager::UnlockMultiplayerPurchases();
    if (!multiplayer.IsValourCrateDataAvailable()) {
        m_valourMedalButton->SetInteractable(false);
        multiplayer.RefreshValourCrateData();
    }
    m_knightStatView->UpdateStatsBars(*data.GetMainKnightState());
    multiplayer.RegenOpponentListIfLevelTooDifferent();
    IntroduceCollection();
    if (previousScreen == "ShopPackDetails") ZRUIScreenManager::GetInstance().SetBackScreen(*this, "Home");
}

void UIScreen_EventDetails::IntroduceCollection() {
    GameData& data = GameData::GetInstance();
    const GameDataMultiplayer& multiplayer = data.GetMultiplayerData();
    if (!multiplayer.HasActiveCollectableCampaign()) return;
    if (!data.GetPlayerData().HasClaimedAValorChest() && !IsCollectionIntroForced()) return;
    ZRCollectableCampaign& campaign = *multiplayer.CurrentCollectableCampaign();
    if (campaign.Introduced) return;
    Kept().s_forceShowCollectionIntro = false;
    ZRAudio::Play2D("UI_Continue");
    GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog(campaign.Reference);
    campaign.Introduced = true;
    data.RequestSaveGame();
}

void UIScreen_EventDetails::BeginExit(ZRUIScreenActivate eScreenActivate) {
    UIFrontEndScreen::BeginExit(eScreenActivate);
    m_tierBarTweener->Play(false);
}

void UIScreen_EventDetails::Exit() {
    UIFrontEndScreen::Exit();
    Kept().s_boardView = m_leaderboardPanel->SelectedView();
    const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen();
    const std::string_view name = next ? std::string_view(next->GetName()) : "";
    if (name == "EventRewards" || name == "Multiplayer_SelectOpponent" || name == "SupplyRun") return;
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, true);
    UICurrencyBar::EnableButtons(true);
}

void UIScreen_EventDetails::Back() {
    if (GetState() == ZRUIScreenState::Active) UIActions::GoToPreviousScreen();
}

// What is shown

UIScreen_EventDetails::EventState UIScreen_EventDetails::FindState() const {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    if (!event.DoesPlayerMeetRequirements()) return EventState::LockedByRequirements;
    if (event.isProcessingRewards()) return EventState::ProcessingRewards;
    return event.IsChallengeEnterable() ? EventState::Enterable : EventState::Inactive;
}

void UIScreen_EventDetails::Refresh(bool force, bool goToDefaultPage) {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    const EventState state = FindState();
    const bool hasBegunAnew = event.ChallengeIndex() != Kept().s_occurrenceOfKnight;
    if (std::exchange(m_eventState, state) == state && !force && !hasBegunAnew) return;
    if (hasBegunAnew) {
        ShowKnight();
        RefreshTokenDisplay();
    }

    const PeriodicChallengeData* data = event.GetChallengeData();
    const int occurrences = data ? static_cast<int>(data->m_ChallengeState.History.size()) : 0;
    m_infoPageEnabled = state == EventState::Enterable;
    m_infoPageIndex = m_infoPageEnabled ? occurrences : -1;
    m_numPages = occurrences + (m_infoPageEnabled ? 1 : 0);
    m_latestChallengePageIndex = occurrences - 1;

    int& page = Kept().s_currentPage;
    if (goToDefaultPage)
        page = m_infoPageEnabled && event.AttemptCount == 0 ? m_infoPageIndex : m_latestChallengePageIndex;
    page = std::clamp(page, 0, std::max(0, m_numPages - 1));
    ShowTitle();
    DisplayPage();
}

void UIScreen_EventDetails::ShowTitle() {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    m_title->SetText(event.GetFormattedEventName());
    m_subtitle->SetText([&]() -> std::string {
        switch (m_eventState) {
        case EventState::Inactive: return GameText::Get("STR_EVENT_HAS_ENDED");
        case EventState::LockedByRequirements: return GameText::Get("STR_EVENT_LOCKED_EITHER");
        case EventState::ProcessingRewards: return GameText::Get("STR_PROCESSING_REWARDS");
        case EventState::Enterable: break;
        }
        return m_isMultiplayer ? GameText::Format("STR_MP_SEASON_X", event.ChallengeIndex())
                               : event.GetFormattedChallengeNumberOrDateString(event.LeaderboardID(), true);
    }());
    EventBanner::ShowIcon(*m_eventIcon, event);
    EventBanner::ShowPicture(*m_banner, event);
    m_banner->SetMaterial(m_eventState == EventState::Enterable ? nullptr : m_greyscaleMaterial);
}

void UIScreen_EventDetails::ChangePage(int offset) {
    if (m_numPages == 0) return;
    Kept().s_currentPage = (GetCurrentPage() + offset + m_numPages) % m_numPages;
    DisplayPage();
}

void UIScreen_EventDetails::DisplayPage() {
    const PeriodicChallengeData* data = m_periodicChallengeData->GetChallengeData();
    if (!data) return;
    m_pageDots->Refresh(GetCurrentPage(), m_numPages);
    m_leaderboardPanel->Reset();
    UICurrencyBar::EnableButtons(data->m_ChallengeKnight.UsePlayerKnight);
    m_localisedEndsMsg = GameText::Get("STR_EVENT_ENDS_IN");

    const bool isInfo = GetCurrentPage() == m_infoPageIndex;
    m_preChallengePanel->SetActive(isInfo);
    m_postChallengePanel->SetActive(!isInfo);
    if (isInfo)
        DisplayInfoPage();
    else
        DisplayLeaderboardPage();
    RefreshButtons();
    UpdatePageInfo();
}

void UIScreen_EventDetails::DisplayInfoPage() {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    const PeriodicChallengeData& data = *event.GetChallengeData();
    const bool ownKnight = data.m_ChallengeKnight.UsePlayerKnight;
    m_description->SetText(event.GetFormattedEventDescription());
    m_enemyLevelText->SetText(ownKnight ? GameText::Format("STR_EVENT_ENEMY_LEVEL", event.Level())
                                        : GameText::Get("STR_EVENT_SPECIAL_KNIGHT"));
    m_loadoutHeader->SetText(GameText::Get(ownKnight ? "STR_EVENT_YOUR_LOADOUT" : "STR_EVENT_SPECIAL_LOADOUT"));
    ColourEnemyLevel();
    m_topPlayerWinText->SetText(
        data.m_ChallengeRewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopNPlayersWin, 0));
    DisplayTopRewards();

    constexpr ItemSlot kSlots[] = {ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Gun,
                                   ItemSlot::Weapon_Melee};
    const KnightState& knight = *event.GetKnightState();
    for (size_t i = 0; i < std::size(kSlots) && i < m_loadoutItems.size(); ++i)
        m_loadoutItems[i]->Show(knight.GetEquippedItem(kSlots[i]).get());
    m_pageTitle->SetText(GameText::Get(m_isMultiplayer ? "STR_ACTIVE_SEASON" : "STR_EVENT_ACTIVE"));
}

void UIScreen_EventDetails::DisplayTopRewards() {
    for (const auto& view : m_topTierRewards) view->Object().SetActive(false);
    const auto& rewards = m_periodicChallengeData->GetChallengeData()->m_ChallengeRewards.Rewards;
    if (m_isMultiplayer || rewards.empty()) return;
    const int seed = m_periodicChallengeData->Seed();
    for (size_t i = 0; i < rewards.front().size() && i < m_topTierRewards.size(); ++i) {
        const RewardList won = ServerRewardManager::GetRewardInstanceForRewardID(rewards.front()[i], seed);
        if (won.empty()) continue;
        m_topTierRewards[i]->Object().SetActive(true);
        m_topTierRewards[i]->ShowReward(won.front().get(), seed);
    }
}

void UIScreen_EventDetails::ColourEnemyLevel() {
    constexpr int kLevelsAStep = 3;
    const int behind = m_periodicChallengeData->Level() - m_periodicChallengeData->GetKnightState()->m_level;
    const int step = behind <= 0 ? 0 : (behind - 1) / kLevelsAStep + 1;
    if (m_enemyLevelTextColors.empty()) return;
    const Color colour = m_enemyLevelTextColors[std::min<size_t>(step, m_enemyLevelTextColors.size() - 1)];
    m_enemyLevelText->SetColor(colour);
    if (m_enemyLevelGlow) m_enemyLevelGlow->SetColor({colour.r / 2, colour.g / 2, colour.b / 2, colour.a});
}

void UIScreen_EventDetails::DisplayLeaderboardPage() {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    const auto& history = event.GetChallengeData()->m_ChallengeState.History;
    const int page = GetCurrentPage();
    if (page >= std::ssize(history)) return;
    const std::string& id = history[page];
    m_leaderboardPanel->RefreshEvent(id, true);
    if (IsShowingRunningOccurrence())
        return m_pageTitle->SetText(GameText::Get(m_isMultiplayer ? "STR_ACTIVE_SEASON" : "STR_EVENT_ACTIVE"));
    m_pageTitle->SetText(GameText::Get(m_isMultiplayer ? "STR_PREV_SEASON" : "STR_EVENT_PREVRESULTS"));
    m_pageInfo->SetText(event.GetFormattedChallengeNumberOrDateString(id, false));
}

bool UIScreen_EventDetails::IsShowingRunningOccurrence() const {
    return m_eventState == EventState::Enterable &&
           (GetCurrentPage() == m_infoPageIndex || GetCurrentPage() == m_latestChallengePageIndex);
}

void UIScreen_EventDetails::UpdatePageInfo() {
    if (IsShowingRunningOccurrence())
        m_pageInfo->SetText(Culture::ToUpper(
            Culture::Format(m_localisedEndsMsg, m_periodicChallengeData->GetFormattedTimeRemaining())));
}

// The buttons

void UIScreen_EventDetails::RefreshButtons() {
    m_selectOpponentButton->SetHighlighted(false);
    m_valourMedalButton->SetHighlighted(false);
    m_adButton->Object().SetActive(false);
    if (m_eventState != EventState::Enterable) {
        m_deployButtonLabel->SetText(GameText::Get("STR_DEPLOY"));
        m_deployButton->SetInteractable(false);
        m_rewardsButton->SetInteractable(false);
        m_selectOpponentLabel->SetText(GameText::Get("STR_LOADING"));
        m_selectOpponentButton->SetInteractable(false);
        return;
    }
    if (m_isMultiplayer)
        RefreshMultiplayerButtons();
    else
        RefreshAdvertButton();
    const bool ready = event_details::IsAuthenticated();
    m_deployButtonLabel->SetText(ready ? EventAttempt::DeployText(*m_periodicChallengeData)
                                       : GameText::Get("STR_DISCONNECTED"));
    m_deployButton->SetInteractable(ready);
    m_rewardsButton->SetInteractable(true);
}

void UIScreen_EventDetails::RefreshMultiplayerButtons() {
    constexpr int kFirstBattles = 3;
    const bool ready = event_details::IsAuthenticated();
    const bool chestTutorial = WargearTutorialsChecker::IsValorChestTutorialActive();
    const double battles = GameData::GetInstance().GetStatTracker().GetValue("MultiplayerBattlesEntered");
    m_selectOpponentLabel->SetText(GameText::Get(ready ? "STR_MP_SELECT_OPPONENT" : "STR_DISCONNECTED"));
    m_selectOpponentButton->SetInteractable(ready && !chestTutorial);
    m_selectOpponentButton->SetHighlighted(ready && !chestTutorial && battles < kFirstBattles);
    m_valourMedalButton->SetHighlighted(ready && chestTutorial);
}

void UIScreen_EventDetails::RefreshAdvertButton() {
    const GameDataPeriodicChallengeBase& event = *m_periodicChallengeData;
    const bool passUsedUp = ZRStoreManager::IsSubscriptionValid() && event.AttemptCount >= event.kFreeAttemptsWithPass;
    if (event.AttemptCount != 1 && !passUsedUp) return;
    const bool offered = event.HardCurrencyAttemptCount > 0 && EventAttempt::IsVideoOffered(event);
    EventAttempt::OfferVideo(*m_adButton, "STR_DEPLOY", offered);
}

void UIScreen_EventDetails::OnPlayButtonPressed() {
    if (GetState() != ZRUIScreenState::Active || ZRUIScreenManager::GetInstance().IsLoadingNextScreen() ||
        !m_periodicChallengeData || !m_playButtonInteractionEnabled || !m_periodicChallengeData->IsChallengeEnterable())
        return;
    EventAttempt::Pay(*m_periodicChallengeData, [screen = Ref(this)] {
        if (screen) screen->StartEvent();
    });
}

void UIScreen_EventDetails::StartEvent() {
    GameData& data = GameData::GetInstance();
    data.BeginPeriodicChallenge(m_periodicChallengeData);
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (data.IsPeriodicChallengeActive() && frontEnd) frontEnd->ExitFE();
}

void UIScreen_EventDetails::DisplayRewards() { UIActions::GoToScreen("EventRewards"); }

void UIScreen_EventDetails::MultiplayerGoToSelectOpponentScreen() {
    UIActions::GoToScreen("Multiplayer_SelectOpponent");
}

// A free attempt for a video

AdvertPoint UIScreen_EventDetails::AdPoint() const {
    return {.name = "DailyChallengeHome_FreeAttempt", .mission = m_periodicChallengeData->LeaderboardID()};
}

// A video would buy no attempt at an event that has ended since the page was opened.
void UIScreen_EventDetails::WatchAdForFreeAttempt() {
    if (!m_periodicChallengeData || !m_periodicChallengeData->IsChallengeEnterable()) return;
    AdPoint().ShowVideo(
        [screen = Ref(this)](bool isAllowReward) {
            if (screen) screen->FinishedWatchingAd(isAllowReward);
        },
        [screen = Ref(this)] {
            if (screen) screen->ClosedVideoAd();
        });
}

void UIScreen_EventDetails::FinishedWatchingAd(bool isAllowReward) {
    if (!isAllowReward) return;
    EventAttempt::AnnounceFreeAttempt(*m_periodicChallengeData, [screen = Ref(this)] {
        if (screen) screen->StartEvent();
    });
}

void UIScreen_EventDetails::ClosedVideoAd() { AdPoint().RecordClosed(); }

// The season's tokens

void UIScreen_EventDetails::RefreshTokenDisplay() {
    const GameDataMultiplayer& season = GameData::GetInstance().GetMultiplayerData();
    SceneUtil::SetActive(m_developerTokenPanel, false);
    m_tokenToolTipRoot->SetActive(false);
    m_tokenExtraMessageRoot->SetActive(false);
    m_tokenCounter->SetActive(false);
    const ZRCollectableCampaign* campaign =
        m_isMultiplayer && season.HasCollectables() ? season.CurrentCollectableCampaign() : nullptr;
    if (!campaign || !campaign->Introduced || campaign->Rewarded) return;

    m_tokenCounter->Setup(campaign->Reference, GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog, false);
    m_tokenCounter->SetActive(true);
    m_tokenCounter->Refresh();
    if (campaign->IsComplete())
        return GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog(campaign->Reference);

    const std::string token = GameText::Get("STR_COLLECTABLE_TOKEN_" + UpperCase(campaign->TokenReference) + "_PL");
    const int left = season.TokensRemainingThisSeason();
    if (left <= 0) {
        m_tokenExtraMessageRoot->SetActive(true);
        m_tokenExtraMessageText->SetText(GameText::Format("STR_MP_CHAOS_COLLECTION_NONE_LEFT", token));
        return;
    }
    m_tokenToolTipRoot->SetActive(true);
    m_tokenToolTipText->SetText(GameText::Format("STR_MP_CHAOS_COLLECTION_X_LEFT", left, token));
    m_tokenToolTipTweener->Play(true);
}

// The frame

void UIScreen_EventDetails::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (!m_periodicChallengeData) return GoHome();
    WatchAuthentication();
    UpdatePageInfo();
    if (!BackEnd::IfLoggedIn()) return GoHome();
    if (GetState() == ZRUIScreenState::Active) {
        if (!std::exchange(m_playedKnightAnim, true))
            WargearManagers::Get(KnightInstance::Player).PlayEquippedAnim(ItemSlot::Chest);
        m_leaderboardPanel->ProcessKnightProfileRequests();
        // It may end, or begin anew, while the player looks at it.
        if (!BackEnd::IsTimeOnItsWay()) Refresh(false, false);
    }
    if (m_isMultiplayer) ProcessMultiplayer();
    UpdateTierBar();
}

void UIScreen_EventDetails::GoHome() const {
    if (GetState() == ZRUIScreenState::Active) UIActions::GoBackToScreen("Home");
}

void UIScreen_EventDetails::WatchAuthentication() {
    const bool authenticated = event_details::IsAuthenticated();
    if (std::exchange(m_Authenticated, authenticated) == authenticated) return;
    m_playButtonInteractionEnabled = authenticated;
    RefreshButtons();
}

void UIScreen_EventDetails::ProcessMultiplayer() {
    const GameData& data = GameData::GetInstance();
    if (!data.GetMultiplayerData().HasPeriodicChallengeData()) return GoHome();
    if (data.GetMultiplayerData().IsValourCrateDataAvailable()) m_valourMedalButton->SetInteractable(true);
    if (IdleOnCurrentScreen() && !data.GetPlayerData().HasReceivedFreeValorMedals() &&
        data.GetTutorials().PlayerHasCompletedMultiplayerTutorial())
        GiveFreeMedals();
}

void UIScreen_EventDetails::GiveFreeMedals() {
    const GameData& data = GameData::GetInstance();
    GameDataPlayer& player = data.GetPlayerData();
    player.SetHasReceivedFreeValorMedals(true);
    const RewardPtr medals =
        data.GetRewardSystem().CreateRewardInstance("Free_Valor_Medals", {}, player.GetCurrentLevel());
    if (!medals) return;
    medals->Award(ItemCrateType::Bonus);
    UIScreen_OpenSalvage::EnterSalvageScreen();
}

void UIScreen_EventDetails::UpdateTierBar() {
    const int tier = m_periodicChallengeData->GetLBRankTier();
    if (std::exchange(m_rankShownInTier, tier) == tier || tier <= 0) return;
    m_tierBarTweener->Play(true);
    m_tierBar->Init(*m_periodicChallengeData, true);
}
