#pragma once

#include "engine/core/EnumNames.h"

enum class ESpawnerFlags { Important = 1, WeaponsActive = 2, NPCKnight = 4 };
ENUM_NAMES(ESpawnerFlags, Important, WeaponsActive, NPCKnight);

enum class ESpawnerState { Ready, Spawning, Done };

// Infantry prefers the cover points of its spawner's group. Those of an island are only for soldiers whose spawner
// names it, and these take no others.
enum class ECoverPointGroup { None, A, B, C, D, Island_A, Island_B, Island_C, Island_D };
ENUM_NAMES(ECoverPointGroup, None, A, B, C, D, Island_A, Island_B, Island_C, Island_D);
