#pragma once

#include <functional>
#include <string>
#include <string_view>

// Videos that pay whoever watches them to the end. One is shown at a time. See AdvertPoint for how a screen offers one.
class ZRAdvertisingRewardedVideo {
public:
    using VideoAdResultDelegate = std::function<void(bool bAllowReward)>;
    using VideoAdClosedDelegate = std::function<void()>;

    static void InitRewardedVideos(std::string_view adProvider, std::string_view appKey, std::string_view userID);
    static bool IsRewardedVideoInitialised();

    static bool IsVideoAdvertAvailable(std::string_view strLocation = {});
    static bool IsVideoPlaying();
    // The result comes first. A video that is closed early, or cannot be shown, calls neither: the former calls
    // closedUnpaid, and so does one whose reward is still to come.
    static void DisplayVideoAdvert(VideoAdResultDelegate adFinishedDel, VideoAdClosedDelegate adClosedDel,
                                   std::string_view strLocation = {}, VideoAdClosedDelegate closedUnpaid = {});

private:
    struct Video;
    static Video& Current();

    static void InitIronSourceVideoAd(std::string_view adProvider, std::string_view appKey, std::string_view userID);
    static void IronSourceRewardedVideoAdOpenedEvent();
    static void IronSourceRewardedVideoAdRewardedEvent(const std::string& placement);
    static void IronSourceRewardedVideoAdClosedEvent();
    static void IronSourceRewardedVideoAdShowFailedEvent(const std::string& error);
    static void IronSourceVideoAvailabilityChangedEvent(bool available);
    static void IronSourceVideoStartEvent();
    static void IronSourceVideoEndEvent();
    static void GiveRewardIfVideoFinishedAndClosed();
};
