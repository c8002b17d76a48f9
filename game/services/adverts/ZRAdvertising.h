#pragma once

#include <string_view>

#include "engine/scene/Component.h"

// Starts the advert service, and stops the game while an advert covers it. The component tells the service when the
// application is paused.
class ZRAdvertising final : public Component {
public:
    static void Describe(Fields<ZRAdvertising>& f);

    static void Init(std::string_view adProvider);             // each kind of advert only the first time
    static std::string_view PluginVersion() { return "1.0"; }  // of the service's client library
    static void AdvertisementDisplayed();
    static void AdvertisementDismissed();

    void OnApplicationPaused() override;
    void OnApplicationResumed() override;
};
