/*
 * Builds the requirements list for the selected mission as two texts, labels on the left and
 * scores with check boxes on the right. Refresh takes the overall gear score first, then walks the
 * slots in a fixed order and lets AddSlot write the conditions of each. The two labels line up
 * only because each step adds the same number of line breaks to both texts, so a change to one
 * column needs its match in the other.
 */
#include "game/screens/knight/status/OverviewPanel.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelEntryConditions.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/WargearData.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/ui/actions/UIActions.h"

namespace overview_panel {

// The order on the panel. Weapons must come before armour: once Refresh has met an armour slot it
// keeps the closer spacing for the rest of the list.
constexpr ItemSlot kOrder[] = {
    ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Gun, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Melee, ItemSlot::Helm,
    ItemSlot::Carapace,      ItemSlot::Pauldrons,  ItemSlot::Chest,           ItemSlot::Legs,         ItemSlot::Shield};

// Armour slots fall to the default and so share one heading.
std::string_view HeadingOf(ItemSlot slot) {
    switch (slot) {
    case ItemSlot::Weapon_Gun: return "STR_SECONDARY_WEAPON";
    case ItemSlot::Weapon_Cannon: return "STR_PRIMARY_WEAPON";
    case ItemSlot::Weapon_Carapace: return "STR_CARAPACE_WEAPON";
    case ItemSlot::Weapon_Melee: return "STR_MELEE_WEAPON";
    default: return "STR_OTHER";
    }
}

// A subtype that the database doesn't know gives an empty name, and its score is still listed.
std::string NameOf(const ItemSlotCondition& condition) {
    const WargearItemDef* def = WargearDatabase::GetItemDef(condition.m_subType);
    return def ? GameText::Get(def->GetStringID()) : "";
}

// Two texts that are read line by line, side by side.
struct Columns {
    void AddHeading(std::string_view textID) {
        // The heading takes one line on the left, so the right column gets an empty line to stay
        // level.
        labels += fmt::format("<u>{}</u>\n", GameText::Get(textID));
        values += "\n";
    }
    // `afterLabel` and `end` must hold equally many line breaks, or the rows below drift apart.
    void Add(std::string_view label, std::string_view afterLabel, int gearScore, bool met, std::string_view end) {
        labels += fmt::format("{}{}", label, afterLabel);
        values += fmt::format("{}{}{}", gearScore,
                              GameText::GetCheckBoxString(met ? ECheckBoxState::Tick : ECheckBoxState::Cross), end);
    }

    std::string labels, values;
};

// The conditions of a slot are alternatives, so one that is met is enough and is then the only one
// listed. If none is met, all are listed with crosses. Weapon entries are followed by a blank
// line, armour entries are not.
void AddSlot(Columns& columns, const std::vector<ItemSlotCondition>& conditions, const ItemPtr& worn, bool other) {
    const std::string_view end = other ? "\n" : "\n\n";
    const auto meets = [&](const ItemSlotCondition& condition) {
        // An empty slot meets nothing. Otherwise the subtype must match and the worn item must
        // score at least as much as is asked: 500 meets a demand for 500.
        return worn && condition.m_subType == worn->GetSubType() && condition.m_gearScore <= worn->CalcGearScore();
    };
    if (const auto met = std::ranges::find_if(conditions, meets); met != conditions.end())
        return columns.Add(NameOf(*met), end, met->m_gearScore, true, end);
    for (const ItemSlotCondition& condition : conditions) {
        const bool last = &condition == &conditions.back();
        const std::string orElse = fmt::format("\n{}\n", GameText::Get("STR_OR"));
        // Between two weapon alternatives the label is followed by a line with the word for "or",
        // which makes two breaks and matches the two after the score. Armour alternatives simply
        // follow each other.
        columns.Add(NameOf(condition), other || last ? end : orElse, condition.m_gearScore, false, end);
    }
}

}  // namespace overview_panel

void OverviewPanel::Describe(Fields<OverviewPanel>& f) {
    f.Base<Component>();
    FIELD(OverviewTitle).Required();
    FIELD(OverviewLabels).Required();
    FIELD(OverviewStatValues).Required();
    OPERATION(Refresh);
}

bool OverviewPanel::MissionAsksForGear() {
    const GameDataLevelEntryConditions* conditions = WargearAdvisor::GetSelectedConditions();
    return conditions && conditions->GetRequiredGearScore() > 0;
}

void OverviewPanel::Refresh() {
    using namespace overview_panel;
    const GameDataLevelEntryConditions* conditions = WargearAdvisor::GetSelectedConditions();
    // Leaves the labels as they were when there is no mission being prepared.
    if (UIActions::GetWargearScreenMode() != WargearScreenMode::Deploy || !conditions) return;
    const GameData& data = GameData::GetInstance();

    OverviewTitle->SetText(GameText::Get("STR_MISSION_REQUIREMENTS"));
    Columns columns;
    columns.AddHeading("STR_OVERALL_GEAR_SCORE");
    const int required = conditions->GetRequiredGearScore();
    columns.Add(GameText::Get("STR_REQUIRED_COLON"), "\n\n", required, data.GetPlayerData().GetGearScore() >= required,
                "\n\n");

    bool other = false;
    for (const ItemSlot slot : kOrder) {
        const std::vector<ItemSlotCondition> ofSlot = conditions->GetSlotConditions(slot);
        if (ofSlot.empty()) continue;
        const bool isArmour = !InventoryItem::SlotIsWeapon(slot);
        // Each weapon slot has a heading of its own, while armour gets one before its first listed
        // slot. The flag is therefore updated after this test, but before AddSlot, which needs it
        // for the spacing.
        if (!isArmour || !other) columns.AddHeading(HeadingOf(slot));
        other = other || isArmour;
        AddSlot(columns, ofSlot, data.GetInventory().GetEquippedItem(slot), other);
    }
    // Drops the blank lines at the end. For a text of nothing but breaks the search gives npos,
    // and npos + 1 wraps to 0, so all of it is erased.
    for (std::string* column : {&columns.labels, &columns.values}) column->erase(column->find_last_not_of('\n') + 1);
    OverviewLabels->SetText(columns.labels);
    OverviewStatValues->SetText(columns.values);
}
