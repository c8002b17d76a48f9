#pragma once

#include <string>
#include <string_view>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/JsonValue.h"

// The advert-mediation service's client library: it picks an advert from whichever network has one, and shows it. What
// it has to tell it tells on the main thread, in a later frame.
class AdvertMediation : public Service<AdvertMediation> {
public:
    enum class Unit { RewardedVideo, Interstitial, Offerwall };
    using Error = const std::string&;  // its description

    virtual ~AdvertMediation() = default;

    virtual void SetUserID(std::string_view userID) = 0;
    virtual void Init(std::string_view appKey) = 0;  // all units
    virtual void Init(std::string_view appKey, Unit unit) = 0;
    virtual void CheckIntegration() = 0;
    virtual void OnApplicationPause(bool paused) = 0;

    virtual void ShowRewardedVideo(std::string_view placement = {}) = 0;

    virtual void LoadInterstitial() = 0;
    virtual bool IsInterstitialReady() const = 0;
    virtual void ShowInterstitial() = 0;

    virtual void SetClientSideOfferwallCallbacks(bool on) = 0;
    virtual void ShowOfferwall() = 0;
    virtual void RequestOfferwallCredits() = 0;

    Signal<> videoOpened, videoStarted, videoEnded, videoClosed;
    Signal<const std::string&> videoRewarded;  // the placement
    Signal<bool> videoAvailabilityChanged;
    Signal<Error> videoShowFailed;

    Signal<> interstitialReady, interstitialShown, interstitialClicked, interstitialOpened, interstitialClosed;
    Signal<Error> interstitialLoadFailed, interstitialShowFailed;

    Signal<> offerwallOpened, offerwallClosed;
    Signal<const JsonValue&> offerwallCredited;  // an object
    Signal<bool> offerwallAvailabilityChanged;
    Signal<Error> offerwallShowFailed, offerwallCreditsFailed;
};
