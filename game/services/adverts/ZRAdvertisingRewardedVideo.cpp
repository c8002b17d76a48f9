/*
 * Shows rewarded videos through the advert service and pays for them once. A request stores its
 * delegates and clears the reward flags, then the service's notifications move the shared Video
 * state along. Payment needs both a reward and a closing, in whichever order they come, and a
 * failed request drops its delegates unless another video is on the screen. Availability,
 * analytics and the notice to ZRAdvertising follow the same notifications.
 */
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/services/adverts/AdvertMediation.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/analytics/Analytics.h"

namespace {

constexpr std::string_view kIronSource = "IronSource";

}  // namespace

struct ZRAdvertisingRewardedVideo::Video {
    std::string s_strVideoAdProvider{kIronSource};
    bool s_isVideoAdInitialised = false;
    bool s_ironSourceVideoAdAvailable = false;
    VideoAdResultDelegate s_videoAdResultDelegate;
    VideoAdClosedDelegate s_videoAdClosedDelegate;
    // Runs when a video closes before its reward has been earned. The other two delegates are kept
    // at that point, in case the reward comes later.
    VideoAdClosedDelegate closedUnpaid;
    bool s_bVideoAdRewardEarned = false;
    bool s_bVideoAdRewardClosed = false;
    bool s_bVideoAdIsPlaying = false;
    // True from the opened notification to the closed one. s_bVideoAdIsPlaying is already true
    // from the request, so only this flag tells a video being shown from one merely asked for.
    bool isOnScreen = false;
    std::vector<Subscription> notifications;
};

ZRAdvertisingRewardedVideo::Video& ZRAdvertisingRewardedVideo::Current() { return PerRun<Video>(); }

// Ignored once initialised, since subscribing again would run each handler twice for one
// notification.
void ZRAdvertisingRewardedVideo::InitRewardedVideos(std::string_view adProvider, std::string_view appKey,
                                                    std::string_view userID) {
    if (!IsRewardedVideoInitialised()) InitIronSourceVideoAd(adProvider, appKey, userID);
}

void ZRAdvertisingRewardedVideo::InitIronSourceVideoAd(std::string_view, std::string_view appKey, std::string_view) {
    AdvertMediation& service = AdvertMediation::Instance();
    service.Init(appKey, AdvertMediation::Unit::RewardedVideo);
    auto& heard = Current().notifications;
    heard.push_back(service.videoOpened.Listen(IronSourceRewardedVideoAdOpenedEvent));
    heard.push_back(service.videoRewarded.Listen(IronSourceRewardedVideoAdRewardedEvent));
    heard.push_back(service.videoClosed.Listen(IronSourceRewardedVideoAdClosedEvent));
    heard.push_back(service.videoShowFailed.Listen(IronSourceRewardedVideoAdShowFailedEvent));
    heard.push_back(service.videoAvailabilityChanged.Listen(IronSourceVideoAvailabilityChangedEvent));
    heard.push_back(service.videoStarted.Listen(IronSourceVideoStartEvent));
    heard.push_back(service.videoEnded.Listen(IronSourceVideoEndEvent));
    Current().s_isVideoAdInitialised = true;
}

bool ZRAdvertisingRewardedVideo::IsRewardedVideoInitialised() { return Current().s_isVideoAdInitialised; }

// The location makes no difference to the answer. It is false until the service has reported that
// a video is available.
bool ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable(std::string_view) {
    return Current().s_strVideoAdProvider == kIronSource && Current().s_ironSourceVideoAdAvailable;
}

bool ZRAdvertisingRewardedVideo::IsVideoPlaying() { return Current().s_bVideoAdIsPlaying; }

void ZRAdvertisingRewardedVideo::DisplayVideoAdvert(VideoAdResultDelegate adFinishedDel,
                                                    VideoAdClosedDelegate adClosedDel, std::string_view strLocation,
                                                    VideoAdClosedDelegate closedUnpaid) {
    // The state is filled before the service is asked, so a notification raised within that call
    // already finds the delegates.
    Video& video = Current();
    video.s_videoAdResultDelegate = std::move(adFinishedDel);
    video.s_videoAdClosedDelegate = std::move(adClosedDel);
    video.closedUnpaid = std::move(closedUnpaid);
    // Both flags are still true after a paid video. Left so, the next video would pay as soon as
    // its reward came, before it was closed.
    video.s_bVideoAdRewardEarned = video.s_bVideoAdRewardClosed = false;
    video.s_bVideoAdIsPlaying = true;
    if (video.s_strVideoAdProvider != kIronSource) return;
    // Without a service no notification would ever end the request, so the failure handler is
    // called directly to clear the playing flag and the delegates.
    if (AdvertMediation::Exists())
        AdvertMediation::Instance().ShowRewardedVideo(strLocation);
    else
        IronSourceRewardedVideoAdShowFailedEvent("there is no advert service");
}

void ZRAdvertisingRewardedVideo::IronSourceRewardedVideoAdOpenedEvent() {
    Current().isOnScreen = true;
    ZRAdvertising::AdvertisementDisplayed();
}

void ZRAdvertisingRewardedVideo::IronSourceRewardedVideoAdRewardedEvent(const std::string&) {
    Current().s_bVideoAdRewardEarned = true;
    GiveRewardIfVideoFinishedAndClosed();
}

void ZRAdvertisingRewardedVideo::IronSourceRewardedVideoAdClosedEvent() {
    Current().s_bVideoAdRewardClosed = true;
    // Cleared before the delegates run, so that they find IsVideoPlaying false.
    Current().s_bVideoAdIsPlaying = Current().isOnScreen = false;
    GiveRewardIfVideoFinishedAndClosed();
    Analytics::GetCastedInstance().OnVideoAdvertClosed();
    ZRAdvertising::AdvertisementDismissed();
    if (Current().s_bVideoAdRewardEarned) return;
    // If the reward came first, payment has been made above and this is not reached. If the
    // closing came first, this runs now, and a later reward still calls the result and closed
    // delegates. Taking the delegate out of the state keeps it from running twice.
    if (const auto unpaid = std::exchange(Current().closedUnpaid, {})) unpaid();
}

// Whoever waits for the end of the video would wait for ever. But one that was asked for while another is on the screen
// is refused as well, and then that other one still ends, and pays.
void ZRAdvertisingRewardedVideo::IronSourceRewardedVideoAdShowFailedEvent(const std::string& error) {
    Log::Warning("a video could not be shown: " + error);
    if (Current().isOnScreen) return;
    Current().s_bVideoAdIsPlaying = false;
    Current().s_videoAdResultDelegate = {};
    Current().s_videoAdClosedDelegate = {};
    Current().closedUnpaid = {};
}

void ZRAdvertisingRewardedVideo::IronSourceVideoAvailabilityChangedEvent(bool available) {
    Current().s_ironSourceVideoAdAvailable = available;
}

void ZRAdvertisingRewardedVideo::IronSourceVideoStartEvent() { Analytics::GetCastedInstance().OnVideoAdvertStarted(); }

void ZRAdvertisingRewardedVideo::IronSourceVideoEndEvent() { Analytics::GetCastedInstance().OnVideoAdvertFinished(); }

// The two come in either order, and the later one pays.
void ZRAdvertisingRewardedVideo::GiveRewardIfVideoFinishedAndClosed() {
    Video& video = Current();
    if (!video.s_bVideoAdRewardClosed || !video.s_bVideoAdRewardEarned) return;
    // Both are taken out before either is called. A repeated notification then finds nothing to
    // pay, and delegates stored by a new request from within finished are not mistaken for this
    // video's.
    const auto finished = std::exchange(video.s_videoAdResultDelegate, {});
    const auto closed = std::exchange(video.s_videoAdClosedDelegate, {});
    if (finished) finished(video.s_bVideoAdRewardEarned);
    if (closed) closed();
}
