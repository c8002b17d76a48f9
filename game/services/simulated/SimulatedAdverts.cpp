#include "game/services/simulated/SimulatedAdverts.h"

SimulatedAdverts::SimulatedAdverts() : SimulatedService("adverts", {"pay", "close", "fail", "none"}) {}

void SimulatedAdverts::Init(std::string_view) {
    m_started = true;
    OnOrdered();
}

void SimulatedAdverts::OnOrdered() {
    if (m_started) AnswerLater([this] { videoAvailabilityChanged.Emit(!ShallBe("none")); });
}

void SimulatedAdverts::ShowRewardedVideo(std::string_view placement) {
    AnswerLater([this, placement = std::string(placement)] {
        if (ShallBe("fail") || ShallBe("none")) return videoShowFailed.Emit("no advert is to be had");
        videoOpened.Emit();
        videoStarted.Emit();
        if (ShallBe("pay")) {
            videoEnded.Emit();
            videoRewarded.Emit(placement);
        }
        videoClosed.Emit();
    });
}

void SimulatedAdverts::LoadInterstitial() {
    AnswerLater([this] {
        m_interstitialReady = true;
        interstitialReady.Emit();
    });
}

void SimulatedAdverts::ShowInterstitial() {}
void SimulatedAdverts::ShowOfferwall() {}
void SimulatedAdverts::RequestOfferwallCredits() {}
