#pragma once

#include <string_view>

#include "game/enemies/infantry/SmallHumanoidDestination.h"

class SmallHumanoidCoverPoint;

// Knows where infantry can take cover, and which soldier holds which place.
class SmallHumanoidManager {
public:
    static void AddDestination(SmallHumanoidCoverPoint& destination);  // a second time changes nothing
    static void RemoveDestination(const SmallHumanoidCoverPoint& destination);

    // Both give the destination that the unit holds afterwards, or none. The slot that it stands in counts as free.
    // The nearest that has room. One of the preferred group wins over all others; island groups are kept apart,
    // and so is the cover of another fight, in a NavigationArea to which the unit's own does not lead.
    static SmallHumanoidDestination* FindDestination(AttackableSmallHumanoid& unit, EDestination kind,
                                                     ECoverPointGroup preferredGroup);
    // A unit that is sent to a place full of others is despawned.
    static SmallHumanoidDestination* FindDestinationById(AttackableSmallHumanoid& unit, std::string_view id);

    static SmallHumanoidDestination* GetDestination(const AttackableSmallHumanoid& unit);
    static void RemoveHumanoid(const AttackableSmallHumanoid& unit);  // gives its slot back
    static void Reset();                                              // when a mission ends
};
