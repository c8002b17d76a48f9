#pragma once

#include <string_view>

#include "game/foundation/data/DateTime.h"

// A notification on the device which says that free supplies are waiting.
struct SupplyNotice {
    void ScheduleFor(DateTime fireTime) const;  // UTC; in place of the pending one of its key

    std::string_view profile;
    std::string_view key = {};
    std::string_view analyticsName;
    std::string_view bodyID;  // text ids
    std::string_view actionID;
};
