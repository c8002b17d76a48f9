#pragma once

#include <string_view>

// The steps by which the player is guided through the front end. Without them none is done.
class InterventionData {
public:
    static bool IsDone(std::string_view /*interventionID*/) { return false; }
    static bool PreviouslyShownThisSession(std::string_view /*interventionID*/) { return false; }
};
