#include "game/liveops/events/EventAttempt.h"

#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsStatsTracker.h"
#include "game/ui/actions/UIActions.h"

void EventAttempt::Pay(const GameDataPeriodicChallengeBase& event, Start start) {
    constexpr bool kIsFormat = true;
    UIActions::SpendCurrency("STR_DAILY_CHALLENGE_PAYTOREPLAY_DESC", kIsFormat, event.GetReplayCost(), 0, 0,
                             std::move(start), {.dontDeductCurrency = true});
}

std::string EventAttempt::PriceText(const GameDataPeriodicChallengeBase& event, std::string_view textID,
                                    std::string_view colourTag) {
    const int cost = event.GetReplayCost();
    return GameText::Format(textID, colourTag.empty()
                                        ? GameText::GetCurrencyString(ECurrencyType::Hard, cost)
                                        : GameText::GetCurrencyString("STR_HARD_CURRENCY_X", colourTag, cost));
}

bool EventAttempt::IsVideoOffered(const GameDataPeriodicChallengeBase& event) {
    return event.IsAdvertAttemptAvailable() && ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable();
}

void EventAttempt::AnnounceFreeAttempt(GameDataPeriodicChallengeBase& event, Start start) {
    event.SetWatchedAdvertForAttempt();
    UIDialog_AdReward::Announce(
        GameText::Format("STR_WATCH_VIDEO_COMPLETION_EVENT", GameText::Get("STR_EVENT_FREE_ATTEMPT")),
        std::move(start));
}

void EventAttempt::RecordVideoStarted(std::string_view placement, std::string_view leaderboardID) {
    Analytics::GetCastedInstance().RecordEvent_AdVideoStarted(placement, leaderboardID);
}

void EventAttempt::RecordVideoFinished(std::string_view placement, bool rewarded, std::string_view leaderboardID) {
    Analytics::GetCastedInstance().RecordEvent_AdVideoFinished(placement, rewarded, leaderboardID);
}

void EventAttempt::RecordVideoClosed(std::string_view placement, std::string_view leaderboardID) {
    if (!Analytics::GetStatsTracker().IsVideoAdvertFinished()) RecordVideoFinished(placement, false, leaderboardID);
}
