#include "game/items/generation/LootData.h"

#include <algorithm>

#include "game/foundation/data/XmlUtil.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

bool IsPVPStat(char statID) { return statID == 'p' || statID == 'r' || statID == 'g' || statID == 'f'; }

bool HasPVPStat(std::string_view statTemplate) { return std::ranges::any_of(statTemplate, IsPVPStat); }

int ItemGeneratorSuffix::GetStatCount(char statID) const {
    return static_cast<int>(std::ranges::count(strStatTemplate, statID));
}

void ItemGeneratorSuffixes::Load(pugi::xml_node root) {
    for (const pugi::xml_node suffix : root.children("Suffix"))
        m_all.push_back({XmlUtil::GetString(suffix, "text"), XmlUtil::GetString(suffix, "quality"),
                         XmlUtil::GetString(suffix, "stats")});
}

const ItemGeneratorSuffix* ItemGeneratorSuffixes::ChooseFor(InventoryItem& item, bool itemIsPVP, char statBias,
                                                            ZRRandom& seededRNG) const {
    std::vector<const ItemGeneratorSuffix*> candidates;
    for (const ItemGeneratorSuffix& suffix : m_all)
        if (ItemGenerator::QualityInString(item.GetQuality(), suffix.strAllowedQualities) &&
            HasPVPStat(suffix.strStatTemplate) == itemIsPVP)
            candidates.push_back(&suffix);
    if (candidates.empty()) return nullptr;

    const auto lettersOfBias = [&](const ItemGeneratorSuffix* suffix) { return suffix->GetStatCount(statBias); };
    const ItemGeneratorSuffix* chosen =
        statBias != 0 ? *std::ranges::max_element(candidates, {}, lettersOfBias) : PickOne(candidates, seededRNG);
    if (item.GetQuality() >= ItemQuality::Superior) item.SetNameSuffix(chosen->strTextID);
    return chosen;
}
