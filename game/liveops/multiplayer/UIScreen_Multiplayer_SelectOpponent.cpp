/*
 * Lets the player choose a rival from a fetched list, brings that rival's knight up on a lift and
 * starts the match. BeginEnter asks for the list, and the static callback hands the answer to the
 * screen through s_instance, where the cards are filled and one is selected. A selection takes the
 * knight from the card or requests it from the back end, then sets off the lift, whose animation
 * events say when to change the model and when to give the controls back. m_isListOnItsWay,
 * m_isLiftMoving and IsLeft decide what a press or a late answer may still do. A paid rescan goes
 * through the same fetch, and Deploy passes the chosen rival to the season data before leaving the
 * front end.
 */
#include "game/liveops/multiplayer/UIScreen_Multiplayer_SelectOpponent.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/AnimationEvents.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/liveops/events/EventBanner.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/multiplayer/MultiplayerOpponentDataView.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"

namespace select_opponent {

constexpr AdvertPoint kAdvertRescan{.name = "Multiplayer_SelectOpponent_AdvertRescan"};
constexpr std::string_view kWargearView = "FEScreen_Wargear_Multiplayer";
constexpr std::string_view kBattlesStatistic = "MultiplayerBattlesEntered";
// Compared with <=, so the button is highlighted at 0, 1 and 2 battles entered and no longer at 3.
constexpr int kBattlesWithHighlightedDeploy = 2;
constexpr int kMiddleCard = 1;
// One below the first valid index, so that OverrideChallenge can clamp to it as the lower end of
// its range.
constexpr int kRandomChallenge = -1;

// Of the lift's clips.
constexpr int kLiftHasClosed = 1;
// Both numbers have to match the events in the clips, since OnLiftAnimationEvent ignores any
// other.
constexpr int kLiftIsOpen = 2;

constexpr int kPlayersReadyStance = 4;
constexpr int kRivalsReadyStance = 3;
constexpr float kStanceTime = 2;  // seconds, for both to draw themselves up

// Those on which a list that did not come is asked for again.
constexpr std::string_view kWaitingScreens[] = {"Multiplayer_SelectOpponent", "EventDetails", "SupplyRun",
                                                "EventRewards", "Wargear"};

// Kept over a look at their dossier or at the player's wargear.
struct Choice {
    // Weak, so that remembering a rival does not keep an old list's data alive. Once the rival is
    // gone, lock gives null and the default card is chosen.
    std::weak_ptr<MultiplayerOpponentData> rival;
};

GameDataMultiplayer& Duels() { return GameData::GetInstance().GetMultiplayerData(); }
WargearManager& RivalsDresser() { return WargearManagers::Get(KnightInstance::Opponent); }

void HideRival() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->DisableAllNPCKnightObjects();
}

}  // namespace select_opponent

void UIScreen_Multiplayer_SelectOpponent::Describe(Fields<UIScreen_Multiplayer_SelectOpponent>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_opponentViews).Required();
    FIELD(m_OpponentListLoadedElementsRoot).Required();
    FIELD(m_OpponentListLoadingElementsRoot).Required();
    FIELD(m_OpponentListError).Required();
    FIELD(m_rescanBtnText).Required();
    FIELD(m_deployButton).Required();
    FIELD(m_wargearButton).Required();
    FIELD(m_backButton).Required();
    FIELD(m_deployButtonLabel).Required();
    FIELD(m_bannerImage).Required();
    FIELD(m_eventTitle).Required();
    FIELD(m_eventSubTitle).Required();
    FIELD(m_eventIcon).Required();
    FIELD(m_helpButtonGlow).Required();
    FIELD(m_helpButtonTweener).Required();
    FIELD(m_helpBtnRoot).Required();
    FIELD(m_playerWargearScore).Required();
    FIELD(m_playerName).Required();
    FIELD(m_playerLevel).Required();
    FIELD(m_playerPoints).Required();
    FIELD(m_playerRankIcon).Required();
    FIELD(m_playerStatsInfo).Required();
    FIELD(m_rescanForGoldBtn).Required();
    FIELD(m_rescanWithVideoAd).Required();
    // The four fields without Required are tested before use or go through SceneUtil::SetActive.
    // The others are used without a test.
    FIELD(m_advertRescanIcon);
    FIELD(m_navButtonsInScreen).Required();
    FIELD(m_pvpWargearAlertRoot).Required();
    FIELD(m_matchHistoryDebugText);
    FIELD(m_overrideChallengeRoot);
    FIELD(m_overrideChallengeName);
    OPERATION(SelectOpponent);
    OPERATION(ReScanOpponentsListWithGold);
    OPERATION(RescanWithVideoAd);
    OPERATION(OnDeployBtnPressed);
    OPERATION(GoToWargearScreen);
    OPERATION(ShowFullAdvicePopup);
    OPERATION(OnTapOnPlayerKnight);
    OPERATION(OnTapOnOpponentKnight);
    OPERATION(OnPressNextGameplayChallengeBtn);
    OPERATION(OnPressPreviousGameplayChallengeBtn);
    OPERATION(OnLiftIsOpen);
}

// Coming and going

void UIScreen_Multiplayer_SelectOpponent::BeginEnter() {
    using namespace select_opponent;
    UIFrontEndScreen::BeginEnter();
    // The list callback is static and has no screen of its own, so it finds the current one
    // through this.
    s_instance = this;
    // The first rival of a visit must come up with the intro clip, not the switch clip, whatever
    // the last visit left behind.
    m_knightInitialIntroDone = m_isLiftMoving = false;
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    // May be null. The knight is then set up at once, with no lift movement and no freeze.
    m_liftAnimator = frontEnd ? frontEnd->GetNPCKnightLiftAnimator() : nullptr;
    if (m_liftAnimator) {
        // One that the last visit left unused would move the lift now.
        for (const char* trigger : {"IntroKnight", "SwitchKnight", "OutroKnight"})
            m_liftAnimator->ResetTrigger(trigger);
        // The callback stays with the lift's event object and may be called after this screen is
        // gone, hence the Ref and not a plain this.
        m_liftAnimator->Object().Get<ZRAnimationFinishedEvent>()->SetFinishedCallback(
            [screen = Ref(this)](int event) {
                if (screen)
                    screen->OnLiftAnimationEvent(event);
                else if (event == kLiftHasClosed)
                    HideRival();  // the screen has been unloaded meanwhile
            },
            false);
    }
    ToggleInteractibilityAllBtns(true);
    // OnDeployBtnPressed shuts this button, and a visit that ended in a match leaves it shut.
    // HasNewSeasonBegun reads it too, so a shut button would also hold back the change of season.
    m_backButton->SetInteractable(true);
    // Looked up before ShowPlayer and ShowSeason, which both read it. It may be null, and they
    // then leave out what depends on the season.
    m_multiplayerPeriodicChallenge = GameData::GetInstance().GetPeriodicChallengeCollection().GetPCByID("Multiplayer");
    for (MultiplayerOpponentDataView* card : m_opponentViews) card->ToggleSelection(false);
    // Kept in a member so that the button text, the payment and the analytics record all use the
    // same price.
    m_rescanOpponentsCost = Duels().GetRescanOpponentsCost();
    m_rescanBtnText->SetText(GameText::Format("STR_RESCAN_OPPONENT_LIST_COST",
                                              GameText::GetCurrencyString(ECurrencyType::Hard, m_rescanOpponentsCost)));
    if (m_matchHistoryDebugText) m_matchHistoryDebugText->Object().SetActive(false);
    SceneUtil::SetActive(m_overrideChallengeRoot, false);
    ShowPlayer();
    ShowSeason();
    RefreshHelpButton();
    // Must come before the fetch. Without a login FetchOpponents shows the empty state before it
    // returns, and the loading state would cover it if set afterwards.
    ShowCards(Cards::Loading);
    FetchOpponents(false);
}

void UIScreen_Multiplayer_SelectOpponent::Enter() {
    UIFrontEndScreen::Enter();
    const bool betterWargearWaits = GameData::GetInstance().GetInventory().CheckForPotentUnequippedPVPItems();
    m_pvpWargearAlertRoot->SetActive(betterWargearWaits);
    m_wargearButton->SetHighlighted(betterWargearWaits);
    // The list can arrive and start the lift before the page is up. The freeze made then passes
    // over the currency bar while the screen is inactive, so it is repeated here.
    if (m_isLiftMoving) FreezeKnightSelection(true);
}

void UIScreen_Multiplayer_SelectOpponent::BeginExit(ZRUIScreenActivate eScreenActivate) {
    UIFrontEndScreen::BeginExit(eScreenActivate);
    FreezeKnightSelection(true);
    // An answer to an earlier tap on a knight is no longer wanted once the player leaves.
    m_profileRequest.Forget();
    if (m_liftAnimator) m_liftAnimator->SetTrigger("OutroKnight");
}

void UIScreen_Multiplayer_SelectOpponent::Exit() {
    UIFrontEndScreen::Exit();
    // The freeze in BeginExit can shut the currency bar's buttons as well, and the bar is used
    // beyond this screen.
    UICurrencyBar::EnableButtons(true);
}

// For when another page came up in place of this one, which was then never entered, nor left. Its rival is on the way.
void UIScreen_Multiplayer_SelectOpponent::Deinit() {
    if (m_isLiftMoving && m_liftAnimator) m_liftAnimator->SetTrigger("OutroKnight");
}

// Inactive is ambiguous: it is the state after leaving, but also the one before the page is up,
// when a list may already come in. So it counts as left only when the manager's next screen is not
// this one.
bool UIScreen_Multiplayer_SelectOpponent::IsLeft() const {
    const ZRUIScreenState state = GetState();
    return state == ZRUIScreenState::ExitPending || state == ZRUIScreenState::FadingOut ||
           (state == ZRUIScreenState::Inactive && ZRUIScreenManager::GetInstance().GetNextScreen() != this);
}

void UIScreen_Multiplayer_SelectOpponent::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (GetState() == ZRUIScreenState::Active) m_profileRequest.Process();
    // ShowSeason stores the new index, which makes this test false again on the next frame.
    // Without that the list would be requested on every frame.
    if (HasNewSeasonBegun()) {
        ShowPlayer();
        ShowSeason();
        ShowCards(Cards::Loading);
        FetchOpponents(false);
    }
    // A login that comes while the player waits here.
    if (!SelectedCard() && !m_isListOnItsWay && BackEnd::IfLoggedIn()) FetchOpponents(false);
}

// What the last one's rivals would bring no longer holds. Whoever is on the way into a match, with the way back closed,
// fights it.
bool UIScreen_Multiplayer_SelectOpponent::HasNewSeasonBegun() const {
    return m_multiplayerPeriodicChallenge && m_multiplayerPeriodicChallenge->ChallengeIndex() != m_shownSeason &&
           m_backButton->InteractableFlag();
}

void UIScreen_Multiplayer_SelectOpponent::ShowSeason() {
    if (!m_multiplayerPeriodicChallenge) return;
    const GameDataPeriodicChallengeBase& season = *m_multiplayerPeriodicChallenge;
    m_shownSeason = season.ChallengeIndex();
    EventBanner::ShowPicture(*m_bannerImage, season);
    EventBanner::ShowIcon(*m_eventIcon, season);
    m_eventTitle->SetText(season.GetFormattedEventName());
    m_eventSubTitle->SetText(GameText::Format("STR_MP_SEASON_X", season.ChallengeIndex()));
}

void UIScreen_Multiplayer_SelectOpponent::ShowPlayer() {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    const KnightState& knight = *GameData::GetInstance().GetMainKnightState();
    m_playerStatsInfo->UpdateStatsBars(knight);
    m_playerWargearScore->SetText(GameText::GetGearScoreString(knight.CalcTotalGearScore()));
    m_playerLevel->SetText(std::to_string(player.GetCurrentLevel()));
    m_playerName->SetPlainText(player.GetKnightName());
    m_playerRankIcon->Object().SetActive(m_multiplayerPeriodicChallenge != nullptr);
    if (!m_multiplayerPeriodicChallenge) return;
    const GameDataPeriodicChallengeBase& season = *m_multiplayerPeriodicChallenge;
    m_playerPoints->Object().SetActive(season.GetPlayerScore() > 0);  // none before the first match
    m_playerPoints->SetText(fmt::format("{}: {}", GameText::Get("STR_MP_RANK_POINTS"), season.GetPlayerScore()));
    const int tier = season.GetLBRankTier();  // who is in none stands in the last
    // Tiers count from 1 and icons from 0. With five percentages a player without a tier is shown
    // as tier 5 and gets icon 4, while one in tier 1 gets icon 0.
    const int shownTier = tier == -1 ? static_cast<int>(season.GetAllRankPercentages().size()) : tier;
    m_playerRankIcon->SetSprite(UIIcons::GetInstance().GetMultiplayerRankIcon(shownTier - 1));
}

// The rivals

void UIScreen_Multiplayer_SelectOpponent::ShowCards(Cards cards) {
    // Exactly one of the three roots is active afterwards. The deploy button is opened for Shown
    // alone, whatever froze it before, so a caller that needs it frozen has to freeze after this
    // call.
    m_OpponentListLoadedElementsRoot->SetActive(cards == Cards::Shown);
    m_OpponentListLoadingElementsRoot->SetActive(cards == Cards::Loading);
    m_OpponentListError->Object().SetActive(cards == Cards::None);
    const bool ready = cards == Cards::Shown;
    const int battles =
        static_cast<int>(GameData::GetInstance().GetStatTracker().GetValue(select_opponent::kBattlesStatistic));
    m_deployButton->SetInteractable(ready);
    m_deployButton->SetHighlighted(ready && battles <= select_opponent::kBattlesWithHighlightedDeploy);
    m_deployButtonLabel->SetText(ready && m_multiplayerPeriodicChallenge
                                     ? EventAttempt::DeployText(*m_multiplayerPeriodicChallenge)
                                     : GameText::Get("STR_LOADING"));
}

// Without a login nobody would answer, and the request would only return at once. A new list that has been paid for is
// still owed then.
void UIScreen_Multiplayer_SelectOpponent::FetchOpponents(bool clearExistingList) {
    // Collects the demand and does not overwrite it. If a rescan is paid for and the login is
    // gone, the flag stays true; when Process later calls with false, the request still goes out
    // asking for a new list, and only then is the flag cleared.
    m_isNewListOwed |= clearExistingList;
    if (!BackEnd::IfLoggedIn()) return SetupOpponentsUI(nullptr);
    // Set before the request, because SetupOpponentsUI clears it. Were the answer to come within
    // the call, setting it afterwards would leave it true for good.
    m_isListOnItsWay = true;
    select_opponent::Duels().FetchOpponentList(CALLBACK_OnOpponentListReceived, std::exchange(m_isNewListOwed, false),
                                               false);
    // CanRescan is false while a list is on its way, so this shuts the rescan buttons until the
    // answer refreshes them.
    RefreshRescanButtons();
}

// Takes the answer for whichever screen s_instance names now. The cards are filled only if that
// screen has not been left, but an empty or null answer can lead to a new request even from the
// other waiting pages.
void UIScreen_Multiplayer_SelectOpponent::CALLBACK_OnOpponentListReceived(const MultiplayerOpponentList* opponents) {
    // An answer that comes during a match, or with the front end gone, is dropped without another
    // try.
    if (Global::IsInGame() || !FrontEnd::GetInstance()) return;
    if (s_instance && !s_instance->IsLeft()) s_instance->SetupOpponentsUI(opponents);
    if (opponents && !opponents->empty()) return;
    const std::string screen = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
    // Asks again straight away, this time for a new list, as long as the player is on one of the
    // waiting pages. Without a login nothing is sent from here; Process takes the search up again
    // once there is one.
    if (s_instance && BackEnd::IfLoggedIn() && std::ranges::count(select_opponent::kWaitingScreens, screen))
        s_instance->FetchOpponents(true);
}

void UIScreen_Multiplayer_SelectOpponent::SetupOpponentsUI(const MultiplayerOpponentList* opponents) {
    using namespace select_opponent;
    // Cleared first, since the rescan buttons and the deploy button are set from it further down.
    m_isListOnItsWay = false;
    const size_t count = opponents ? opponents->size() : 0;
    // Cards beyond the end of the list are given null, so that no earlier rival stays on them.
    // With three cards and two rivals the third is emptied.
    for (size_t i = 0; i < m_opponentViews.size(); ++i)
        m_opponentViews[i]->Setup(i < count ? (*opponents)[i] : nullptr);
    if (count == 0) {
        m_OpponentListError->SetText(GameText::Get("STR_SEARCHING_FOR_OPPONENTS"));
        ShowCards(Cards::None);
        return RefreshRescanButtons();
    }
    ShowCards(Cards::Shown);
    KeyNavigation::Forget(Object());  // while there was nobody to fight, it could only begin beside the matter
    // Has to come before the selection, because SelectOpponent refuses a card that is not
    // selectable.
    FreezeKnightSelection(false);
    // SelectOpponent does nothing for the index already selected. Without this reset a new rival
    // on the same card would never be brought up.
    m_selectedOpponentIndex = -1;
    // Compares pointers, not player IDs. The earlier choice is found only if the list still holds
    // the same object; the same player in a newly built entry counts as somebody else.
    const auto chosen = std::ranges::find(*opponents, PerRun<Choice>().rival.lock());
    if (chosen != opponents->end()) return SelectOpponent(static_cast<int>(chosen - opponents->begin()));
    // Two or more rivals give index 1, a single one gives index 0.
    SelectOpponent(count > kMiddleCard ? kMiddleCard : 0);
}

MultiplayerOpponentDataView* UIScreen_Multiplayer_SelectOpponent::SelectedCard() const {
    if (m_selectedOpponentIndex < 0 || m_selectedOpponentIndex >= static_cast<int>(m_opponentViews.size()))
        return nullptr;
    MultiplayerOpponentDataView* card = m_opponentViews[m_selectedOpponentIndex];
    // The index can outlive its rival when a new list empties the card, so a card without data
    // counts as no selection.
    return card->GetOpponentData() ? card : nullptr;
}

void UIScreen_Multiplayer_SelectOpponent::SelectOpponent(int index) {
    // Refusing the current index keeps a second tap from running the lift again for the same
    // knight.
    if (IsLeft() || index == m_selectedOpponentIndex || index < 0 || index >= static_cast<int>(m_opponentViews.size()))
        return;
    MultiplayerOpponentDataView& card = *m_opponentViews[index];
    if (!card.GetSelectable() || !card.GetOpponentData()) return;
    for (MultiplayerOpponentDataView* each : m_opponentViews) each->ToggleSelection(each == &card);
    m_selectedOpponentIndex = index;
    PerRun<select_opponent::Choice>().rival = card.GetOpponentData();

    const MultiplayerOpponentData& opponent = *card.GetOpponentData();
    // A rival may come with the list but without a knight. The knight is then requested by player
    // ID, and the callback goes on with the same lift step as below.
    if (!opponent.m_knightState) return RequestOpponentKnight(opponent.GSPlayerID);
    m_selectedOpponentKnightState = opponent.m_knightState;
    TriggerLiftSwitchPlusKnightStateUpdate(*m_selectedOpponentKnightState);
}

void UIScreen_Multiplayer_SelectOpponent::RequestOpponentKnight(const std::string& playerID) {
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd) return;
    // This also shuts the deploy button, so that no match begins while the knight is still
    // awaited.
    ShowCards(Cards::Loading);
    // The callback reads the downloaded profile from the back end, so the last rival's must be out
    // of the way before the request goes out.
    backEnd->ClearDownloadedKnightProfile();
    backEnd->RequestKnightProfile(playerID, [screen = Ref(this), backEnd = Ref(backEnd)](bool received) {
        // The answer can outlast the screen, the back end or the visit, and in each case there is
        // nothing left to show it on.
        if (!screen || !backEnd || screen->IsLeft()) return;
        screen->ShowCards(Cards::Shown);
        // ShowCards has just opened the deploy button. The freeze is therefore set after it, and
        // from the lift's state, as the lift may still be moving for an earlier rival.
        screen->FreezeKnightSelection(screen->m_isLiftMoving);
        if (!received) return;
        screen->m_selectedOpponentKnightState = backEnd->GetDownloadedKnightProfile()->GetKnightState();
        screen->TriggerLiftSwitchPlusKnightStateUpdate(*screen->m_selectedOpponentKnightState);
    });
}

void UIScreen_Multiplayer_SelectOpponent::OnTapOnPlayerKnight() {
    const BackEnd* backEnd = BackEnd::IfLoggedIn();
    const MultiplayerOpponentDataView* card = SelectedCard();
    // A tap on the player's own knight also depends on the selected card, so it is ignored while
    // the cards are frozen, as they are during a lift movement.
    if (backEnd && card && card->GetSelectable()) m_profileRequest.Send(backEnd->NakamaUserID());
}

void UIScreen_Multiplayer_SelectOpponent::OnTapOnOpponentKnight() {
    const MultiplayerOpponentDataView* card = SelectedCard();
    if (BackEnd::IfLoggedIn() && card && card->GetSelectable())
        m_profileRequest.Send(card->GetOpponentData()->GSPlayerID);
}

// The lift

void UIScreen_Multiplayer_SelectOpponent::TriggerLiftSwitchPlusKnightStateUpdate(const KnightState& knight) {
    // Both calls pass the knight that m_selectedOpponentKnightState points to, so the livery is
    // read from and applied to the same object.
    if (knight.HasSpecialLiveryEquipped())
        m_selectedOpponentKnightState->ApplySpecialLivery(knight.m_currentSpecialLivery);
    if (!m_liftAnimator) return SetupOpponentKnight();
    m_isLiftMoving = true;
    FreezeKnightSelection(true);
    // For every rival after the first of a visit the lift has to close before the model changes,
    // so only the trigger is set here and OnLiftIsClosed does the dressing.
    if (std::exchange(m_knightInitialIntroDone, true)) return m_liftAnimator->SetTrigger("SwitchKnight");
    // For the first rival there is no closing to wait for, so the knight is dressed before the
    // lift starts.
    SetupOpponentKnight();
    m_liftAnimator->SetTrigger("IntroKnight");
}

void UIScreen_Multiplayer_SelectOpponent::OnLiftAnimationEvent(int event) {
    if (event == select_opponent::kLiftHasClosed) OnLiftIsClosed();
    if (event == select_opponent::kLiftIsOpen) OnLiftIsOpen();
}

void UIScreen_Multiplayer_SelectOpponent::OnLiftIsOpen() {
    m_isLiftMoving = false;
    // On a page being left this would open the controls that BeginExit has just shut.
    if (!IsLeft()) FreezeKnightSelection(false);
}

void UIScreen_Multiplayer_SelectOpponent::OnLiftIsClosed() {
    // The same event ends the closing half of a switch and the way out. On a page still in use the
    // next rival is dressed now; on one that has been left the model is hidden.
    IsLeft() ? select_opponent::HideRival() : SetupOpponentKnight();
}

void UIScreen_Multiplayer_SelectOpponent::SetupOpponentKnight() {
    using namespace select_opponent;
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (!frontEnd || !m_selectedOpponentKnightState) return;
    frontEnd->SetupKnight(FEKnightLocation::Multiplayer, nullptr, false);
    // The mesh family decides which scene objects are enabled and which are dressed. Knight and
    // reflection are fetched for the same family, so that the two match.
    const KnightModel::MeshType family = m_selectedOpponentKnightState->m_knightMesh;
    frontEnd->EnableCorrectNPCKnightObjects(family);
    RivalsDresser().Init(m_selectedOpponentKnightState,
                         frontEnd->GetKnightObject(family, ReflectionState::Unreflected, NPCType::NPCKnight),
                         frontEnd->GetKnightObject(family, ReflectionState::Reflected, NPCType::NPCKnight), true);
    RivalsDresser().RefreshKnight();
}

// The buttons

void UIScreen_Multiplayer_SelectOpponent::ToggleInteractibilityAllBtns(bool on) {
    for (UINavButton* button : m_navButtonsInScreen) button->SetInteractable(on);
    // Before the page is up another may still overtake it, and nobody would give the bar's back.
    if (GetState() != ZRUIScreenState::Inactive) UICurrencyBar::EnableButtons(on);
    m_helpBtnRoot->SetActive(on);
    SceneUtil::SetActive(m_advertRescanIcon, on);
    // Opening everything must not open the deploy button while there is nobody to fight or the
    // list is about to be replaced.
    if (on && (!SelectedCard() || m_isListOnItsWay)) m_deployButton->SetInteractable(false);
    // The rescan buttons have conditions of their own, the login, the list and the lift, so they
    // are set last to override the general switch.
    if (on) RefreshRescanButtons();
}

void UIScreen_Multiplayer_SelectOpponent::FreezeKnightSelection(bool freeze) {
    // Cards and buttons are frozen and freed together, so a caller needs only this one call.
    // Freeing them still leaves the deploy and rescan buttons to their own conditions.
    for (MultiplayerOpponentDataView* card : m_opponentViews) card->ToggleSelectable(!freeze);
    ToggleInteractibilityAllBtns(!freeze);
}

bool UIScreen_Multiplayer_SelectOpponent::IsRescanWithAdvertAvailable() {
    // Both must hold: a video is ready to play, and the season data still allows another such
    // rescan. OnPaidForRescanSuccessful reports each one used.
    return ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable() && select_opponent::Duels().IsVideoAdRescanAllowed();
}

bool UIScreen_Multiplayer_SelectOpponent::CanRescan() const { return !m_isListOnItsWay && BackEnd::IfLoggedIn(); }

void UIScreen_Multiplayer_SelectOpponent::RefreshRescanButtons() {
    // The gold button stays visible even when it cannot be pressed, whereas the advert button
    // disappears when no video can be offered.
    m_rescanForGoldBtn->SetActive(true);
    m_rescanWithVideoAd->SetActive(IsRescanWithAdvertAvailable());
    for (SceneObject* button : {m_rescanForGoldBtn.Get(), m_rescanWithVideoAd.Get()})
        if (UINavButton* pressed = button->Get<UINavButton>()) pressed->SetInteractable(CanRescan() && !m_isLiftMoving);
}

void UIScreen_Multiplayer_SelectOpponent::ReScanOpponentsListWithGold() {
    // Tested again at the press, since the login may have been lost after the buttons were last
    // refreshed.
    if (!CanRescan()) return;
    // An earlier rescan by video leaves this true, and a purchase with gold would then be recorded
    // as an advert.
    m_ScannedWithAdvert = false;
    // A new season brings other rivals by itself.
    const auto isStillNeeded = [screen = Ref(this), season = m_shownSeason] {
        // The season is copied at the moment of the press. Pressed in season 12 with 13 shown by
        // now, this gives false, as it does when the screen is gone.
        return screen && screen->m_shownSeason == season;
    };
    UIActions::SpendCurrency("STR_RESCAN_DIALOG_BODY", true, m_rescanOpponentsCost, 0, 0,
                             [screen = Ref(this)] {
                                 if (screen) screen->OnPaidForRescanSuccessful();
                             },
                             {.isStillNeeded = isStillNeeded});
}

void UIScreen_Multiplayer_SelectOpponent::RescanWithVideoAd() {
    using namespace select_opponent;
    if (!CanRescan()) return;
    kAdvertRescan.ShowVideo(
        [screen = Ref(this)](bool allowed) {
            // The screen can be unloaded while the video runs. No rescan follows then, nor when
            // the video was not allowed to count.
            if (screen && allowed) {
                screen->m_ScannedWithAdvert = true;
                screen->OnPaidForRescanSuccessful();
            }
            // Recorded in either case, and also without the screen, because the advert point does
            // not belong to it.
            kAdvertRescan.RecordFinished(allowed);
        },
        [] { kAdvertRescan.RecordClosed(); });
}

void UIScreen_Multiplayer_SelectOpponent::OnPaidForRescanSuccessful() {
    if (Global::IsInGame()) return;
    constexpr std::string_view kTransaction = "MP Rescan Opponents";
    // A rescan by advert is recorded at a price of 0 and one by gold at the price on the button,
    // so m_ScannedWithAdvert must be right before this is called.
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        m_ScannedWithAdvert ? AnalyticsHelper::CreatePurchaseTransaction(kTransaction, "Advert", ECurrencyType::Soft, 0)
                            : AnalyticsHelper::CreatePurchaseTransaction(kTransaction, "Gold", ECurrencyType::Hard,
                                                                         m_rescanOpponentsCost),
        false);
    if (m_ScannedWithAdvert) select_opponent::Duels().IncreaseAmountOfVideoAdRescansDone();
    // Comes after the advert count has gone up, so that the saved game includes the rescan just
    // used.
    GameData::GetInstance().RequestSaveGame();
    ShowCards(Cards::Loading);
    // What has been paid for must be a new list. If the login is gone by now, FetchOpponents keeps
    // that demand for later.
    FetchOpponents(true);
}

void UIScreen_Multiplayer_SelectOpponent::GoToWargearScreen() {
    // Set before the change of screen, so that the mode already stands when the wargear page
    // begins to open.
    UIActions::SetWargearScreenMode(WargearScreenMode::Multiplayer);
    UIActions::GoToScreen("Wargear");
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera(select_opponent::kWargearView, false);
}

void UIScreen_Multiplayer_SelectOpponent::RefreshHelpButton() {
    const bool isNew = !GameData::GetInstance().GetPlayerData().HasSeenMultiplayerAdviceLong();
    m_helpButtonGlow->SetActive(isNew);
    if (isNew)
        m_helpButtonTweener->Play(true);
    else
        m_helpButtonTweener->Reset();
}

void UIScreen_Multiplayer_SelectOpponent::ShowFullAdvicePopup() {
    GameData::GetInstance().GetPlayerData().SetHasSeenMultiplayerAdviceLong(true);
    GameData::GetInstance().RequestSaveGame();
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_MultiplayerTips_Long"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
    // The flag has been set above, so this puts out the glow and stops the button's animation at
    // once.
    RefreshHelpButton();
}

void UIScreen_Multiplayer_SelectOpponent::OverrideChallenge(int index) {
    const GameDataLevel* level =
        m_multiplayerPeriodicChallenge
            ? GameData::GetInstance().GetLevelByID(
                  GameData::GetSceneIDForPeriodicChallengeType(*m_multiplayerPeriodicChallenge))
            : nullptr;
    // With four challenges the range is -1 to 3, so 7 becomes 3 and -5 becomes -1. Without a
    // level, or with an empty one, both ends are -1 and the result is random.
    m_devChallengeIndexOverride =
        std::clamp(index, select_opponent::kRandomChallenge, level ? level->GetNumChallenges() - 1 : -1);
    // A null level can only give the random index, so the level is never used here without being
    // there.
    const GameDataChallenge* challenge = m_devChallengeIndexOverride == select_opponent::kRandomChallenge
                                             ? nullptr
                                             : level->GetChallenge(m_devChallengeIndexOverride);
    if (m_overrideChallengeName)
        m_overrideChallengeName->SetText("Gameplay Override:\n" + (challenge ? challenge->GetID() : "Random"));
}

// The way into the match

void UIScreen_Multiplayer_SelectOpponent::OnDeployBtnPressed() {
    GameData::GetInstance().SetJustPlayedMultiplayer();
    FreezeKnightSelection(true);
    m_profileRequest.Forget();  // a dossier would open on the way into the match
    // Besides closing the way back, this makes HasNewSeasonBegun false, so that a change of season
    // does not replace the rivals during the wait in Deploy.
    m_backButton->SetInteractable(false);
    StartRoutine(Deploy());
}

Routine UIScreen_Multiplayer_SelectOpponent::Deploy() {
    using namespace select_opponent;
    MultiplayerOpponentDataView* card = SelectedCard();
    // The order matters: the season is begun only once there is a rival to fight. If either is
    // missing, the controls shut by the press are given back and the player stays here.
    if (!card || !BeginSeason()) {
        m_backButton->SetInteractable(true);
        FreezeKnightSelection(false);
        co_return;
    }
    WargearManagers::Get(KnightInstance::Player).SetStanceAnim(kPlayersReadyStance);
    RivalsDresser().SetStanceAnim(kRivalsReadyStance);
    // Held by this copy over the wait, as the card could be given another rival, or none, in those
    // seconds.
    const std::shared_ptr<MultiplayerOpponentData> opponent = card->GetOpponentData();
    co_await Wait::Seconds(kStanceTime);

    Duels().SetCurrentOpponent(opponent);
    // A knight that came with the list is preferred. Otherwise the one downloaded for the selected
    // card is used.
    RivalsDresser().SetKnightState(opponent->m_knightState ? opponent->m_knightState : m_selectedOpponentKnightState);
    Analytics::GetCastedInstance().ReportMultiplayerMatchStarted(
        EnumName(opponent->Difficulty), m_selectedOpponentIndex, m_multiplayerPeriodicChallenge->ChallengeIndex());
    // Comes last, after the rival has been handed over and the start reported.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ExitFE();
}

// The first matches are lessons, until the player has been through one.
bool UIScreen_Multiplayer_SelectOpponent::BeginSeason() {
    if (!m_multiplayerPeriodicChallenge) return false;
    GameData& data = GameData::GetInstance();
    const bool hasLearnt = data.GetTutorials().PlayerHasCompletedMultiplayerTutorial();
    // A successful start is not enough by itself: the challenge must also read as active
    // afterwards, or Deploy treats it as failed.
    return data.BeginPeriodicChallenge(m_multiplayerPeriodicChallenge, hasLearnt ? "" : c_tutorialChallengeName,
                                       m_devChallengeIndexOverride) &&
           data.IsPeriodicChallengeActive();
}
