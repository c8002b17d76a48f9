#pragma once

#include "engine/core/EnumNames.h"

enum class AttackSource { Player, Enemy, Environment, NPCKnight };
ENUM_NAMES(AttackSource, Player, Enemy, Environment, NPCKnight);
