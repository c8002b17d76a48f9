/*
 * An advert mediation that plays its answers locally, with outcomes chosen through
 * SimulatedService. Init with an app key starts the announcements of availability; the Init for a
 * single unit does nothing.
 */
#pragma once

#include "game/services/adverts/AdvertMediation.h"
#include "game/services/simulated/SimulatedOfferwall.h"
#include "game/services/simulated/SimulatedService.h"

// Stands in for the advert networks. The adverts are the game's own, and one is shown at a time.
class SimulatedAdverts final : public AdvertMediation, public SimulatedService {
public:
    SimulatedAdverts();

    void SetUserID(std::string_view) override {}
    void Init(std::string_view appKey) override;
    void Init(std::string_view, Unit) override {}
    void CheckIntegration() override {}
    void OnApplicationPause(bool) override {}

    void ShowRewardedVideo(std::string_view placement) override;

    void LoadInterstitial() override;
    bool IsInterstitialReady() const override { return m_interstitialReady; }
    void ShowInterstitial() override;

    void SetClientSideOfferwallCallbacks(bool) override {}
    void ShowOfferwall() override;
    void RequestOfferwallCredits() override;

private:
    void OnOrdered() override;
    void PlayVideo(const std::string& placement);
    void PlayInterstitial();

    SimulatedOfferwall m_offerwall;
    bool m_started = false;
    // Set by a successful load and used up by the next showing.
    bool m_interstitialReady = false;
    // Shared by videos, interstitials and the offerwall, so any of them blocks the others while it
    // is open.
    bool m_isShowing = false;
};
