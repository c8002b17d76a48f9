#pragma once

#include "game/items/ItemEnums.h"
