#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/PerRun.h"

// Tells the front end's screens which guided sequences are running and which are behind the player, so that they can
// keep themselves simple meanwhile. Nothing of it is saved.
class WargearTutorialsChecker {
public:
    static void SetTutorialFlag(std::string_view id);
    static void ClearTutorialFlag(std::string_view id);
    static bool IsTutorialFlagActive(std::string_view id);  // none is while the player is not guided at all
    static bool CheckFlag(std::string_view id) { return IsTutorialFlagActive(id); }

    static bool IsCraftingTutorialActive() { return IsTutorialFlagActive("crafting_tutorial"); }
    static bool IsSupplyDropTutorialActive() { return IsTutorialFlagActive("free_supply_drop"); }
    static bool IsDetailEquipTutorialActive() { return IsTutorialFlagActive("detail_equip_tutorial"); }
    static bool IsValorChestTutorialActive() { return IsTutorialFlagActive("valor_chests"); }

    // As of the last UpdateTutorialFlags.
    static bool IsCraftingTutorialComplete() { return Now().s_craftingTutorialCompleted; }
    static bool IsCraftingCollectTutorialComplete() { return Now().s_craftingCollectTutorialCompleted; }
    static bool IsWargearDragEquipTutorialComplete() { return Now().s_wargearDragEquipTutorialCompleted; }
    static bool IsWargearDetailEquipTutorialComplete() { return Now().s_wargearDetailEquipTutorialCompleted; }

    static void UpdateTutorialFlags();
    static void ClearTutorialFlags() { Now() = {}; }

private:
    struct State {
        bool s_craftingTutorialCompleted = false;
        bool s_craftingCollectTutorialCompleted = false;
        bool s_wargearDragEquipTutorialCompleted = false;
        bool s_wargearDetailEquipTutorialCompleted = false;
        std::vector<std::string> s_activeTutorialFlags;
    };

    static State& Now() { return PerRun<State>(); }
};
