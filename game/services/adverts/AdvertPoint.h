#pragma once

#include <string_view>

#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"

// A place in the game that pays for watching a video, and what analytics hears of it. The screen whose place it is
// calls the two below from its callbacks.
struct AdvertPoint {
    // A video that is left early is closed as well, without a result.
    void ShowVideo(ZRAdvertisingRewardedVideo::VideoAdResultDelegate finished,
                   ZRAdvertisingRewardedVideo::VideoAdClosedDelegate closed) const;
    void RecordFinished(bool rewarded) const;
    void RecordClosed() const;  // unless the video has been seen to end

    std::string_view name;     // "PreMission_FreeBlessing"
    bool inMission = false;    // the current mission's name goes along
    std::string_view mission;  // or this one: that of an event
};
