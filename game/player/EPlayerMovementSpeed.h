#pragma once

#include "engine/core/EnumNames.h"

// The paces of the walker. Unpause stands for the one that it had before the pause.
enum class EPlayerMovementSpeed { SlowWalk, Walk, Run, Sprint, Pause, Unpause };
ENUM_NAMES(EPlayerMovementSpeed, SlowWalk, Walk, Run, Sprint, Pause, Unpause);
