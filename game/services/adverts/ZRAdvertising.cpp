/*
 * Starts the mediation service with the key of the chosen provider, then sets up each kind of
 * advert in turn. The static display and dismiss methods freeze and thaw the game through
 * ThirdPartyGamePause, and the component passes application pauses on to the service. Without a
 * service or a pause component the calls that need it do nothing.
 */
#include "game/services/adverts/ZRAdvertising.h"

#include <algorithm>
#include <string>

#include "engine/data/Fields.h"
#include "game/foundation/data/ZRData.h"
#include "game/services/adverts/AdvertMediation.h"
#include "game/services/adverts/ThirdPartyGamePause.h"
#include "game/services/adverts/ZRAdvertisingInterstitial.h"
#include "game/services/adverts/ZRAdvertisingOfferwall.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/ZRServicesEngine.h"

namespace advertising {

// With one of these set to false, Init leaves out that kind's own setup; the service is still
// started for all units.
constexpr bool kUseRewardedVideo = true;
constexpr bool kUseInterstitials = true;
constexpr bool kUseOfferwall = true;

struct Provider {
    std::string_view name;
    std::string_view simulatedKey;  // unless local-settings.txt has a line "adverts.NAME"
};

constexpr Provider kProviders[] = {
    {"Default", "1a0e0001"},   {"IronSource", "1a0e0002"}, {"AppLovin", "1a0e0003"}, {"Chartboost", "1a0e0004"},
    {"EngineAds", "1a0e0005"}, {"AdColony", "1a0e0006"},   {"Vungle", "1a0e0007"},   {"NoAds", "1a0e0008"},
};

// An unknown name gets the first entry, so "Foo" is treated as "Default".
const Provider& Find(std::string_view name) {
    const auto found = std::ranges::find(kProviders, name, &Provider::name);
    return found == std::end(kProviders) ? kProviders[0] : *found;
}

// A value under "adverts.AppLovin", say, takes precedence over the key in the table.
std::string AppKey(const Provider& provider) {
    return ZRData::GetInstance()
        .GetValue("adverts." + std::string(provider.name))
        .value_or(std::string(provider.simulatedKey));
}

}  // namespace advertising

void ZRAdvertising::Describe(Fields<ZRAdvertising>& f) { f.Base<Component>(); }

void ZRAdvertising::Init(std::string_view adProvider) {
    using namespace advertising;
    if (!AdvertMediation::Exists()) return;
    // Without a user ID the service gets an empty one, and the start goes on.
    const std::string userID = ZRServicesEngine::GetUserID().value_or("");
    const Provider& provider = Find(adProvider);
    const std::string appKey = AppKey(provider);
    AdvertMediation& service = AdvertMediation::Instance();
    service.SetUserID(userID);
    service.Init(appKey);
    // Gets provider.name and not adProvider, so after a fallback all three kinds are told
    // "Default".
    if (kUseRewardedVideo) ZRAdvertisingRewardedVideo::InitRewardedVideos(provider.name, appKey, userID);
    if (kUseInterstitials) ZRAdvertisingInterstitial::InitInterstitials(provider.name, appKey, userID);
    if (kUseOfferwall) ZRAdvertisingOfferwall::InitOfferwall(provider.name, appKey, userID);
    service.CheckIntegration();
}

// Calls are not counted: one dismissal resumes the game however many adverts were displayed.
void ZRAdvertising::AdvertisementDisplayed() {
    if (ThirdPartyGamePause* game = ThirdPartyGamePause::GetInstance()) game->PauseGameContext();
}

void ZRAdvertising::AdvertisementDismissed() {
    if (ThirdPartyGamePause* game = ThirdPartyGamePause::GetInstance()) game->ResumeGameContext();
}

void ZRAdvertising::OnApplicationPaused() {
    if (AdvertMediation::Exists()) AdvertMediation::Instance().OnApplicationPause(true);
}

void ZRAdvertising::OnApplicationResumed() {
    if (AdvertMediation::Exists()) AdvertMediation::Instance().OnApplicationPause(false);
}
