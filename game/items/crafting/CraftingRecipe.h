#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/items/ItemStats.h"

template <class T>
class Fields;

// Works out what two to six ingredients give and what that costs; an entry of CoreValues::CrRe.
// In order: FindBest, ParseIngredients, CalculateParams to show the player, and CreateItem once it is bought.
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

    struct Ingredient {
        int Level = 1;
        ItemQuality Quality = ItemQuality::Common;
        std::array<float, ItemStats::BiasableStatsCount> StatBiases = {1, 1, 1, 1, 1, 1, 1, 1, 1};
        bool IsPVP = false;
    };

    struct Parameters {
        std::array<float, 5> m_percentages{};         // the chances of Common to Artifact, 0 to 1
        ItemQuality m_quality = ItemQuality::Common;  // before the critical roll
        float m_chanceOfCriticalCraft = 0;            // of one quality more
        int m_minGearScore = 0;
        int m_level = 1;
        ItemSlot m_slot = ItemSlot::None;
        ItemSubType m_subType = ItemSubType::None;
        int m_softCost = 0;
        int m_hardCost = 0;
        int m_timeInSeconds = 0;
        char m_bias = 0;                      // the stat letter that the ingredients have most of, if one stands out
        int m_costRampBand = 0;               // of CrBase.CPens
        bool m_wasCappedByForgeTier = false;  // a better forge would have made a higher level
        float m_pvpItemChance = 0;
    };

    static void Describe(Fields<CraftingRecipe>& f);

    // A copy to work with, of the recipe that scores highest. Nulls in these lists are passed over.
    static std::optional<CraftingRecipe> FindBest(const ItemList& ingredients);
    int Evaluate(const ItemList& ingredients) const;  // 0 when something that it asks for is missing
    void ParseIngredients(const ItemList& items);
    void SetIngredients(std::vector<Ingredient> ingredients);  // both take the first six

    // A required gear score that the ingredients fall short of is made up for, at a price. None without ingredients or
    // without a sub-type.
    std::optional<Parameters> CalculateParams(ItemSubType subType, float requiredGearScore) const;
    // Null when nothing can be made: so take the price and the ingredients only after this. A critical craft is noted
    // on the selected pipeline.
    static ItemPtr CreateItem(const Parameters& params);

    // The steps of CalculateParams.
    static void CalculateQuality(Parameters& params, float qualityPoints);
    static void CalculateStatBias(Parameters& params, const std::vector<Ingredient>& ingredients);
    static void DetermineCost(int targetGearLevel, Parameters& params, float costModifier, float costPenaltyMultiplier);
    static void DetermineTime(int targetGearLevel, Parameters& params);
    static float CalculateQualityChance(float x, float min, float max, float mean);

    float CostMultiplier = 0;
    float SubTypeMultiplier = 0;
    float LevelMultiplier = 0;
    float QualityMultiplier = 0;
    std::vector<SubTypeCount> SubTypes;
    std::vector<QualityCount> Qualities;
    std::vector<NamedItemCount> NamedItems;

private:
    std::vector<Ingredient> m_ingredients;
};
