#pragma once

#include <vector>

#include "engine/core/Ref.h"

class SceneObject;

// The shots, effects, widgets and sound sources that a fight will want, made before it begins: of each pooled template
// to which the loaded scenes and the units in their pools lead, its `MadeAhead`. Units are counted by their spawners.
class FightSupplies {
public:
    FightSupplies();  // looks for the templates, and makes nothing yet

    // One of so many equal shares of what is still to be made.
    void MakeShare(int sharesLeft);
    void MakeAll() { MakeShare(1); }

private:
    struct Order {
        Ref<const SceneObject> source;
        int freeCount;   // what its pool is to hold after this one
        float fullness;  // the same as a share of its `MadeAhead`
    };

    std::vector<Order> m_orders;  // one for each copy; the next is last
};
