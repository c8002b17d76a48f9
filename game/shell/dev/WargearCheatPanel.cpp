/*
 * Lets a developer set a level, a quality offset and a tier, step through the sub-types of each
 * weapon slot, and then fill the worn slots with items generated from those choices. Each
 * adjustment is clamped and ends in Refresh, which recalculates the stats, emits the event and
 * rewrites the labels. The level is written to the player's profile at once, while the other
 * choices stay in the panel until GenerateEquipmentSet reads them.
 */
#include "game/shell/dev/WargearCheatPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/look/WargearManager.h"
#include "game/shell/dev/DevLabel.h"
#include "game/shell/dev/DeveloperMode.h"

namespace wargear_cheats {

constexpr int kTopLevel = 60;
constexpr int kLargestQualityOffset = 10;
constexpr int kTopTier = 10;
constexpr int kRollSides = 20;

GameDataPlayer& Profile() { return GameData::GetInstance().GetPlayerData(); }
// Relies on the weapon slots being consecutive in the enum from Weapon_Gun on; ChosenSubType does
// the same sum backwards.
ItemSlot WeaponSlot(int index) { return static_cast<ItemSlot>(static_cast<int>(ItemSlot::Weapon_Gun) + index); }
std::vector<ItemSubType> SubTypesOf(ItemSlot slot) {
    return GameData::GetInstance().GetItemGenerator().GetWeaponSubtypes(slot);
}

// The offset is already in the roll, which can therefore be negative: a draw of 5 with an offset
// of -10 gives -5 and Common, with +10 it gives 15 and Superior.
ItemQuality QualityOfRoll(int roll) {
    if (roll < -3) return ItemQuality::Common;
    if (roll <= 10) return ItemQuality::Reinforced;
    if (roll <= 16) return ItemQuality::Superior;
    if (roll <= 22) return ItemQuality::Masterwork;
    return ItemQuality::Artifact;
}

}  // namespace wargear_cheats

void WargearCheatPanel::Describe(Fields<WargearCheatPanel>& f) {
    f.Base<Component>();
    FIELD(LevelLabel);
    FIELD(QualityLabel);
    FIELD(TierLabel);
    FIELD(WeaponTemplateNames);
    FIELD(m_onRefresh);
    OPERATION(AdjustLevel);
    OPERATION(AdjustQuality);
    OPERATION(AdjustTier);
    OPERATION(CycleWeaponTemplate);
    OPERATION(GenerateEquipmentSet);
    OPERATION(Close);
}

void WargearCheatPanel::OnCreated() {
    if (!DeveloperMode::IsOn() || !GameData::GetInstance().WargearCheatButtonsEnabled) Close();
}

void WargearCheatPanel::OnFirstFrame() {
    m_iLevel = wargear_cheats::Profile().GetCurrentLevel();
    Refresh();
}

void WargearCheatPanel::Refresh() {
    wargear_cheats::Profile().RecalcStats();
    m_onRefresh.Emit();
    WriteLabel(LevelLabel, fmt::format("Level {}", m_iLevel));
    WriteLabel(QualityLabel, fmt::format("Quality {:+}", m_iQuality));
    WriteLabel(TierLabel, fmt::format("Tier {}", m_iTier));
    RefreshWeaponTemplates();
}

void WargearCheatPanel::RefreshWeaponTemplates() {
    for (int i = 0; i < kWeaponSlots; ++i)
        WriteLabel(WeaponTemplateNames[i], std::string(EnumName(ChosenSubType(wargear_cheats::WeaponSlot(i)))));
}

void WargearCheatPanel::AdjustLevel(int iAdjust) {
    using namespace wargear_cheats;
    // Counts from the profile's level, not from m_iLevel, so a level changed elsewhere is
    // respected. From 58, a step of 5 stops at 60.
    m_iLevel = std::clamp(Profile().GetCurrentLevel() + iAdjust, 1, kTopLevel);
    Profile().SetCurrentLevel(m_iLevel);
    Refresh();
}

void WargearCheatPanel::AdjustQuality(int iAdjust) {
    using wargear_cheats::kLargestQualityOffset;
    m_iQuality = std::clamp(m_iQuality + iAdjust, -kLargestQualityOffset, kLargestQualityOffset);
    Refresh();
}

void WargearCheatPanel::AdjustTier(int iAdjust) {
    m_iTier = std::clamp(m_iTier + iAdjust, 0, wargear_cheats::kTopTier);
    Refresh();
}

void WargearCheatPanel::CycleWeaponTemplate(int iWeaponSlot) {
    using namespace wargear_cheats;
    if (iWeaponSlot < 0 || iWeaponSlot >= kWeaponSlots) return;
    // Also holds for a slot without sub-types: the index goes to 1, which is not below 0 entries,
    // and returns to 0.
    if (++m_weaponTemplateIdx[iWeaponSlot] >= std::ssize(SubTypesOf(WeaponSlot(iWeaponSlot))))
        m_weaponTemplateIdx[iWeaponSlot] = 0;
    RefreshWeaponTemplates();
}

ItemSubType WargearCheatPanel::ChosenSubType(ItemSlot slot) const {
    // Armour must leave here, because the subtraction below yields a valid index for weapon slots
    // alone.
    if (!InventoryItem::SlotIsWeapon(slot)) return ItemSubType::None;
    const std::vector<ItemSubType> subTypes = wargear_cheats::SubTypesOf(slot);
    const int chosen = m_weaponTemplateIdx[static_cast<int>(slot) - static_cast<int>(ItemSlot::Weapon_Gun)];
    return chosen < std::ssize(subTypes) ? subTypes[chosen] : ItemSubType::None;
}

void WargearCheatPanel::GenerateEquipmentSet() {
    using namespace wargear_cheats;
    GameData& data = GameData::GetInstance();
    const int highest = Profile().GetCurrentLevel();
    // A negative offset lowers the bottom of the level range, a positive one does not raise it: at
    // level 30, -10 gives 19 and +10 gives 29. The clamp keeps level 1 from yielding 0.
    const int lowest = std::clamp(std::min(highest + m_iQuality, highest) - 1, 1, kTopLevel);
    for (ItemSlot slot : kWornSlots) {
        const int level = SharedRandom::Range(lowest, highest + 1);
        const ItemQuality quality = QualityOfRoll(SharedRandom::Range(0, kRollSides) + m_iQuality);
        const ItemPtr item =
            data.GetItemGenerator().GenerateItem(slot, quality, level, ChosenSubType(slot), nullptr, 0, true, 0);
        // A slot for which nothing was generated keeps the item it has.
        if (!item) continue;
        // Tier 3 puts AT3 on the helm and WT3 on the weapons; at 0 the generated set ID stands.
        if (m_iTier > 0 && slot == ItemSlot::Helm) item->SetSetID(fmt::format("AT{}", m_iTier));
        if (m_iTier > 0 && item->IsWeapon()) item->SetSetID(fmt::format("WT{}", m_iTier));
        data.GetInventory().ReplaceItem(slot, item);
    }
    // Stats and looks are brought up to date once, after the loop, when the whole set is in the
    // inventory.
    Profile().RecalcStats();
    data.GetWargearData().ReapplyCurrentCustomisation();
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
    Refresh();
}

void WargearCheatPanel::Close() { Object().SetActive(false); }
