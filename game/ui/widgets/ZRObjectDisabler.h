#pragma once

#include "engine/scene/Component.h"

// Hides its object in regions and on platforms where what it offers is not available. A hidden one stays hidden.
class ZRObjectDisabler final : public Component {
public:
    static void Describe(Fields<ZRObjectDisabler>& f);
    void OnLateFrame(float dt) override;

private:
    bool IsFacebookBlocked();

    bool disableOutsideChina = false;
    bool disableFacebookBlocked = false;
    bool enableOnInverse = false;  // runs both tests above; the region's decides
    bool disableOnAndroid = false;
    // For other platforms; they do nothing on this one.
    bool disableOniOS = false;
    bool disableOnDesktopSocialHost = false;
    bool disableOnWindows10 = false;
    bool disableOnTVBox = false;
    bool disableOnCloudMobile = false;

    bool cachedFacebookBlocked = false;
    double lastCheckTime = -1;  // unscaled seconds
};
