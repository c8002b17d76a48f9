#pragma once

#include <string_view>

// The weapons that a walker is meant to start with. What it really carries is up to its knight state and the dresser.
struct PlayerLoadout {
    static constexpr std::string_view k_strDefaultCannon = "Player/Cannons/BattleCannon_Standard";
    static constexpr std::string_view k_strDefaultCarapace = "Player/Carapace/Carapace_Rockets";
    static constexpr std::string_view k_strDefaultSmallGun = "Player/SmallGuns/SmallGun_Brennet";

    static void EquipPlayer() {}
};
