#pragma once

#include <optional>
#include <vector>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class GameDataLevelEntryConditions;

// What a simulated player does with wargear between missions, by the game's own rules and at its prices.
class CareerWorkshop {
public:
    struct Tally {
        std::vector<int> crates = std::vector<int>(static_cast<size_t>(ItemQuality::Count));  // opened, by quality
        int crafts = 0;
        int upgrades = 0;
        int scrapped = 0;
        int oreSpent = 0;
    };

    void OpenCrates();
    void ScrapSurplus();
    static bool DressFor(const GameDataLevelEntryConditions& conditions);  // whether the knight then meets them

    // Both take one step at the forge, and answer false when there is none that can be paid for.
    bool WorkTowards(const GameDataLevelEntryConditions& conditions);  // the cheapest that meets one more of them
    bool ImproveWeakest();                                             // the most gear score for its ore

    const Tally& GetTally() const { return m_tally; }

private:
    // An upgrade of the item, or a craft of its kind from the ingredients.
    struct Offer {
        ItemPtr item;
        int gearScore = 0;
        int cost = 0;
        int upgrades = 0;
        ItemList ingredients = {};
        int target = 0;
    };

    static std::vector<Offer> OffersFor(const ItemPtr& item, int target);
    bool Take(const std::optional<Offer>& offer);
    void Craft(const Offer& offer);

    Tally m_tally;
};
