#include "game/items/crafting/CraftingRecipe.h"

#include "engine/data/Fields.h"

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
