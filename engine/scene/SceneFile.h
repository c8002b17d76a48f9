#pragma once

#include <optional>
#include <string_view>

#include "engine/assets/Assets.h"

// The file of the scene of that name, in whichever folder it lies.
std::optional<AssetFile> FindSceneFile(std::string_view name);
