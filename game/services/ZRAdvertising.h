#pragma once

#include <string_view>

#include "engine/core/Service.h"

// Adverts, while a subclass is kept alive. Without one there are none to show.
class ZRAdvertising : public Service<ZRAdvertising> {
public:
    enum class Kind { RewardedVideo, Interstitial, Offerwall };

    virtual ~ZRAdvertising() = default;

    static std::string_view PluginVersion() { return "1.0"; }
    static void Init(std::string_view /*provider*/) {}
    static bool IsInitialised(Kind kind) { return Exists() && Instance().CanShow(kind); }
    static void Display(Kind kind) {
        if (IsInitialised(kind)) Instance().Show(kind);
    }

private:
    virtual bool CanShow(Kind kind) const = 0;
    virtual void Show(Kind kind) = 0;
};

// Pays gold for the offers that the player has taken up, while a subclass is kept alive.
class OfferwallProvider : public Service<OfferwallProvider> {
public:
    static OfferwallProvider* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~OfferwallProvider() = default;

    virtual void RequestOfferwallCredits() = 0;
    virtual bool HasPendingAwards() const = 0;
    virtual void RewardPendingGold() = 0;
};
