#pragma once

#include "game/items/ItemEnums.h"

// Raises the player to that level, and dresses their knight in items of it. The guns stay of their kind.
void WearGear(ItemQuality quality, int level);
