/*
 * Fills the calendar of daily rewards and answers its buttons. SetupAndQueueDialog corrects the
 * day in the reply, rebuilds the row, the tiles, the VIP banner, the subtitle and the buttons from
 * it, and then queues the dialog. m_isPopulated turns away a second fill until Close clears it,
 * unless the fill is forced. The handlers pass the player's choice to DailyRewards; a claim leaves
 * the dialog open to wait, while the other choices close it. In the SuggestSocialConnection mode
 * OnFrame looks out for a login and then has the service show the dialog again.
 */
#include "game/screens/mission/rewards/UIDialog_DailyRewards.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/online/facade/BackEnd.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

using TimeStates = DailyRewardTile::TimeStates;

namespace daily_rewards_dialog {

// How far ShowTiles looks ahead when the days fetched for the row hold no milestone after
// tomorrow.
constexpr int kMilestoneSearch = 30;  // days
// The day index is clamped to this, so the sums that add days to it stay far from overflowing an
// int.
constexpr int kLastDay = 1'000'000;   // whatever a reply says

// Takes null, because the scene may leave out the buttons that Describe does not require.
void ShowButton(ZRUIScreenButton* button, bool shown) {
    if (button) button->Object().SetActive(shown);
}

}  // namespace daily_rewards_dialog

void UIDialog_DailyRewards::Describe(Fields<UIDialog_DailyRewards>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_dotTemplate).Required();
    FIELD(m_rewardTile_Today).Required();
    FIELD(m_rewardTile_Tomorrow).Required();
    FIELD(m_rewardTile_Milestone).Required();
    FIELD(m_vipBanner).Required();
    FIELD(m_rewardDotContainer).Required();
    FIELD(m_leftDotBookend).Required();
    FIELD(m_pastRewardsToShow);
    FIELD(m_futureRewardsToShow);
    FIELD(m_connectHintText);
    FIELD(m_devCancelButton);
    FIELD(m_claimButton).Required();
    FIELD(m_improveButton);
    FIELD(m_notNowButton).Required();
    FIELD(m_neverButton).Required();
    FIELD(m_connectButton).Required();
    FIELD(m_backButton).Required();
    FIELD(m_claimWaitSpinner);
    FIELD(m_connectTooltipObject);
    FIELD(m_animDelayPerDot);
    FIELD(m_dialogDisplaySound);
    FIELD(m_subtitle).Required();
    FIELD(m_secondsToWaitForClaimResponse);
    FIELD(m_claimErrorDialogDef).Required();
    OPERATION(UI_ClaimRewardPressed);
    OPERATION(UI_NotNowPressed);
    OPERATION(UI_NeverPressed);
    OPERATION(UI_ConnectPressed);
    OPERATION(UI_BackPressed);
}

// Gives null for an empty set ID, which is how a day without a reward reaches the tiles and the
// banner. The reward is made for the player's level at the time of the fill.
RewardPtr UIDialog_DailyRewards::MakeReward(const std::string& setID) {
    if (setID.empty()) return nullptr;
    const GameData& data = GameData::GetInstance();
    return data.GetRewardSystem().CreateRewardInstance(setID, "", data.GetPlayerData().GetCurrentLevel(), true);
}

// The calendar

void UIDialog_DailyRewards::SetupAndQueueDialog(DisplayModes mode, DailyRewardResponse reply, Situation situation,
                                                bool forceRepopulate) {
    if (m_isPopulated && !forceRepopulate) return;
    // Close leaves the old dots standing, and AddDot only adds more, so they have to go before a
    // new row is built.
    DestroyAllTiles();
    m_currentDisplayMode = mode;

    // A reference into the reply, so the clamp and the step back below also hold for all the Show
    // methods that are given the reply.
    int& today = reply.IndexOfCurrentReward;
    today = std::clamp(today, 0, daily_rewards_dialog::kLastDay);
    // Once today's has been claimed the reply is about the next day, but the row still shows what was just received.
    const int lastClaimed = GameData::GetInstance().GetPlayerData().DR_GetLastRewardIndex_Reg();
    // With today's reward claimed, an index of 5 and a last claimed index of 4, the row shows day
    // 4 as claimed. If the last claimed index is already 5, the day stays. The lower bound of 2
    // keeps the step from going below day 1.
    if (!situation.regularRewardAvailable && today >= 2 && lastClaimed < today) --today;
    const auto state = situation.regularRewardAvailable ? TimeStates::Today : TimeStates::TodayClaimed;

    ShowRow(reply, state);
    ShowTiles(reply, state);
    ShowVIPBanner(reply, situation);
    ShowSubtitle(situation);
    // A VIP reward counts as claimable only for a player who is a VIP; for others the banner
    // merely shows it.
    ShowButtons(situation.regularRewardAvailable || (situation.isVIP && situation.vipRewardAvailable));
    m_isPopulated = true;
    ZRUIDialogManager::QueueDialog(this, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UIDialog_DailyRewards::ShowRow(const DailyRewardResponse& reply, TimeStates todaysState) {
    const int day = reply.IndexOfCurrentReward;
    // Day 1 has no days before it and day 2 has one; from day 3 on the default limit of 2 applies.
    const Days past = reply.GetPastRewards(std::min(day - 1, m_pastRewardsToShow));
    const auto today = reply.GetTodaysReward();
    const Days future = reply.GetFutureRewards(m_futureRewardsToShow);
    // Each of the two bookends is half as wide as a dot, so together they take the room of one.
    // With 2 past and 12 future days the container is split into 2 + 12 + 1 + 1 = 16 parts: at a
    // width of 1600 a dot gets 100 and the left bookend 50.
    constexpr float kBookends = 2 * 0.5f;
    const float width =
        UIRect::Of(*m_rewardDotContainer).Width() / (static_cast<float>(past.size() + future.size()) + 1 + kBookends);
    m_leftDotBookend->MinWidth.EndValue = width / 2;
    m_leftDotBookend->RestartWithDelay(true);
    // Without a reward for today the row gets no dots at all, although the bookend has its width
    // by now.
    if (!today) return;

    // Counts the dots from the left across all three groups; AddDot derives both the place and the
    // delay from it.
    int number = 0;
    for (const auto& info : past) {
        // On day 5 with two past days, numbers 0 and 1 become days 3 and 4.
        const int itsDay = day - static_cast<int>(past.size()) + number;
        AddDot(number++, width, info, TimeStates::Past, itsDay, false);
    }
    // Today and the future days keep their special mark, whereas past days are passed without it.
    AddDot(number++, width, *today, todaysState, day, today->IsSpecial);
    int later = day;
    for (const auto& info : future) AddDot(number++, width, info, TimeStates::Future, ++later, info.IsSpecial);
}

// Adds one day to the row and remembers it in m_dotsList, through which DestroyAllTiles finds it
// later.
void UIDialog_DailyRewards::AddDot(int number, float width, const ZRDailyRewardsList::DailyRewardInfo& info,
                                   TimeStates state, int day, bool special) {
    constexpr int kSiblingsBefore = 2;  // the bookend and the template
    DailyRewardTile& dot = CopyOf(*m_dotTemplate, {.parent = m_rewardDotContainer});
    dot.Object().SetSiblingIndex(number + kSiblingsBefore);
    dot.Display_DotMode(MakeReward(info.RewardID).get(), state, day, special);
    // A dot without this tween keeps the width of the template. Otherwise the dots grow one after
    // another from the left: at 0.2 seconds per dot, number 0 starts at once and number 3 after
    // 0.6 seconds.
    if (ZRTweenLayout* growth = dot.Object().Get<ZRTweenLayout>()) {
        growth->MinWidth.EndValue = width;
        growth->delay = m_animDelayPerDot * static_cast<float>(number);
        growth->RestartWithDelay(true);
    }
    m_dotsList.push_back(&dot);
}

// Fills the three large tiles. The days come from the same reply as the row, but the milestone may
// lie beyond the last dot.
void UIDialog_DailyRewards::ShowTiles(const DailyRewardResponse& reply, TimeStates todaysState) {
    const int day = reply.IndexOfCurrentReward;
    const bool still = m_currentDisplayMode == DisplayModes::SuggestSocialConnection;
    const auto show = [&](DailyRewardTile& tile, const std::string& rewardID, TimeStates state, int itsDay) {
        tile.Display_TileMode(MakeReward(rewardID).get(), state, itsDay, still);
    };
    // All three are hidden first, so a tile for which this reply has no reward does not keep what
    // an earlier fill put there.
    m_rewardTile_Today->Hide();
    m_rewardTile_Tomorrow->Hide();
    m_rewardTile_Milestone->Hide();
    if (const auto today = reply.GetTodaysReward()) show(*m_rewardTile_Today, today->RewardID, todaysState, day);

    // Tomorrow has its own tile, so a milestone comes after it.
    const auto nextMilestone = [](const Days& days) {
        // The start is limited by the size, so an empty list gives its end instead of a place
        // beyond it.
        return std::find_if(days.begin() + std::min<ptrdiff_t>(1, std::ssize(days)), days.end(),
                            [](const auto& info) { return info.IsSpecial; });
    };
    Days future = reply.GetFutureRewards(m_futureRewardsToShow);
    // The longer list also begins with tomorrow, so the tile for tomorrow can be taken from
    // either. The search is run again below because its result points into the list that is
    // replaced here.
    if (nextMilestone(future) == future.end()) future = reply.GetFutureRewards(daily_rewards_dialog::kMilestoneSearch);
    if (!future.empty()) show(*m_rewardTile_Tomorrow, future.front().RewardID, TimeStates::Future, day + 1);
    // Index 0 is tomorrow, hence the 1: on day 5 a milestone at index 3 falls on day 5 + 3 + 1 =
    // 9. If the longer search finds none either, the tile stays hidden.
    if (const auto milestone = nextMilestone(future); milestone != future.end())
        show(*m_rewardTile_Milestone, milestone->RewardID, TimeStates::NextMilestone,
             day + static_cast<int>(milestone - future.begin()) + 1);
}

// Whether a VIP reward is still open is asked first: if not, VIPs and others alike see tomorrow's.
// Otherwise today's is shown, in the form for a VIP or for someone who is not. A missing day
// becomes an empty ID and so a null reward. The loyalty level is raised to at least 1.
void UIDialog_DailyRewards::ShowVIPBanner(const DailyRewardResponse& reply, Situation situation) {
    const int loyalty = std::max(1, GameData::GetInstance().GetPlayerData().GetVIPLevel());
    const auto today = reply.GetTodaysReward();
    const Days future = reply.GetFutureRewards(1);
    if (!situation.vipRewardAvailable)
        m_vipBanner->ShowTomorrowsVIPReward(MakeReward(future.empty() ? "" : future.front().VIPRewardID).get(),
                                            loyalty);
    else if (situation.isVIP)
        m_vipBanner->ShowAsVIP(MakeReward(today ? today->VIPRewardID : "").get(), loyalty);
    else
        m_vipBanner->ShowAsNotVIP(MakeReward(today ? today->VIPRewardID : "").get());
}

// The two conditions exclude each other, so their order does not matter. A reason why no more
// rewards come replaces whichever text was chosen.
void UIDialog_DailyRewards::ShowSubtitle(Situation situation) {
    std::string_view text = "STR_DAILYREWARD_SUMMARY";
    if (situation.isVIP && situation.vipRewardAvailable) text = "STR_DAILYREWARD_SUMMARY_VIP";
    if (!situation.isVIP && situation.regularRewardAvailable) text = "STR_DAILYREWARD_PUSHNOTIF";
    m_subtitle->SetText(situation.whyNoMore.empty() ? GameText::Get(text) : situation.whyNoMore);
}

// Outside the suggestion mode exactly one of claim and back is shown, depending on canClaim. In
// that mode both give way to not now, never and connect.
void UIDialog_DailyRewards::ShowButtons(bool canClaim) {
    using daily_rewards_dialog::ShowButton;
    const bool suggest = m_currentDisplayMode == DisplayModes::SuggestSocialConnection;
    ShowButton(m_devCancelButton, false);
    ShowButton(m_improveButton, false);
    SceneUtil::SetActive(m_claimWaitSpinner, false);
    ShowButton(m_claimButton, !suggest && canClaim);
    ShowButton(m_backButton, !suggest && !canClaim);
    for (ZRUIScreenButton* button : {m_notNowButton, m_neverButton, m_connectButton}) ShowButton(button, suggest);
    SceneUtil::SetActive(m_connectHintText, suggest);
    SceneUtil::SetActive(m_connectTooltipObject, false);
    // The press handlers disable claim and back, and the same dialog is filled again later, so
    // they are enabled here. Connect starts disabled until OnFrame has found a connection.
    m_claimButton->SetInteractable(true);
    m_backButton->SetInteractable(true);
    m_connectButton->SetInteractable(false);
}

// The list is emptied before the dots are destroyed, and references that no longer lead to a dot
// are skipped.
void UIDialog_DailyRewards::DestroyAllTiles() {
    for (DailyRewardTile* dot : std::exchange(m_dotsList, {}))
        if (dot) dot->Object().DestroyNow();
}

// While it is open

void UIDialog_DailyRewards::Open() {
    if (!m_dialogDisplaySound.empty()) ZRAudio::Play2D(m_dialogDisplaySound);
    ZRUIDialogBase::Open();
}

// Without clearing the flag, the next unforced SetupAndQueueDialog would return before filling or
// queueing anything.
void UIDialog_DailyRewards::Close() {
    m_isPopulated = false;
    ZRUIDialogBase::Close();
}

// Looks at the connection and the login on every seventh frame, and only while the dialog suggests
// connecting.
void UIDialog_DailyRewards::OnFrame(float dt) {
    constexpr int kFramesBetweenLooks = 7;
    ZRUIDialogBase::OnFrame(dt);
    if (++m_frames % kFramesBetweenLooks != 0 || m_currentDisplayMode != DisplayModes::SuggestSocialConnection) return;
    DailyRewards* service = DailyRewards::GetInstance();
    // A missing service counts as offline: connect stays disabled and the tooltip is shown.
    const bool online = service && service->IsInternetConnected_();
    m_connectButton->SetInteractable(online);
    SceneUtil::SetActive(m_connectTooltipObject, !online);
    if (!BackEnd::IfLoggedIn()) return;
    // Closing comes first because it clears m_isPopulated; a fill that followed without force
    // would otherwise be turned away.
    Close();
    if (service) service->ForceShowDialog();
}

// Does not close the dialog. The button is disabled so that one claim cannot be sent twice, and
// the spinner runs while the service waits for the response, for the time given in seconds.
void UIDialog_DailyRewards::UI_ClaimRewardPressed() {
    DailyRewards* service = DailyRewards::GetInstance();
    if (!service) return Close();
    m_claimButton->SetInteractable(false);
    SceneUtil::SetActive(m_claimWaitSpinner, true);
    service->UserPressed_Claim(m_secondsToWaitForClaimResponse);
}

void UIDialog_DailyRewards::CloseAndShowClaimErroMsg() {
    ZRUIDialogManager::QueueDialog(m_claimErrorDialogDef.Get(), ZRUIDialogManager::BackgroundMode::Blur, 0);
    Close();
}

// As with never and connect, the dialog closes even when there is no service to tell.
void UIDialog_DailyRewards::UI_NotNowPressed() {
    if (DailyRewards* service = DailyRewards::GetInstance()) service->UserPressed_NotNow();
    Close();
}

void UIDialog_DailyRewards::UI_NeverPressed() {
    if (DailyRewards* service = DailyRewards::GetInstance()) service->UserPressed_Never();
    Close();
}

void UIDialog_DailyRewards::UI_ConnectPressed() {
    if (DailyRewards* service = DailyRewards::GetInstance()) service->UserPressed_Connect();
    Close();
    // The name is read before the login screen is activated, so that it is the screen the player
    // came from.
    UIScreen_SocialLogin::SetDestinationScreen(ZRUIScreenManager::GetInstance().GetCurrentScreenName());
    ZRUIScreenManager::ActivateScreen("SocialLogin");
}

void UIDialog_DailyRewards::UI_BackPressed() {
    // Stays disabled until ShowButtons runs for the next fill.
    m_backButton->SetInteractable(false);
    Close();
}
