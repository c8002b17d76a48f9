#pragma once

#include <iterator>

// The weighted draw of reward sets, loot and quests: the position of one of the items that `takesPart` admits, or -1.
// `drawUpTo` gives a number from 0 to the total weight. A tie goes to the earlier item, so when all weights are 0 the
// first is drawn.
template <class Items, class Admits, class Weight, class Draw>
int WeightedDraw(const Items& items, Admits takesPart, Weight weightOf, Draw drawUpTo) {
    float total = 0;
    for (const auto& item : items)
        if (takesPart(item)) total += weightOf(item);

    const float drawn = drawUpTo(total);
    float low = 0;
    for (int i = 0; i < std::ssize(items); ++i) {
        if (!takesPart(items[i])) continue;
        const float high = low + weightOf(items[i]);
        if (low <= drawn && drawn <= high) return i;
        low = high;
    }
    return -1;
}
