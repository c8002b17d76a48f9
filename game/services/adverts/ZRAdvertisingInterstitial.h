/*
 * Declares a static front for interstitial adverts: callers initialise it once, can ask whether an
 * advert is available, and then display one. The private handlers have the shape of notifications
 * from an advert service, with errors passed as text.
 */
#pragma once

#include <string>
#include <string_view>

// Adverts that the front end shows between screens, without being asked.
class ZRAdvertisingInterstitial {
public:
    static void InitInterstitials(std::string_view adProvider, std::string_view appKey, std::string_view userID);
    static bool IsInterstitialsInitialised();

    static void DisplayInterstitialAdvert();
    static bool IsInterstitialAdvertAvailable();

private:
    // Only declared here, so its fields can change without touching whoever includes this header.
    struct State;
    static State& Current();

    static void InitIronSourceInterstitialAd(std::string_view adProvider, std::string_view appKey,
                                             std::string_view userID);
    static void LoadNextIfNeeded();
    static void IronSourceISReady();
    static void IronSourceISLoadFailedEvent(const std::string& error);
    static void IronSourceISShowSuccess();
    static void IronSourceISShowFail(const std::string& error);
    static void IronSourceISAdClicked();
    static void IronSourceISDidOpenEvent();
    static void IronSourceISDidClose();
};
