#pragma once

#include "engine/core/Service.h"

// The forge's screen, for as long as it is entered.
class UIScreen_Crafting : public Service<UIScreen_Crafting> {
public:
    static bool IsInstanced() { return Exists(); }
};
