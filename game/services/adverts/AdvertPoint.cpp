/*
 * Reports to analytics how a video at one place in the game starts and ends, and hands the
 * screen's callbacks to the rewarded video.
 */
#include "game/services/adverts/AdvertPoint.h"

#include "game/services/analytics/Analytics.h"

namespace {

std::string MissionOf(const AdvertPoint& point) {
    return point.inMission ? Analytics::GetCurrentMissionName() : std::string(point.mission);
}

}  // namespace

void AdvertPoint::ShowVideo(ZRAdvertisingRewardedVideo::VideoAdResultDelegate finished,
                            ZRAdvertisingRewardedVideo::VideoAdClosedDelegate closed) const {
    Analytics::GetCastedInstance().RecordEvent_AdVideoStarted(name, MissionOf(*this));
    // Both uses of closed are copies, since moving the first could leave the other one empty.
    ZRAdvertisingRewardedVideo::DisplayVideoAdvert(std::move(finished), closed, {}, closed);
}

void AdvertPoint::RecordFinished(bool rewarded) const {
    Analytics::GetCastedInstance().RecordEvent_AdVideoFinished(name, rewarded, MissionOf(*this));
}

void AdvertPoint::RecordClosed() const {
    // A video already seen to end is not reported again as unrewarded.
    if (!Analytics::GetStatsTracker().IsVideoAdvertFinished()) RecordFinished(false);
}
