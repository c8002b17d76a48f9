/*
 * Answers requests for videos, interstitials and offers by emitting the events of the mediation
 * interface, with ShallBe choosing the outcome. Requests go through AnswerLater, and the choice is
 * made when the answer runs, not when the request is made. Under "play" an AdvertPage opens and
 * its callbacks emit the closing events; the other outcomes emit theirs in one go. m_isShowing
 * keeps a second advert from starting until the closing callback clears it.
 */
#include "game/services/simulated/SimulatedAdverts.h"

#include "game/services/simulated/AdvertPage.h"

// Without a player to watch, "pay" is a video seen whole, "paylate" one whose reward comes after its end, and "close"
// one that was left early.
SimulatedAdverts::SimulatedAdverts()
    : SimulatedService("adverts", {"play", "pay", "paylate", "close", "fail", "none"}) {}

void SimulatedAdverts::Init(std::string_view) {
    m_started = true;
    OnOrdered();
}

void SimulatedAdverts::OnOrdered() {
    // Nothing is announced before Init, which sets the flag and then calls this itself for the
    // first announcement.
    if (!m_started) return;
    AnswerLater([this] {
        videoAvailabilityChanged.Emit(!ShallBe("none"));
        offerwallAvailabilityChanged.Emit(!ShallBe("none"));
    });
}

void SimulatedAdverts::ShowRewardedVideo(std::string_view placement) {
    // The placement is copied into a string, since the view might not last until the answer.
    AnswerLater([this, placement = std::string(placement)] { PlayVideo(placement); });
}

void SimulatedAdverts::PlayVideo(const std::string& placement) {
    if (m_isShowing) return videoShowFailed.Emit("another advert is being shown");
    if (ShallBe("fail") || ShallBe("none")) return videoShowFailed.Emit("no advert is to be had");
    videoOpened.Emit();
    videoStarted.Emit();
    if (ShallBe("play")) {
        m_isShowing = true;
        // Runs only if the video is seen to its end; closing it early emits videoClosed without a
        // reward.
        const auto end = [this, placement] {
            videoEnded.Emit();
            videoRewarded.Emit(placement);
        };
        AdvertPage::Open(
            {.spot = std::string(AdvertPage::NextSpot()), .pays = true, .onEnded = end, .onClosed = [this] {
                 // Cleared before the event, so that listeners already find no advert showing.
                 m_isShowing = false;
                 videoClosed.Emit();
             }});
        return;
    }
    // "pay" gives ended, rewarded, closed; "paylate" gives ended, closed, rewarded; "close" gives
    // closed alone.
    if (!ShallBe("close")) videoEnded.Emit();
    if (ShallBe("pay")) videoRewarded.Emit(placement);
    videoClosed.Emit();
    if (ShallBe("paylate")) videoRewarded.Emit(placement);
}

void SimulatedAdverts::LoadInterstitial() {
    AnswerLater([this] {
        if (ShallBe("fail") || ShallBe("none")) return interstitialLoadFailed.Emit("no advert is to be had");
        m_interstitialReady = true;
        interstitialReady.Emit();
    });
}

void SimulatedAdverts::ShowInterstitial() {
    AnswerLater([this] { PlayInterstitial(); });
}

void SimulatedAdverts::PlayInterstitial() {
    if (!m_interstitialReady || m_isShowing) return interstitialShowFailed.Emit("no advert is ready");
    // Each load is good for one showing, so LoadInterstitial is needed again before the next.
    m_interstitialReady = false;
    interstitialOpened.Emit();
    interstitialShown.Emit();
    if (!ShallBe("play")) return interstitialClosed.Emit();
    m_isShowing = true;
    AdvertPage::Open({.spot = std::string(AdvertPage::NextSpot()), .onClosed = [this] {
                          m_isShowing = false;
                          interstitialClosed.Emit();
                      }});
}

void SimulatedAdverts::ShowOfferwall() {
    AnswerLater([this] {
        if (m_isShowing || ShallBe("fail") || ShallBe("none"))
            return offerwallShowFailed.Emit("no offers are to be had");
        offerwallOpened.Emit();
        m_isShowing = true;
        m_offerwall.Open([this] {
            m_isShowing = false;
            offerwallClosed.Emit();
        });
    });
}

void SimulatedAdverts::RequestOfferwallCredits() {
    AnswerLater([this] {
        if (ShallBe("fail")) return offerwallCreditsFailed.Emit("the offers cannot be reached");
        // When nothing is owed, neither the credited nor the failed event is emitted.
        if (const SimulatedOfferwall::Credits owed = m_offerwall.TakeCredits(); owed.credits > 0)
            offerwallCredited.Emit(
                {JsonValue::Object{{"credits", {int64_t{owed.credits}}}, {"totalCredits", {int64_t{owed.total}}}}});
    });
}
