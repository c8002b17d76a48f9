#pragma once

#include <vector>

#include "game/foundation/data/ZRXmlResources.h"

// The game's tuning values. Nothing loads them yet.
class CoreValues : public ZRXmlResource {
public:
    static const CoreValues* Data() { return ZRXmlResources::Instance().Find<CoreValues>("CoreValues").get(); }

    std::vector<int> SupplyRunChances;  // four, rising, in per cent
};
