/*
 * Connects the game to the offerwall of the advert service. Initialising starts the service's
 * offerwall unit and subscribes the private handlers, and from then on everything is driven by
 * notifications. Opening and closing are passed on to ZRAdvertising, and earned credits are parsed
 * and handed to the result delegate. All of it shares one State, reached through Current(), so the
 * delegates may be set before or after initialising.
 */
#include "game/services/adverts/ZRAdvertisingOfferwall.h"

#include <fmt/format.h>

#include <vector>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/services/adverts/AdvertMediation.h"
#include "game/services/adverts/ZRAdvertising.h"

namespace {

constexpr std::string_view kIronSource = "IronSource";

}  // namespace

// The provider starts as IronSource, and displaying the wall depends on it. The delegates start
// empty, which the handlers treat as nobody listening.
struct ZRAdvertisingOfferwall::State {
    std::string s_strOfferwallAdProvider{kIronSource};
    bool s_isOfferwallInitialised = false;
    bool s_ironSourceOfferWallAvailable = false;
    OfferwallResultDelegate s_offerwallResultDelegate;
    OfferwallClosedDelegate s_offerwallClosedDelegate;
    // Holds what Listen returns for as long as the state itself lives.
    std::vector<Subscription> notifications;
};

ZRAdvertisingOfferwall::State& ZRAdvertisingOfferwall::Current() { return PerRun<State>(); }

bool ZRAdvertisingOfferwall::IsOfferwallInitialised() { return Current().s_isOfferwallInitialised; }

// A second call does nothing. Without the check each handler would be subscribed twice, and one
// credit of 50 would reach the result delegate as two.
void ZRAdvertisingOfferwall::InitOfferwall(std::string_view adProvider, std::string_view appKey,
                                           std::string_view userID) {
    if (!IsOfferwallInitialised()) InitIronSourceOfferwall(adProvider, appKey, userID);
}

// The provider's name goes into the log only; it does not change the provider held in the state.
// The user ID is not passed to the service.
void ZRAdvertisingOfferwall::InitIronSourceOfferwall(std::string_view adProvider, std::string_view appKey,
                                                     std::string_view) {
    AdvertMediation& service = AdvertMediation::Instance();
    // Asked for before Init, so that the unit starts with the choice already made.
    service.SetClientSideOfferwallCallbacks(true);
    service.Init(appKey, AdvertMediation::Unit::Offerwall);
    auto& heard = Current().notifications;
    heard.push_back(service.offerwallOpened.Listen(IronSourceOfferwallOpenedEvent));
    heard.push_back(service.offerwallCredited.Listen(IronSourceOfferwallAdCreditedEvent));
    heard.push_back(service.offerwallClosed.Listen(IronSourceOfferwallClosedEvent));
    heard.push_back(service.offerwallShowFailed.Listen(IronSourceOfferwallShowFailEvent));
    heard.push_back(service.offerwallCreditsFailed.Listen(IronSourceGetOfferwallCreditsFailEvent));
    heard.push_back(service.offerwallAvailabilityChanged.Listen(IronSourceOfferwallAvailabilityChangedEvent));
    Log::Info(fmt::format("IronSource: Initialising Offerwall with Ad Provider {}", adProvider));
    Log::Info("IronSource: Offerwall successfully initialised");
    // Says that the service was asked to start and the handlers are attached. It does not wait for
    // an answer from the service.
    Current().s_isOfferwallInitialised = true;
}

bool ZRAdvertisingOfferwall::IsOfferwallAvailable() {
    if (Current().s_strOfferwallAdProvider != kIronSource) return false;
    Log::Info("IronSource: Is Offerwall Available - True");
    return true;
}

// Returns without telling the caller when there is no service to show the wall. Exists is asked
// first, so Instance is not reached in that case.
void ZRAdvertisingOfferwall::DisplayOfferwall() {
    if (Current().s_strOfferwallAdProvider != kIronSource || !AdvertMediation::Exists()) return;
    AdvertMediation::Instance().ShowOfferwall();
    Log::Info("IronSource: Show Offerwall");
}

// Returns nothing: an amount reaches the game through the credited handler and the result
// delegate, while a failure is only logged.
void ZRAdvertisingOfferwall::GetOfferwallCredits() {
    if (AdvertMediation::Exists()) AdvertMediation::Instance().RequestOfferwallCredits();
}

// Replaces both delegates together, and an empty one silences its notification. They stay in place
// after a call, so one registration serves any number of credits and closings.
void ZRAdvertisingOfferwall::SetProviderDelegates(OfferwallResultDelegate resultCallback,
                                                  OfferwallClosedDelegate closedCallback) {
    Current().s_offerwallResultDelegate = std::move(resultCallback);
    Current().s_offerwallClosedDelegate = std::move(closedCallback);
}

void ZRAdvertisingOfferwall::IronSourceOfferwallAvailabilityChangedEvent(bool available) {
    Current().s_ironSourceOfferWallAvailable = available;
}

void ZRAdvertisingOfferwall::IronSourceOfferwallOpenedEvent() {
    Log::Info("IronSource: Offerwall successfully opened");
    ZRAdvertising::AdvertisementDisplayed();
}

void ZRAdvertisingOfferwall::IronSourceOfferwallClosedEvent() {
    Log::Info("IronSource: Offerwall closed");
    // Calls a copy, so a delegate that registers new delegates does not destroy the function that
    // is still running.
    if (const OfferwallClosedDelegate tell = Current().s_offerwallClosedDelegate) tell();
    // Comes after the delegate, which therefore runs before ZRAdvertising hears that the wall has
    // gone.
    ZRAdvertising::AdvertisementDismissed();
}

void ZRAdvertisingOfferwall::IronSourceOfferwallShowFailEvent(const std::string& error) {
    Log::Info("IronSource: Offerwall failed to show: " + error);
}

void ZRAdvertisingOfferwall::IronSourceGetOfferwallCreditsFailEvent(const std::string& error) {
    Log::Info("IronSource: Offerwall get credits failed: " + error);
}

// The amount arrives as text inside JSON. Credits of "50" call the result delegate with 50, while
// "abc" gives no number, so a warning is logged and nothing is paid. The total is logged but plays
// no part in the payment.
void ZRAdvertisingOfferwall::IronSourceOfferwallAdCreditedEvent(const JsonValue& credits) {
    const std::string earned = ZRJSONUtil::GetString(credits, "credits");
    Log::Info(fmt::format("I got OfferwallAdCreditedEvent, current credits = {}totalCredits = {}", earned,
                          ZRJSONUtil::GetString(credits, "totalCredits")));
    const std::optional<int> amount = Invariant::ParseInt(earned);
    if (!amount) return Log::Warning(fmt::format("the offerwall's credits are no number: \"{}\"", earned));
    if (const OfferwallResultDelegate tell = Current().s_offerwallResultDelegate) tell(*amount);
}
