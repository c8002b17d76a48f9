#pragma once

#include <string>
#include <vector>

#include "game/items/ItemEnums.h"

template <class T>
class Fields;

// What a craft asks of its ingredients; an entry of CoreValues::CrRe.
class CraftingRecipe {
public:
    struct SubTypeCount {
        static void Describe(Fields<SubTypeCount>& f);
        ItemSubType SubType{};
        int Count = 0;
    };
    struct QualityCount {
        static void Describe(Fields<QualityCount>& f);
        ItemQuality Quality{};
        int Count = 0;
    };
    struct NamedItemCount {
        static void Describe(Fields<NamedItemCount>& f);
        std::string ItemNameStrID;
        int Count = 0;
    };

    static void Describe(Fields<CraftingRecipe>& f);

    float CostMultiplier = 0;
    float SubTypeMultiplier = 0;
    float LevelMultiplier = 0;
    float QualityMultiplier = 0;
    std::vector<SubTypeCount> SubTypes;
    std::vector<QualityCount> Qualities;
    std::vector<NamedItemCount> NamedItems;
};
