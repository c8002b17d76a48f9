#include "game/liveops/events/EventOverviewPanel.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventBanner.h"
#include "game/liveops/events/PeriodicChallengeRewardTier.h"
#include "game/online/facade/BackEnd.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"

void EventOverviewPanel::Describe(Fields<EventOverviewPanel>& f) {
    f.Base<Component>();
    FIELD(m_title).Required();
    FIELD(m_description).Required();
    FIELD(m_requirementsRoot).Required();
    FIELD(m_maxLevelText).Required();
    FIELD(m_maxGearText).Required();
    FIELD(m_andOrText).Required();
    FIELD(m_requirementsHighlight);
    FIELD(m_timerRoot).Required();
    FIELD(m_timerHighlightRed).Required();
    FIELD(m_timerHighlightGreen).Required();
    FIELD(m_timerText).Required();
    FIELD(m_levelWarningMessage).Required();
    FIELD(m_freeAttemptMessage).Required();
    FIELD(m_rewardsDisplay).Required();
    FIELD(m_rewardsGroup).Required();
    FIELD(m_rewardsTitle).Required();
    FIELD(m_specialEventImage).Required();
    FIELD(m_renegadeSpecialEventOverlay);
    FIELD(m_demonSpecialEventOverlay);
    FIELD(m_anniversarySpecialEventOverlay);
    FIELD(m_anniversaryLiverySpecialEventOverlay);
    FIELD(m_thessynSpecialEventOverlay);
    FIELD(m_currentRankPanel).Required();
    FIELD(m_currentRankIcon).Required();
    FIELD(m_currentRankName).Required();
    FIELD(m_currentRankTopN).Required();
    FIELD(m_eventIcon).Required();
    FIELD(m_background).Required();
    FIELD(m_button).Required();
    FIELD(m_normalBorder).Required();
    FIELD(m_glowingBorder).Required();
    FIELD(m_blackAndWhiteMaterial);
    FIELD(m_minutesToUseRed);
    FIELD(m_textColWhite);
    FIELD(m_textColGrey);
    FIELD(m_maxAmountOfFreeAttemptsMonthlyPass);
    OPERATION(GotoEventDetailsScreen);
}

EventOverviewPanel::State EventOverviewPanel::StateOf(const GameDataPeriodicChallengeBase& event) {
    const PeriodicChallengeData* data = event.GetChallengeData();
    if (!data || !data->m_ChallengeState.Active) return State::Inactive;
    if (event.isProcessingRewards() || event.TimeRemaining() <= TimeSpan::Zero()) return State::ProcessingRewards;
    const bool entered = event.AttemptCount > 0;
    if (event.DoesPlayerMeetRequirements()) return entered ? State::Available_Entered : State::Available_New;
    return entered ? State::Locked_AndEntered : State::LockedByRequirements;
}

void EventOverviewPanel::Setup(std::shared_ptr<GameDataPeriodicChallengeBase> event, State state) {
    m_challengeEvent = std::move(event);
    m_rewardsDisplay->SetupRewardsFromChallenge(*m_challengeEvent, 0);
    m_state = state;
    UpdateVisuals();
    if (m_challengeEvent->WasRecentlyEntered(0)) m_challengeEvent->RequestRankRefresh();
}

void EventOverviewPanel::ChangeState(State state) {
    m_state = state;
    if (m_challengeEvent) UpdateVisuals();
}

void EventOverviewPanel::UpdateVisuals() {
    ShowEvent();
    ShowSpecialEvent();
    ShowRequirements();
    ShowState();
    UpdateCurrentRank();
}

void EventOverviewPanel::ShowEvent() {
    const GameDataPeriodicChallengeBase& event = *m_challengeEvent;
    m_title->SetText(event.GetFormattedEventName());
    m_description->SetText(event.GetFormattedEventDescription());
    EventBanner::ShowIcon(*m_eventIcon, event);
    EventBanner::ShowPicture(*m_background, event);

    m_button->SetInteractable(true);
    SceneUtil::SetActive(m_requirementsHighlight, false);
    m_timerHighlightRed->SetActive(false);
    m_timerHighlightGreen->SetActive(false);
    m_currentRankPanel->SetActive(false);
    m_rankTier = -1;

    const bool warn = event.ShouldWarnPlayerAboutLevel();
    const bool isFree = event.AttemptCount == 0 || (ZRStoreManager::IsSubscriptionValid() &&
                                                    event.AttemptCount < m_maxAmountOfFreeAttemptsMonthlyPass);
    m_levelWarningMessage->SetActive(warn);
    m_freeAttemptMessage->SetActive(isFree && !warn);
}

void EventOverviewPanel::ShowSpecialEvent() {
    const std::shared_ptr<Sprite> overlay = [this]() -> std::shared_ptr<Sprite> {
        using enum PeriodicChallengeSpecialType;
        switch (m_challengeEvent->GetSpecialType()) {
        case Renegade: return m_renegadeSpecialEventOverlay;
        case Demon: return m_demonSpecialEventOverlay;
        case Anniversary: return m_anniversarySpecialEventOverlay;
        case AnniversaryLivery: return m_anniversaryLiverySpecialEventOverlay;
        case Thessyn: return m_thessynSpecialEventOverlay;
        case None:
        case CustomPlayerPatrol:
        case Multiplayer: break;
        }
        return nullptr;
    }();
    m_specialEventImage->Object().SetActive(overlay != nullptr);
    if (overlay) m_specialEventImage->SetSprite(overlay);
}

void EventOverviewPanel::ShowRequirements() {
    const PeriodicChallengeData* data = m_challengeEvent->GetChallengeData();
    if (!data) return;
    const PeriodicChallengeDef& def = data->m_ChallengeDef;
    m_requirementsRoot->SetActive(GameDataLevelling::GetPlayerLevelCap() >= def.MaxLevel);
    m_maxLevelText->SetText(std::to_string(def.MaxLevel));
    m_maxGearText->SetText(GameText::GetGearScoreString(def.MaxGearRating));
    const bool gearMatters = GameDataLevelling::GetMaxRealisticGearScore() >= def.MaxGearRating;
    m_maxGearText->Object().SetActive(gearMatters);
    m_andOrText->Object().SetActive(gearMatters);
    m_rewardsTitle->SetText(
        data->m_ChallengeRewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopNPlayersWin, 0));
}

void EventOverviewPanel::ShowState() {
    m_timerRoot->SetActive(TimerIsShown());
    switch (m_state) {
    case State::Available_New:
        m_timerHighlightGreen->SetActive(true);
        ShowColour(!m_challengeEvent->ShouldWarnPlayerAboutLevel());
        return UpdateCountdown();
    case State::Available_Entered: ShowColour(false); return UpdateCountdown();
    case State::ProcessingRewards:
    case State::LockedByRequirements:
    case State::Locked_AndEntered:
    case State::Inactive: return ShowGrey();
    case State::Unset: m_button->SetInteractable(false);
    }
}

void EventOverviewPanel::ShowColour(bool glowingBorder) {
    m_normalBorder->SetColor(Color::White());
    m_glowingBorder->Object().SetActive(glowingBorder);
    m_title->SetColor(m_textColWhite);
    m_description->SetColor(m_textColWhite);
    m_rewardsTitle->SetColor(m_textColWhite);
    m_rewardsGroup->SetAlpha(1);
    m_background->SetMaterial(nullptr);
}

void EventOverviewPanel::ShowGrey() {
    constexpr float kFadedRewards = 0.4f;
    m_normalBorder->SetColor(m_textColGrey);
    m_glowingBorder->Object().SetActive(false);
    m_title->SetColor(m_textColGrey);
    m_description->SetColor(m_textColGrey);
    m_rewardsTitle->SetColor(m_textColGrey);
    m_rewardsGroup->SetAlpha(kFadedRewards);
    m_background->SetMaterial(m_blackAndWhiteMaterial);
    m_freeAttemptMessage->SetActive(false);
}

void EventOverviewPanel::UpdateCountdown() {
    m_timerText->SetText(m_challengeEvent->GetFormattedTimeRemaining());
    if (m_challengeEvent->TimeRemaining() > TimeSpan::FromMinutes(m_minutesToUseRed)) return;
    m_timerHighlightGreen->SetActive(false);
    m_timerHighlightRed->SetActive(true);
}

void EventOverviewPanel::UpdateCurrentRank() {
    using Event = GameDataPeriodicChallengeBase;
    const bool entered = m_state == State::Available_Entered || m_state == State::Locked_AndEntered;
    const int tier = entered ? m_challengeEvent->GetLBRankTier() : -1;
    if (std::exchange(m_rankTier, tier) == tier) return;
    const PeriodicChallengeData* data = m_challengeEvent->GetChallengeData();
    m_currentRankPanel->SetActive(tier > 0 && data);
    if (tier <= 0 || !data) return;

    const PeriodicChallengeRewards& rewards = data->m_ChallengeRewards;
    const UIIcons& icons = UIIcons::GetInstance();
    m_currentRankIcon->SetSprite(icons.GetChallengeRankIcon(std::clamp(tier - 1, 0, icons.GetNumChallengeRanks() - 1)));
    m_currentRankName->SetText(Event::GetRankString(Event::RankStringType::Short, rewards.Context, tier));
    m_currentRankTopN->SetText(
        rewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopXPlayers, tier - 1));
    m_levelWarningMessage->SetActive(false);
}

void EventOverviewPanel::OnFrame(float) {
    if (!m_challengeEvent) return;
    if (TimerIsShown()) UpdateCountdown();
    UpdateCurrentRank();
}

void EventOverviewPanel::GotoEventDetailsScreen() {
    if (!m_challengeEvent || m_challengeEvent->GetChallengeID().empty()) return;
    // Its page would lead home at once. This way the player is asked to sign in, or told what is wrong.
    if (!BackEnd::IfLoggedIn()) return UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview");
    GameData::GetInstance().SetActivePeriodicChallenge(m_challengeEvent);
    UIActions::GoToScreen("EventDetails");
}
