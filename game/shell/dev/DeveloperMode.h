#pragma once

#include "engine/app/StartOptions.h"

// Whether the game was started with --developer. Only then do the screens exist that grant currency and wipe the save.
struct DeveloperMode {
    static constexpr const char* kOption = "developer";
    static bool IsOn() { return StartOptions::IsSet(kOption); }
};
