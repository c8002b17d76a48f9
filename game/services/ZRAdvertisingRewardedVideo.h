#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Service.h"

// Videos that pay whoever watches them, while a subclass is kept alive. Without one there are none to show.
class ZRAdvertisingRewardedVideo : public Service<ZRAdvertisingRewardedVideo> {
public:
    using VideoAdResultDelegate = std::function<void(bool bAllowReward)>;
    using VideoAdClosedDelegate = std::function<void()>;

    virtual ~ZRAdvertisingRewardedVideo() = default;

    static bool IsVideoAdvertAvailable(std::string_view /*location*/ = {}) { return Exists() && Instance().CanShow(); }
    static bool IsVideoPlaying() { return Exists() && Instance().IsPlaying(); }
    // The result comes first. A video that earns nothing calls neither.
    static void DisplayVideoAdvert(VideoAdResultDelegate finished, VideoAdClosedDelegate closed,
                                   std::string_view /*location*/ = {}) {
        if (Exists()) Instance().Show(std::move(finished), std::move(closed));
    }

private:
    virtual bool CanShow() const = 0;
    virtual bool IsPlaying() const = 0;
    virtual void Show(VideoAdResultDelegate finished, VideoAdClosedDelegate closed) = 0;
};
