/*
 * Turns a set of ingredients into the level, quality, stat bias, price and time of a crafted item,
 * then rolls the item itself. ParseIngredients or SetIngredients puts the ingredients into the
 * recipe, and CalculateParams works from them through one Parameters record that its steps fill in
 * turn. CreateItem needs only that record. The tables by level, quality or number of ingredients
 * come from CoreValues.
 */
#include "game/items/crafting/CraftingRecipe.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

using Ingredient = CraftingRecipe::Ingredient;
using Parameters = CraftingRecipe::Parameters;

constexpr int kTopCraftedLevel = GameDataLevelling::k_iPlayerLevelCap;
constexpr int kTopItemLevel = GameDataLevelling::k_iItemLevelCap;
constexpr int kArtifact = static_cast<int>(ItemQuality::Artifact);
// One letter for each biasable stat. CalculateStatBias indexes this by position in the summed
// StatBiases, so the two orders must change together.
constexpr std::string_view kBiasLetters = "stcdXprgf";

ItemQuality NextQuality(ItemQuality quality) { return static_cast<ItemQuality>(static_cast<int>(quality) + 1); }

float GearScoreOf(int level, ItemQuality quality) {
    return static_cast<float>(InventoryItem::CalcGearScore(level, quality));
}

float HighestLevel(const std::vector<Ingredient>& ingredients) {
    return static_cast<float>(std::ranges::max(ingredients, {}, &Ingredient::Level).Level);
}

// A little above the best ingredient: the more so, the more there are and the closer their levels lie.
int CraftedLevel(const std::vector<Ingredient>& ingredients) {
    float sum = 0;
    for (const Ingredient& ingredient : ingredients) sum += static_cast<float>(ingredient.Level);
    const float mean = sum / static_cast<float>(ingredients.size());
    const auto lowest = static_cast<float>(std::ranges::min(ingredients, {}, &Ingredient::Level).Level);
    // Lowest over mean is 1 for equal levels and shrinks as they spread. With a modifier of 1,
    // levels 10 and 10 give 11.5, so 11; levels 1 and 10 give a bonus of 1 / 5.5 = 0.18 and 10.68,
    // so 10.
    const float bonus = CoreValues::Get().CrBase.Mods[ingredients.size()] * lowest / mean;
    return std::clamp(Math::TruncateToInt(HighestLevel(ingredients) + 0.5f + bonus), 1, kTopCraftedLevel);
}

// Each ingredient brings the points of its quality, scaled by its level against the highest:
// beside one of level 20, level 10 brings half. SetIngredients keeps levels at 1 or more, so this
// never divides by 0.
float QualityPoints(const std::vector<Ingredient>& ingredients) {
    const float highest = HighestLevel(ingredients);
    float points = 0;
    for (const Ingredient& ingredient : ingredients)
        points += static_cast<float>(ingredient.Level) / highest *
                  ForQuality(CoreValues::Get().CrBase.QPs, ingredient.Quality, 0.f);
    return points;
}

// Raises the item towards the gear score. Gives what is added to its price for that, as a fraction of the price.
float MakeUpShortfall(Parameters& params, float qualityPoints, float target, int levelCap) {
    const CoreValues::CBV& tuning = CoreValues::Get().CrBase;
    // A score of 150 against a target of 200 falls short by 0.25, and the quality is worked out
    // anew from 0.75 of the points. It may drop first, and the loops below climb from there.
    const float shortfall = (target - GearScoreOf(params.m_level, params.m_quality)) / target;
    CraftingRecipe::CalculateQuality(params, qualityPoints * (1 - shortfall));

    float qualityPenalty = 1;
    // Steps the quality up only while even the top item level could not reach the target with it.
    // Each step multiplies the penalty again. An Artifact can still take one step, to the quality
    // above it, where the loop ends.
    while (params.m_quality <= ItemQuality::Artifact && GearScoreOf(kTopItemLevel, params.m_quality) < target) {
        params.m_quality = NextQuality(params.m_quality);
        qualityPenalty *= tuning.QRampPen;
    }
    // Then the level climbs by one until the target, the forge's cap or the top crafted level is
    // met. The flag is set afresh before each step, so it stays true only when the cap stopped the
    // climb.
    while (params.m_level < kTopCraftedLevel) {
        params.m_wasCappedByForgeTier = params.m_level >= levelCap;
        if (params.m_wasCappedByForgeTier || GearScoreOf(++params.m_level, params.m_quality) >= target) break;
    }

    // Takes the first band that covers the shortfall. The search leaves out the last band, which
    // so takes whatever is larger: with bands 0.1, 0.3 and 0.5, a shortfall of 0.25 gives index 1
    // and 0.8 gives index 2. The list must not be empty.
    const auto band = std::find_if(tuning.CPens.begin(), tuning.CPens.end() - 1,
                                   [&](const CoreValues::CPen& penalty) { return penalty.Band >= shortfall; });
    params.m_costRampBand = static_cast<int>(band - tuning.CPens.begin());
    return qualityPenalty * shortfall * band->Mult * tuning.CPenMult;
}

// A Mythical item is priced and timed as an Artifact.
void SetQualityChances(Parameters& params) {
    // The chances add up to 1: a Common item with a critical chance of 0.3 gets 0.7 for Common and
    // 0.3 for the next quality. Returning early from Artifact on keeps the second index in range.
    const int quality = static_cast<int>(params.m_quality);
    if (quality >= kArtifact) {
        params.m_percentages[kArtifact] = 1;
        return;
    }
    params.m_percentages[quality] = 1 - params.m_chanceOfCriticalCraft;
    params.m_percentages[quality + 1] = params.m_chanceOfCriticalCraft;
}

float WeighByQualityChances(const Parameters& params, float base, const std::vector<CoreValues::CurrF>& factors,
                            float CoreValues::CurrF::*currency) {
    float sum = 0;
    for (size_t quality = 0; quality < params.m_percentages.size(); ++quality)
        sum += base * factors[quality].*currency * params.m_percentages[quality];
    return sum;
}

}  // namespace

void CraftingRecipe::SubTypeCount::Describe(Fields<SubTypeCount>& f) {
    FIELD(SubType);
    FIELD(Count);
}

void CraftingRecipe::QualityCount::Describe(Fields<QualityCount>& f) {
    FIELD(Quality);
    FIELD(Count);
}

void CraftingRecipe::NamedItemCount::Describe(Fields<NamedItemCount>& f) {
    FIELD(ItemNameStrID);
    FIELD(Count);
}

void CraftingRecipe::Describe(Fields<CraftingRecipe>& f) {
    FIELD(CostMultiplier);
    FIELD(SubTypeMultiplier);
    FIELD(LevelMultiplier);
    FIELD(QualityMultiplier);
    FIELD(SubTypes);
    FIELD(Qualities);
    FIELD(NamedItems);
}

std::optional<CraftingRecipe> CraftingRecipe::FindBest(const ItemList& ingredients) {
    const std::vector<CraftingRecipe>& recipes = CoreValues::Get().CrRe;
    if (recipes.empty()) return std::nullopt;
    // The first of equal scores wins, so when every recipe scores 0 the first in the table comes
    // back, not an empty result.
    return *std::ranges::max_element(recipes, {},
                                     [&](const CraftingRecipe& recipe) { return recipe.Evaluate(ingredients); });
}

int CraftingRecipe::Evaluate(const ItemList& ingredients) const {
    int score = 0;
    bool complete = true;
    // Matches beyond the count still add to the score, and one item may count for several entries:
    // three found where two are asked for add 3. A single unmet entry brings the whole score to 0.
    const auto require = [&](int count, const auto& matches) {
        const auto found =
            std::ranges::count_if(ingredients, [&](const ItemPtr& item) { return item && matches(*item); });
        complete &= found >= count;
        score += static_cast<int>(found);
    };
    for (const SubTypeCount& entry : SubTypes)
        require(entry.Count, [&](const InventoryItem& item) { return item.GetSubType() == entry.SubType; });
    for (const QualityCount& entry : Qualities)
        require(entry.Count, [&](const InventoryItem& item) { return item.GetQuality() == entry.Quality; });
    for (const NamedItemCount& entry : NamedItems)
        require(entry.Count, [&](const InventoryItem& item) { return item.ContainsName(entry.ItemNameStrID); });
    return complete ? score : 0;
}

void CraftingRecipe::ParseIngredients(const ItemList& items) {
    std::vector<Ingredient> ingredients;
    for (const ItemPtr& item : items) {
        if (!item) continue;
        Ingredient ingredient{.Level = item->GetLevel(), .Quality = item->GetQuality(), .IsPVP = item->HasPVPStats()};
        if (const ItemStats* stats = item->GetStats()) ingredient.StatBiases = stats->GetStatBiases();
        ingredients.push_back(ingredient);
    }
    SetIngredients(std::move(ingredients));
}

void CraftingRecipe::SetIngredients(std::vector<Ingredient> ingredients) {
    m_ingredients = std::move(ingredients);
    // Cutting the list to the number of slots also bounds the count that later indexes CrBase.Mods
    // and CostMods.
    m_ingredients.resize(std::min<size_t>(m_ingredients.size(), GameDataCraftingPipeline::NumSlots));
    for (Ingredient& ingredient : m_ingredients) ingredient.Level = std::max(ingredient.Level, 1);  // it divides
}

std::optional<Parameters> CraftingRecipe::CalculateParams(ItemSubType subType, float requiredGearScore) const {
    const WargearItemDef* def = WargearDatabase::GetItemDef(subType);
    if (!def || m_ingredients.empty()) return std::nullopt;

    // The order of the steps matters. Quality and level are settled first, raised where the score
    // falls short, and the level is cut to the forge's cap. The chances follow from the final
    // quality, and price and time from those chances and the final level.
    Parameters params{.m_level = CraftedLevel(m_ingredients), .m_slot = def->slot, .m_subType = subType};
    const float qualityPoints = QualityPoints(m_ingredients);
    CalculateQuality(params, qualityPoints);

    const int levelCap = GameData::GetInstance().GetCraftingData().GetFacilityLevelCap();
    const bool fallsShort = GearScoreOf(params.m_level, params.m_quality) < requiredGearScore;
    const float costPenalty = fallsShort ? MakeUpShortfall(params, qualityPoints, requiredGearScore, levelCap) : 0;
    if (params.m_level > levelCap) {
        params.m_level = levelCap;
        params.m_wasCappedByForgeTier = true;
    }
    // Taken after the cut to the cap and without a critical craft, so it can be below the required
    // score.
    params.m_minGearScore = InventoryItem::CalcGearScore(params.m_level, params.m_quality);

    SetQualityChances(params);
    params.m_pvpItemChance = static_cast<float>(std::ranges::count_if(m_ingredients, &Ingredient::IsPVP)) /
                             static_cast<float>(m_ingredients.size());
    CalculateStatBias(params, m_ingredients);
    DetermineCost(params.m_level, params, CoreValues::Get().CrBase.CostMods[m_ingredients.size()], costPenalty);
    DetermineTime(params.m_level, params);
    return params;
}

void CraftingRecipe::CalculateQuality(Parameters& params, float qualityPoints) {
    const std::vector<float>& thresholds = CoreValues::Get().CrBase.QTs;
    int quality = kArtifact;  // for points below every threshold, which is why the first is 0
    for (int i = 0; i < std::ssize(thresholds) && i < static_cast<int>(ItemQuality::Count); ++i)
        if (qualityPoints >= thresholds[i]) quality = i;

    params.m_quality = static_cast<ItemQuality>(quality);
    params.m_chanceOfCriticalCraft = 0;
    if (quality >= kArtifact) return;
    // The chance is how far the points have come towards the next threshold. With thresholds 0, 2
    // and 4, 3 points give the second quality and a chance of (3 - 2) / (4 - 2) = 0.5. Each
    // quality below Artifact needs a next entry.
    const float reached = quality == 0 ? 0 : thresholds[quality];
    params.m_chanceOfCriticalCraft = Math::Clamp01((qualityPoints - reached) / (thresholds[quality + 1] - reached));
}

void CraftingRecipe::CalculateStatBias(Parameters& params, const std::vector<Ingredient>& ingredients) {
    std::array<float, ItemStats::BiasableStatsCount> sums{};
    for (const Ingredient& ingredient : ingredients)
        for (size_t i = 0; i < sums.size(); ++i) sums[i] += ingredient.StatBiases[i];

    const auto leader = std::ranges::max_element(sums);
    // Zeroing the leader makes the next maximum the runner-up. With an SB of 1.5, sums of 6 and 3
    // stand out, since 6 is above 4.5, but 4 and 3 do not, and the bias is then the null
    // character.
    const float lead = std::exchange(*leader, 0);
    const bool standsOut = lead > 0 && lead > std::ranges::max(sums) * CoreValues::Get().CrBase.SB;
    params.m_bias = standsOut ? kBiasLetters[leader - sums.begin()] : '\0';
}

void CraftingRecipe::DetermineCost(int targetGearLevel, Parameters& params, float costModifier,
                                   float costPenaltyMultiplier) {
    const CoreValues::CBV& tuning = CoreValues::Get().CrBase;
    // The tables start at level 1, hence the minus 1, and at() throws for a level outside them. A
    // price of 200 with a penalty of 0.25 becomes 250; the result is at least 1.
    const auto priceIn = [&](float CoreValues::CurrF::*currency, const std::vector<float>& byLevel) {
        const float price =
            WeighByQualityChances(params, byLevel.at(targetGearLevel - 1), tuning.QCMs, currency) * costModifier;
        return Math::TruncateToInt(std::max(1.f, price + price * costPenaltyMultiplier));
    };
    params.m_softCost = priceIn(&CoreValues::CurrF::S, tuning.SCG);
    params.m_hardCost = priceIn(&CoreValues::CurrF::H, tuning.HCG);
}

void CraftingRecipe::DetermineTime(int targetGearLevel, Parameters& params) {
    const CoreValues& values = CoreValues::Get();
    // Time is based on the soft currency table, not on the final price, so the cost modifier and
    // the penalty do not enter it.
    const float base = values.CrBase.TM.S * values.CrBase.SCG.at(targetGearLevel - 1);
    const float seconds = WeighByQualityChances(params, base, values.CrBase.QTMs, &CoreValues::CurrF::S);
    const float speed = values.GetVIPBenefits(GameData::GetInstance().GetPlayerData().GetVIPLevel()).CrSp;
    params.m_timeInSeconds = Math::TruncateToInt(std::max(1.f, seconds / speed));
}

float CraftingRecipe::CalculateQualityChance(float x, float min, float max, float mean) {
    if (x <= min || x > max) return 0;
    return mean > 0 ? 2 * (x - min) / (max - min) : std::max(0.f, 2 - x / mean);
}

ItemPtr CraftingRecipe::CreateItem(const Parameters& params) {
    // The random number is drawn even when the quality rules a critical craft out. The quality
    // test is needed because MakeUpShortfall can raise the quality after the chance was set, which
    // leaves a chance that no longer applies.
    const bool critical =
        SharedRandom::Value() < params.m_chanceOfCriticalCraft && params.m_quality <= ItemQuality::Masterwork;
    GameData& data = GameData::GetInstance();
    ItemPtr item = data.GetItemGenerator().GenerateItem(
        params.m_slot, critical ? NextQuality(params.m_quality) : params.m_quality, params.m_level, params.m_subType,
        nullptr, params.m_bias, /*allowNamedItems*/ false, params.m_pvpItemChance);
    if (!item) return nullptr;

    GameDataCraftingPipeline* pipeline = data.GetCraftingData().GetCurrentlySelectedPipeline();
    // The mark goes to the selected pipeline, so the one that the craft is for has to be selected
    // before this call.
    if (critical && pipeline) pipeline->SetQualityHigherThanExpected(true);
    item->SetSatisfiesMissionEntryConditions(true);
    return item;
}
