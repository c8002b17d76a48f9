#pragma once

#include "engine/core/EnumNames.h"

enum class EObjectiveState { Idle, Active, Success, Failure };
ENUM_NAMES(EObjectiveState, Idle, Active, Success, Failure);

enum class EObjectiveAttackableEvent { AttackableKilled, AttackableSpawned, AttackableDespawned, AttackableAttacked };

enum class EHUDObjectiveLayout { KillCount, Timer, HealthBar, PercentageBar };
ENUM_NAMES(EHUDObjectiveLayout, KillCount, Timer, HealthBar, PercentageBar);
