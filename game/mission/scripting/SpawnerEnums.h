#pragma once

#include "engine/core/EnumNames.h"

enum class ESpawnerFlags { Important = 1, WeaponsActive = 2, NPCKnight = 4 };
ENUM_NAMES(ESpawnerFlags, Important, WeaponsActive, NPCKnight);

enum class ESpawnerState { Ready, Spawning, Done };

// Infantry takes cover only at points of its spawner's group.
enum class ECoverPointGroup { None, A, B, C, D, Island_A, Island_B, Island_C, Island_D };
ENUM_NAMES(ECoverPointGroup, None, A, B, C, D, Island_A, Island_B, Island_C, Island_D);
