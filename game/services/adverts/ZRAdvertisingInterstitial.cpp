/*
 * Loads, shows and follows interstitial adverts through AdvertMediation. Initialisation happens
 * once per State, subscribes to the service's events and asks for the first advert. From then on
 * the events drive the cycle: a shown advert pauses the game, a closed one resumes it, and after a
 * closing or a failed show another is loaded unless one is ready. The static methods share the
 * State through PerRun.
 */
#include "game/services/adverts/ZRAdvertisingInterstitial.h"

#include <fmt/format.h>

#include <vector>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/Invariant.h"
#include "game/services/adverts/AdvertMediation.h"
#include "game/services/adverts/ZRAdvertising.h"

namespace {

constexpr std::string_view kIronSource = "IronSource";

}  // namespace

struct ZRAdvertisingInterstitial::State {
    std::string s_strInterstitialAdProvider{kIronSource};
    bool s_isInterstitialsInitialised = false;
    std::vector<Subscription> notifications;
};

ZRAdvertisingInterstitial::State& ZRAdvertisingInterstitial::Current() { return PerRun<State>(); }

bool ZRAdvertisingInterstitial::IsInterstitialsInitialised() { return Current().s_isInterstitialsInitialised; }

void ZRAdvertisingInterstitial::InitInterstitials(std::string_view adProvider, std::string_view appKey,
                                                  std::string_view userID) {
    // A repeated call would subscribe again and have each event handled twice.
    if (!IsInterstitialsInitialised()) InitIronSourceInterstitialAd(adProvider, appKey, userID);
}

// The caller must make sure the service exists, as ZRAdvertising::Init does. The provider's name
// goes only into the log.
void ZRAdvertisingInterstitial::InitIronSourceInterstitialAd(std::string_view adProvider, std::string_view appKey,
                                                             std::string_view) {
    AdvertMediation& service = AdvertMediation::Instance();
    service.Init(appKey, AdvertMediation::Unit::Interstitial);
    auto& heard = Current().notifications;
    // Listening starts before LoadInterstitial, so the outcome of the first load is not missed.
    heard.push_back(service.interstitialReady.Listen(IronSourceISReady));
    heard.push_back(service.interstitialLoadFailed.Listen(IronSourceISLoadFailedEvent));
    heard.push_back(service.interstitialShown.Listen(IronSourceISShowSuccess));
    heard.push_back(service.interstitialShowFailed.Listen(IronSourceISShowFail));
    heard.push_back(service.interstitialClicked.Listen(IronSourceISAdClicked));
    heard.push_back(service.interstitialOpened.Listen(IronSourceISDidOpenEvent));
    heard.push_back(service.interstitialClosed.Listen(IronSourceISDidClose));
    Log::Info(fmt::format("IronSource: Initialising Interstitial Advert with Ad Provider {}", adProvider));
    Log::Info("IronSource: Interstitial successfully initialised");
    Current().s_isInterstitialsInitialised = true;
    service.LoadInterstitial();
}

bool ZRAdvertisingInterstitial::IsInterstitialAdvertAvailable() {
    if (Current().s_strInterstitialAdProvider != kIronSource) return false;
    const bool ready = AdvertMediation::Exists() && AdvertMediation::Instance().IsInterstitialReady();
    Log::Info(fmt::format("IronSource: Is Interstitial Available - {}", Invariant::FormatBool(ready)));
    return ready;
}

void ZRAdvertisingInterstitial::DisplayInterstitialAdvert() {
    if (Current().s_strInterstitialAdProvider != kIronSource || !AdvertMediation::Exists()) return;
    // Starts a load if none is ready but shows regardless; a failure that the service reports goes
    // to IronSourceISShowFail, which loads again if needed.
    LoadNextIfNeeded();
    // The game is not paused here but when the service reports the advert as shown.
    AdvertMediation::Instance().ShowInterstitial();
    Log::Info("IronSource: Show Interstitial");
}

void ZRAdvertisingInterstitial::LoadNextIfNeeded() {
    AdvertMediation& service = AdvertMediation::Instance();
    if (!service.IsInterstitialReady()) service.LoadInterstitial();
}

void ZRAdvertisingInterstitial::IronSourceISReady() { Log::Info("IronSource:  Interstitial is ready"); }

// Starts no new load, which could repeat for as long as loads kept failing. The next display call
// tries again.
void ZRAdvertisingInterstitial::IronSourceISLoadFailedEvent(const std::string& error) {
    Log::Info("IronSource:  Interstitial failed to load: " + error);
}

void ZRAdvertisingInterstitial::IronSourceISShowSuccess() {
    Log::Info("IronSource: Interstitial succeded to show advert");
    ZRAdvertising::AdvertisementDisplayed();
}

void ZRAdvertisingInterstitial::IronSourceISShowFail(const std::string& error) {
    Log::Info("IronSource: Interstitial failed to show advert: " + error);
    // The game is paused only on a successful show, so there is nothing to resume here.
    LoadNextIfNeeded();
}

void ZRAdvertisingInterstitial::IronSourceISAdClicked() { Log::Info("IronSource: Interstitial advert was clicked"); }

void ZRAdvertisingInterstitial::IronSourceISDidOpenEvent() { Log::Info("IronSource:  Interstitial opened advert"); }

void ZRAdvertisingInterstitial::IronSourceISDidClose() {
    Log::Info("IronSource: Interstitial closed advert");
    // Undoes the pause from IronSourceISShowSuccess before the next advert is asked for.
    ZRAdvertising::AdvertisementDismissed();
    LoadNextIfNeeded();
}
