/*
 * Keeps the ids of running sequences in a list and works out which wargear lessons count as done.
 * Both live in one State held per run, which ClearTutorialFlags replaces as a whole.
 */
#include "game/hud/tutorials/WargearTutorialsChecker.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/foundation/diagnostics/ZRLog.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/guidance/InterventionData.h"

void WargearTutorialsChecker::SetTutorialFlag(std::string_view id) {
    std::vector<std::string>& active = Now().s_activeTutorialFlags;
    // An id is held once at most, so setting it twice still takes a single clear.
    if (std::ranges::count(active, id) > 0) return;
    active.emplace_back(id);
    ZRLog::Write(fmt::format("########## Activating sequence flag: {}", id));
}

void WargearTutorialsChecker::ClearTutorialFlag(std::string_view id) {
    if (std::erase(Now().s_activeTutorialFlags, id) > 0)
        ZRLog::Write(fmt::format("########## ENDING sequence flag: {}", id));
}

bool WargearTutorialsChecker::IsTutorialFlagActive(std::string_view id) {
    // Disabling interventions masks the flags without removing them; they count again once it is
    // lifted.
    return !GameData::GetInstance().InterventionsDisabled && std::ranges::count(Now().s_activeTutorialFlags, id) > 0;
}

// An unlocked feature counts as a finished lesson, even if its intervention was not done. The
// answers stay as they are until the next call.
void WargearTutorialsChecker::UpdateTutorialFlags() {
    const GameData& data = GameData::GetInstance();
    const bool crafts = data.IsFeatureUnlocked(FeatureAccess::FullCrafting);
    const bool equips = data.IsFeatureUnlocked(FeatureAccess::OtherWargearButtons);
    State& state = Now();
    state.s_craftingTutorialCompleted = crafts || InterventionData::IsDone("UJ03Crafting_05");
    state.s_craftingCollectTutorialCompleted = crafts || InterventionData::IsDone("UJ03Crafting_05A");
    state.s_wargearDragEquipTutorialCompleted = equips || InterventionData::IsDone("UJ02EquipShield_06");
    state.s_wargearDetailEquipTutorialCompleted = equips || InterventionData::IsDone("UJ02AEquipGatling_03");
}
