/*
 * Takes the build's version from the settings at the first request and answers later ones from
 * that copy.
 */
#include "game/services/platform/NativeBridges.h"

#include <utility>

#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRSettings.h"

namespace native_bridges {

struct BundleVersion {
    std::string s_bundleVersion;
    bool s_initialised = false;
};

}  // namespace native_bridges

const std::string& BundleVersionBinding::GetBundleVersion() {
    auto& known = PerRun<native_bridges::BundleVersion>();
    // The flag, not the text, marks it as known, so an empty version isn't fetched again.
    if (!std::exchange(known.s_initialised, true)) known.s_bundleVersion = ZRSettings::GetInstance().BundleVersion;
    return known.s_bundleVersion;
}
