/*
 * Chains the warm-ups a place needs, one after the other.
 */
#include "game/presentation/rendering/WarmUps.h"

#include "engine/render/WarmUp.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace {

bool WarmUpPlace(const char* name, bool frontend) {
    // The && makes each step wait until the one before reports true; bloom is warmed up only where
    // the quality tier has it.
    return WarmUps::ForScreens() && WarmUp::Continue(name, PerformanceManager::ShadowsEnabled(frontend)) &&
           (!PerformanceManager::BloomEnabled(frontend) || WarmUp::Continue("Bloom"));
}

}  // namespace

bool WarmUps::ForScreens() { return WarmUp::Continue("Screens"); }
bool WarmUps::ForFrontEnd() { return WarmUpPlace("FrontEnd", true); }
bool WarmUps::ForMission() { return WarmUpPlace("Mission", false); }
