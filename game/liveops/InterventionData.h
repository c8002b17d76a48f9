#pragma once

#include <string_view>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/liveops/ZRInterventionSystem.h"

// The steps by which the player is guided through the front end. Without guidance each counts as done, or what waits
// for one would never open.
class InterventionData {
public:
    // What is shown once, by a screen rather than by a step.
    struct MiscSavedFlags final : ISaveGameHandler {
        void Load(const ZRKeyValueStore& store) override;
        void Save(ZRKeyValueStore& store) override;

        bool NewCarapaceWeaponCalloutSeen = false;
    };

    static bool IsDone(std::string_view /*interventionID*/) { return !ZRInterventionSystem::Exists(); }
    static bool PreviouslyShownThisSession(std::string_view /*interventionID*/) { return false; }
    static MiscSavedFlags& ExtraSavedFlags();
};
