#include "game/ui/widgets/ZRObjectDisabler.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/platform/ZRSocialBinding.h"

namespace {

constexpr float kSocialCheckInterval = 1;  // seconds

bool IsRegionChina() { return ServerSettingsInterface::GetRegion() == "CN"; }

}  // namespace

void ZRObjectDisabler::Describe(Fields<ZRObjectDisabler>& f) {
    f.Base<Component>();
    FIELD(disableOutsideChina);
    FIELD(disableFacebookBlocked);
    FIELD(enableOnInverse);
    FIELD(disableOnAndroid);
    FIELD(disableOniOS);
    FIELD(disableOnDesktopSocialHost);
    FIELD(disableOnWindows10);
    FIELD(disableOnTVBox);
    FIELD(disableOnCloudMobile);
}

void ZRObjectDisabler::OnLateFrame(float) {
    bool shown = true;
    if (disableFacebookBlocked || enableOnInverse) shown = !IsFacebookBlocked();
    if (disableOutsideChina || enableOnInverse) shown = IsRegionChina();
    if (!shown || disableOnAndroid) Object().SetActive(false);
}

bool ZRObjectDisabler::IsFacebookBlocked() {
    if (!IsRegionChina()) return false;
    if (Time::UnscaledNow() - lastCheckTime >= kSocialCheckInterval) {
        lastCheckTime = Time::UnscaledNow();
        cachedFacebookBlocked = !ZRSocialBinding::IsSocialServiceConnected(ZRSocialBinding::ZRSocialService::Facebook);
    }
    return cachedFacebookBlocked;
}
