/*
 * Reads the guidance steps, story pages and popups from their data fields, looks them up and keeps
 * which steps are done. The two static questions reach the current data through
 * ZRInterventionSystem, while the member lookups scan this object's own lists and return the first
 * match or null. PostLoad links steps that share completion conditions. Load and Save go through
 * the steps in the list, so it has to be filled before a saved game is loaded.
 */
#include "game/liveops/guidance/InterventionData.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"

namespace intervention_data {
namespace {

constexpr std::string_view kCarapaceWeaponKey = "Intervention.Extra.WGCarapCall";
constexpr std::string_view kFlagsKey = "Intervention.Flags";  // by SaveID

const ZRUIIIntervention* Find(std::string_view actionData) {
    ZRUIIInterventionData* data = ZRInterventionSystem::GetInterventionData();
    return data ? data->GetIntervention(actionData) : nullptr;
}

}  // namespace
}  // namespace intervention_data

void InterventionTrigger::Describe(Fields<InterventionTrigger>& f) {
    FIELD(TriggerType);
    FIELD(Data);
}

void InterventionTriggerList::Describe(Fields<InterventionTriggerList>& f) {
    f.Field("InterventionTrigger", &InterventionTriggerList::m_triggers).Unwrapped();
}

void ConditionsData::Describe(Fields<ConditionsData>& f) {
    FIELD(AsAbove).AsElement();
    FIELD(AsBelow).AsElement();
    FIELD(Screen).AsElement();
    FIELD(When).AsElement();
    FIELD(Triggers);
    FIELD(AnyOrAll).AsElement();
    FIELD(DisableOnPlatforms).AsElement();
}

void InterventionPopup::Describe(Fields<InterventionPopup>& f) {
    FIELD(CustomScene);
    FIELD(DialogOffset).ItemsNamed("Vector2");
    FIELD(ButtonName).AsElement();
    FIELD(ArrowAngle).AsElement();
    FIELD(ArrowDistanceOffset).AsElement();
    FIELD(Delay).AsElement();
    FIELD(DragAndDrop).AsElement();
    FIELD(WaitForCurrentToClose).AsElement();
    FIELD(TriggerToolTips).AsElement();
    FIELD(ButtonLookupType).AsElement();
}

void StoryScene::Describe(Fields<StoryScene>& f) { FIELD(CustomScene); }

void InterventionData::Describe(Fields<InterventionData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(InterventionList).ItemsNamed("Intervention");
    FIELD(StorySceneList).ItemsNamed("StoryScene");
    FIELD(PopupList).ItemsNamed("InterventionPopup");
}

InterventionData::MiscSavedFlags& InterventionData::ExtraSavedFlags() { return PerRun<MiscSavedFlags>(); }

bool InterventionData::IsDone(std::string_view actionData) {
    const ZRUIIIntervention* intervention = intervention_data::Find(actionData);
    // The null test has to come first, as the next one reads the step. InterventionsDisabled makes
    // even an unfinished step count as done.
    return !intervention || intervention->IsCompleted() || GameData::GetInstance().InterventionsDisabled;
}

bool InterventionData::PreviouslyShownThisSession(std::string_view actionData) {
    // The cast gives null for a missing step as well as for one of another type, and both count as
    // not shown.
    const auto* intervention = dynamic_cast<const Intervention*>(intervention_data::Find(actionData));
    return intervention && intervention->PreviouslyShownThisSession;
}

Intervention* InterventionData::GetInterventionBySaveID(int saveID) {
    const auto found = std::ranges::find(InterventionList, saveID, &Intervention::SaveID);
    return found == InterventionList.end() ? nullptr : &*found;
}

Intervention* InterventionData::GetIntervention(std::string_view actionData) {
    const auto found = std::ranges::find(InterventionList, actionData, &Intervention::ActionData);
    return found == InterventionList.end() ? nullptr : &*found;
}

InterventionPopup* InterventionData::GetPopup(std::string_view sceneName) {
    const auto isIt = [&](const InterventionPopup& popup) {
        return popup.CustomScene && popup.CustomScene->Name == sceneName;
    };
    const auto found = std::ranges::find_if(PopupList, isIt);
    return found == PopupList.end() ? nullptr : &*found;
}

// Clears only Done: PreviouslyShownThisSession and the extra saved flags keep their values.
void InterventionData::Reset() {
    for (Intervention& intervention : InterventionList) intervention.Done = false;
}

void InterventionData::PostLoad() {
    ZRXmlResource::PostLoad();
    // The dependants are kept as pointers into InterventionList, so adding, removing or sorting
    // steps after this would leave them pointing at the wrong step or at freed memory.
    for (size_t i = 0; i < InterventionList.size(); ++i)
        if (Intervention* leader = FindNeighbourWithOwnConditions(i, &Intervention::CompletionConditions))
            leader->m_completionDependants.push_back(&InterventionList[i]);
}

// Walks from a step marked AsAbove or AsBelow to the nearest one in that direction with neither
// mark, passing marked ones whichever way they point. If steps 2 and 3 are AsAbove and step 1 is
// unmarked, index 3 passes 2 and returns step 1. Null means that the step has conditions of its
// own or that the walk found none.
Intervention* InterventionData::FindNeighbourWithOwnConditions(size_t index, ConditionsData Intervention::*set) {
    const ConditionsData& own = InterventionList[index].*set;
    if (!own.AsAbove && !own.AsBelow) return nullptr;
    // AsAbove wins when both marks are set, except at index 0, where nothing is above and only
    // AsBelow can give a direction.
    const int direction = own.AsAbove && index > 0 ? -1 : 1;
    if (direction > 0 && !own.AsBelow) return nullptr;
    for (int i = static_cast<int>(index) + direction; i >= 0 && i < GetInterventionCount(); i += direction) {
        const ConditionsData& other = GetIntervention(i)->*set;
        if (!other.AsAbove && !other.AsBelow) return GetIntervention(i);
    }
    return nullptr;
}

void InterventionData::Load(const ZRKeyValueStore& store) {
    using namespace intervention_data;
    // The bit is chosen by SaveID and not by place in the list, so steps can move in the data
    // without taking over each other's progress.
    for (Intervention& intervention : InterventionList)
        intervention.Done = store.GetBitFlag(kFlagsKey, intervention.SaveID);
    ExtraSavedFlags().NewCarapaceWeaponCalloutSeen = store.GetBool(kCarapaceWeaponKey);
}

void InterventionData::Save(ZRKeyValueStore& store) {
    using namespace intervention_data;
    for (const Intervention& intervention : InterventionList)
        store.SetBitFlag(kFlagsKey, intervention.SaveID, intervention.Done);
    store.SetBool(kCarapaceWeaponKey, ExtraSavedFlags().NewCarapaceWeaponCalloutSeen);
}
