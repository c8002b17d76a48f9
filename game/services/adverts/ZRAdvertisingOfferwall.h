/*
 * Declares the static front for the offerwall, with one delegate for earned credits and one for
 * the closing of the wall. Showing the wall and asking for credits return nothing; results come
 * back through the delegates registered with SetProviderDelegates.
 */
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/foundation/data/JsonValue.h"

// A list of tasks that pay gold. What was earned comes later, as credits: see OfferwallProvider.
class ZRAdvertisingOfferwall {
public:
    using OfferwallResultDelegate = std::function<void(int rewardCount)>;
    using OfferwallClosedDelegate = std::function<void()>;

    static bool IsSupported() { return true; }
    static void InitOfferwall(std::string_view adProvider, std::string_view appKey, std::string_view userID);
    static bool IsOfferwallInitialised();
    static bool IsOfferwallAvailable();

    static void DisplayOfferwall();
    static void GetOfferwallCredits();  // asks for them
    // Overwrites the earlier pair. The result delegate gets the amount of one notification, not
    // the running total, and can be called again for later ones.
    static void SetProviderDelegates(OfferwallResultDelegate resultCallback, OfferwallClosedDelegate closedCallback);

private:
    struct State;
    static State& Current();

    static void InitIronSourceOfferwall(std::string_view adProvider, std::string_view appKey, std::string_view userID);
    static void IronSourceOfferwallAvailabilityChangedEvent(bool available);
    static void IronSourceOfferwallOpenedEvent();
    static void IronSourceOfferwallClosedEvent();
    static void IronSourceOfferwallShowFailEvent(const std::string& error);
    static void IronSourceOfferwallAdCreditedEvent(const JsonValue& credits);
    static void IronSourceGetOfferwallCreditsFailEvent(const std::string& error);
};
