#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/runtime/PickOne.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

namespace pugi {
class xml_node;
}  // namespace pugi

// What the three documents of assets/data/LootSystem have in common. docs/loot.md describes them.

template <class T>
using ByQuality = std::array<T, static_cast<size_t>(ItemQuality::Count)>;

template <class T>
T ForQuality(const auto& table, ItemQuality quality, T otherwise) {
    const auto index = static_cast<size_t>(quality);
    return index < table.size() ? table[index] : otherwise;
}

bool IsPVPStat(char statID);
bool HasPVPStat(std::string_view statTemplate);

// The end of a random item's name, and the statistics that go with it.
struct ItemGeneratorSuffix {
    int GetStatCount(char statID) const;

    std::string strTextID;  // may be empty
    std::string strAllowedQualities;
    std::string strStatTemplate;
};

class ItemGeneratorSuffixes {
public:
    void Load(pugi::xml_node root);
    // Picks one for the item's quality, and names the item after it if that is Superior or better. A bias decides
    // without a draw. Null when none fits.
    const ItemGeneratorSuffix* ChooseFor(InventoryItem& item, bool itemIsPVP, char statBias, ZRRandom& seededRNG) const;

private:
    std::vector<ItemGeneratorSuffix> m_all;
};
