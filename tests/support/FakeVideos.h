#pragma once

#include "game/services/ZRAdvertisingRewardedVideo.h"

// Videos that are over as soon as they begin.
struct FakeVideos final : ZRAdvertisingRewardedVideo {
    bool CanShow() const override { return true; }
    bool IsPlaying() const override { return false; }
    void Show(VideoAdResultDelegate finished, VideoAdClosedDelegate closed) override { finished(pays), closed(); }

    bool pays = true;
};
