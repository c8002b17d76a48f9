/*
 * Plays a rewarded video by emitting its signals from within ShowRewardedVideo: the reward if
 * `pays` is set, then the closing. Interstitials and credit requests are only counted and emit
 * nothing.
 */
#pragma once

#include "game/services/adverts/AdvertMediation.h"
#include "game/services/adverts/ZRAdvertising.h"

// Videos that are over as soon as they begin.
struct FakeVideos final : AdvertMediation {
    FakeVideos() {
        // The advertising is set up before a video is announced, so that listeners it may connect
        // do not miss the signal.
        ZRAdvertising::Init("");
        videoAvailabilityChanged.Emit(true);
    }

    void SetUserID(std::string_view) override {}
    void Init(std::string_view appKey) override { keys.emplace_back(appKey); }
    void Init(std::string_view, Unit unit) override { units.push_back(unit); }
    void CheckIntegration() override {}
    void OnApplicationPause(bool) override {}
    void ShowRewardedVideo(std::string_view) override {
        // The reward goes first, since a listener that settles the outcome on closing would
        // otherwise find the video unpaid.
        if (pays) videoRewarded.Emit("");
        videoClosed.Emit();
    }
    void LoadInterstitial() override {}
    bool IsInterstitialReady() const override { return true; }
    void ShowInterstitial() override { ++interstitialsShown; }
    void SetClientSideOfferwallCallbacks(bool) override {}
    void ShowOfferwall() override {}
    void RequestOfferwallCredits() override { ++creditRequests; }

    bool pays = true;  // or it is closed early
    int interstitialsShown = 0;
    int creditRequests = 0;
    std::vector<std::string> keys;
    std::vector<Unit> units;
};
