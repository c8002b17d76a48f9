#pragma once

#include <string_view>
#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/liveops/guidance/InterventionPopup.h"
#include "game/liveops/guidance/StoryScene.h"

// All that guides the player through the front end, from assets/data/InterventionData.xml.
class InterventionData final : public ZRXmlResource, public ZRUIIInterventionData, public ISaveGameHandler {
public:
    // What is shown once, by a screen rather than by a step.
    struct MiscSavedFlags {
        bool NewCarapaceWeaponCalloutSeen = false;
    };

    static void Describe(Fields<InterventionData>& f);
    static MiscSavedFlags& ExtraSavedFlags();

    // Of the first step with that ActionData. Where nobody is guided, what waits for a step finds it done.
    static bool IsDone(std::string_view actionData);
    static bool PreviouslyShownThisSession(std::string_view actionData);

    int GetInterventionCount() const override { return static_cast<int>(InterventionList.size()); }
    Intervention* GetIntervention(int index) override { return &InterventionList[static_cast<size_t>(index)]; }
    Intervention* GetInterventionBySaveID(int saveID) override;
    Intervention* GetIntervention(std::string_view actionData) override;
    void Reset() override;

    InterventionPopup* GetPopup(std::string_view sceneName);

    void PostLoad() override;
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    std::vector<Intervention> InterventionList;
    std::vector<StoryScene> StorySceneList;
    std::vector<InterventionPopup> PopupList;

private:
    Intervention* FindNeighbourWithOwnConditions(size_t index, ConditionsData Intervention::*set);
};
