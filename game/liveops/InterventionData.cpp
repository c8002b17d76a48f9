/*
 * Keeps the flags of callouts that are shown once in the player's save, with Load and Save sharing
 * one key, and hands out the one set of them that the run has.
 */
#include "game/liveops/InterventionData.h"

#include "engine/core/PerRun.h"
#include "game/foundation/save/ZRKeyValueStore.h"

namespace intervention_data {
// Existing saves hold this key, so renaming it would lose their flag.
constexpr std::string_view kCarapaceWeaponKey = "Intervention.Extra.WGCarapCall";
}

InterventionData::MiscSavedFlags& InterventionData::ExtraSavedFlags() { return PerRun<MiscSavedFlags>(); }

void InterventionData::MiscSavedFlags::Load(const ZRKeyValueStore& store) {
    NewCarapaceWeaponCalloutSeen = store.GetBool(intervention_data::kCarapaceWeaponKey);
}

void InterventionData::MiscSavedFlags::Save(ZRKeyValueStore& store) {
    store.SetBool(intervention_data::kCarapaceWeaponKey, NewCarapaceWeaponCalloutSeen);
}
