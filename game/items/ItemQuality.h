#pragma once

#include "engine/core/EnumNames.h"

enum class ItemQuality { Common, Reinforced, Superior, Masterwork, Artifact, Mythical, Count };
ENUM_NAMES(ItemQuality, Common, Reinforced, Superior, Masterwork, Artifact, Mythical, Count);
