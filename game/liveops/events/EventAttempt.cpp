#include "game/liveops/events/EventAttempt.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/ui/actions/UIActions.h"

bool EventAttempt::IsOpen(const GameDataPeriodicChallengeBase* event) {
    return event && event->TimeRemaining() > TimeSpan::Zero();
}

void EventAttempt::Pay(const GameDataPeriodicChallengeBase& event, Start start) {
    constexpr bool kIsFormat = true;
    UIActions::SpendCurrency("STR_DAILY_CHALLENGE_PAYTOREPLAY_DESC", kIsFormat, event.GetReplayCost(), 0, 0, {},
                             {.purchaseAcknowledgedFunc = std::move(start),  // not under the thanks for gold
                              .dontDeductCurrency = true,
                              .isStillNeeded = [event = event.shared_from_this()] { return IsOpen(event.get()); }});
}

std::string EventAttempt::DeployText(const GameDataPeriodicChallengeBase& event) {
    const int cost = event.GetReplayCost();
    if (cost <= 0) return GameText::Get("STR_DEPLOY");
    return GameText::Format("STR_DAILY_PAY_TO_DEPLOY",
                            GameText::GetCurrencyString("STR_HARD_CURRENCY_X", GameText::GetInkOnAmberColor(), cost));
}

std::string EventAttempt::RestartText(const GameDataPeriodicChallengeBase& event) {
    return GameText::Format("STR_DAILY_PAY_TO_RESTART",
                            GameText::GetCurrencyString(ECurrencyType::Hard, event.GetReplayCost()));
}

bool EventAttempt::IsVideoOffered(const GameDataPeriodicChallengeBase& event) {
    return event.IsAdvertAttemptAvailable() && ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable();
}

void EventAttempt::OfferVideo(UIAdButton& button, std::string_view textID, bool offered) {
    button.SetText(GameText::Get(textID));
    button.Object().SetActive(offered);
    if (offered) button.SetAdActive(true);
}

// Where the event has ended meanwhile, the free attempt remains for its next occurrence.
void EventAttempt::AnnounceFreeAttempt(GameDataPeriodicChallengeBase& event, Start start) {
    event.SetWatchedAdvertForAttempt();
    UIDialog_AdReward::Announce(
        GameText::Format("STR_WATCH_VIDEO_COMPLETION_EVENT", GameText::Get("STR_EVENT_FREE_ATTEMPT")),
        [event = event.shared_from_this(), start = std::move(start)] {
            if (IsOpen(event.get())) start();
        });
}
