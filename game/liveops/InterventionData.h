#pragma once

#include <string_view>

#include "game/gamedata/hub/ISaveGameHandler.h"

// The steps by which the player is guided through the front end. Without them none is done.
class InterventionData {
public:
    // What is shown once, by a screen rather than by a step.
    struct MiscSavedFlags final : ISaveGameHandler {
        void Load(const ZRKeyValueStore& store) override;
        void Save(ZRKeyValueStore& store) override;

        bool NewCarapaceWeaponCalloutSeen = false;
    };

    static bool IsDone(std::string_view /*interventionID*/) { return false; }
    static bool PreviouslyShownThisSession(std::string_view /*interventionID*/) { return false; }
    static MiscSavedFlags& ExtraSavedFlags();
};
