#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "game/items/ItemStats.h"

// One piece of wargear, or an unopened crate that will become one. Held by ItemPtr.
// A crate is either a recipe (slot, quality, sub-type and level, or an item id) or an already generated item in a box.
class InventoryItem {
public:
    static constexpr int NumItemSubTypes = static_cast<int>(ItemSubType::Count);

    InventoryItem() = default;  // without statistics
    InventoryItem(ItemSlot slot, ItemQuality quality, int level);
    ItemPtr CreateCopy() const { return std::make_shared<InventoryItem>(*this); }
    bool operator==(const InventoryItem&) const = default;

    // The "Item" element of saves and of knights on the wire. It leaves out the crate type and the advisor's flags.
    void SaveToXml(pugi::xml_node xmlItem) const;
    bool LoadFromXml(pugi::xml_node xmlItem);  // into a new item; what is unreadable gets its default
    // That element as one line of text, and back. None for a text without one.
    std::string ToXmlText() const;
    static ItemPtr FromXmlText(std::string_view text);

    // What it is
    ItemSlot GetSlot() const { return m_eSlot; }
    void SetSlot(ItemSlot slot) { m_eSlot = slot; }
    ItemQuality GetQuality() const { return m_eQuality; }
    ItemSubType GetSubType() const { return m_subType; }
    void SetSubType(ItemSubType subType) { m_subType = subType; }
    void SetNonWeaponSubTypeFromSlot();
    const std::string& GetItemId() const { return m_strItemID; }  // of a named item; else empty
    void SetItemId(std::string id) { m_strItemID = std::move(id); }
    static bool SlotIsWeapon(ItemSlot slot) { return slot >= ItemSlot::Weapon_Gun && slot <= ItemSlot::Weapon_Melee; }
    bool IsWeapon() const { return SlotIsWeapon(m_eSlot); }
    bool GeneratedHardCurrency() const { return false; }  // scrap never yields any

    // Statistics, which only an item from a damaged save lacks
    ItemStats* GetStats() { return m_Stats ? &*m_Stats : nullptr; }
    const ItemStats* GetStats() const { return m_Stats ? &*m_Stats : nullptr; }
    int GetLevel() const { return m_Stats ? m_Stats->m_iLevel : 0; }
    bool HasPVPStats() const;
    float GetMultiplayerOpponentDmgMultiplier() const;  // these four as fractions
    float GetMultiplayerOpponentDmgResist() const;
    float GetMultiplayerFuryBuildupMultiplier() const;
    float GetMultiplayerFuryBuildupResistance() const;

    // Gear score and upgrades; costs are in soft currency
    static float GetQualityModifier(ItemQuality quality);
    static float GetSlotModifier(ItemSlot) { return 5; }
    static int CalcGearScore(int level, ItemQuality quality);
    int CalcGearScore() const { return CalcGearScore(GetLevel(), m_eQuality); }
    int GetNumUpgrades() const { return m_upgrades; }
    int GetMaxNumUpgrades() const;
    bool HasUpgradesLeft() const { return m_upgrades < GetMaxNumUpgrades(); }
    void Upgrade(int numUpgrades);  // at most as many as are left
    static int CalcUpgradeCost(int itemLevel, int upgrades, ItemQuality itemQuality);
    int CalcUpgradeCost() const;  // of the next one; 0 when none is left
    bool CanBeUpgradedToGearScore(int targetGearScore) const;
    int GetCostOfUpgradingToGearScore(int targetGearScore, int& numUpgrades) const;  // at least one, if any is left

    // Its state with the player
    bool IsEquipped() const { return m_bEquipped; }
    void Equip(bool equip);  // for the inventory; an item that was worn is no longer new
    bool IsNew() const { return m_bNew; }
    void SetNew(bool isNew) { m_bNew = isNew; }
    bool GetSatisfiesMissionEntryConditions() const { return m_satisfiesMissionEntryConditions; }
    void SetSatisfiesMissionEntryConditions(bool satisfies) { m_satisfiesMissionEntryConditions = satisfies; }
    bool CanBeUpgradedToSatisfyEntryConditions() const { return m_canBeUpgradedToSatisfyEntryConditions; }
    void SetCanBeUpgradedToSatisfyEntryConditions(bool can) { m_canBeUpgradedToSatisfyEntryConditions = can; }

    // As a crate
    bool IsCrate() const { return m_bCrate; }
    bool GetIsPVPCrate() const { return m_bIsPVPCrate; }
    ItemCrateType GetCrateType() const { return m_crateType; }
    bool IsAlreadyGenerated() const { return m_bAlreadyGenerated; }
    void SetAlreadyGenerated(bool generated) { m_bAlreadyGenerated = generated; }
    void SetAsCrate(ItemCrateType type, bool shouldGeneratePVPItem = false);  // names a recipe after its crate
    void UnsetAsCrate();

    // Its look
    const std::string& GetSetID() const { return m_strSetID; }
    void SetSetID(std::string setID);  // the first one ever given is kept as the original
    void ResetSetIDToOriginal();
    const std::string& GetSetIDBeforeReset() const { return m_setIDBeforeReset; }
    const std::string& GetMainColor() const { return m_strMainColor; }
    void SetMainColor(std::string colorId) { m_strMainColor = std::move(colorId); }
    const std::string& GetSecondaryColor() const { return m_strSecondaryColor; }
    void SetSecondaryColor(std::string colorId) { m_strSecondaryColor = std::move(colorId); }
    ItemPaintState GetPaintState() const { return m_ePaintState; }
    void SetPaintState(ItemPaintState state) { m_ePaintState = state; }

    // Its name, in three text ids
    void SetName(std::string textId) { m_strNameID = std::move(textId); }
    void SetNamePrefix(std::string textId) { m_strNamePrefixID = std::move(textId); }
    void SetNameSuffix(std::string textId) { m_strNameSuffixID = std::move(textId); }
    std::string GetFullStrNameById() const { return m_strNamePrefixID + m_strNameID + m_strNameSuffixID; }
    bool ContainsName(std::string_view nameSegmentStrID) const;

    // What the player reads
    static Color GetQualityColor(ItemQuality quality);
    Color GetQualityColor() const { return GetQualityColor(m_eQuality); }
    static Color GetWarningColor();
    static std::string GetStyledTextColor(Color color);
    std::string GetNameText() const;  // in the quality's colour
    std::string GetNameText_NoColour() const { return GetFullName(); }
    std::string GetInfoPanelText() const;
    std::string GetItemStatsText() const;
    std::string GetLevelText(bool isShort) const;
    std::string GetTypeText() const;
    static std::string GetSlotName(ItemSlot slot);
    static std::string GetSlotNameStringID(ItemSlot slot);
    static std::string GetQualityName(ItemQuality quality);
    static std::string GetQualityStrID(ItemQuality quality);
    static std::string GetNameForWeaponSubtype(ItemSubType subType);
    static std::string GetNameForWeaponSubtypeStringID(ItemSubType subType);

private:
    std::string GetFullName() const;

    ItemSlot m_eSlot = ItemSlot::None;
    ItemQuality m_eQuality = ItemQuality::Common;
    ItemSubType m_subType = ItemSubType::None;
    std::string m_strItemID;
    bool m_bEquipped = false;
    bool m_bCrate = false;
    bool m_bIsPVPCrate = false;
    ItemCrateType m_crateType = ItemCrateType::Invalid;
    bool m_bAlreadyGenerated = false;
    bool m_bNew = false;
    int m_upgrades = 0;
    std::string m_strNameID;
    std::string m_strNamePrefixID;
    std::string m_strNameSuffixID;
    std::string m_strIcon;
    std::string m_strSetID;
    std::string m_originalSetID;
    std::string m_setIDBeforeReset;  // which it may take again; empty while it wears another than the original
    std::string m_strMainColor;
    std::string m_strSecondaryColor;
    ItemPaintState m_ePaintState = ItemPaintState::Unpainted;
    std::optional<ItemStats> m_Stats;
    bool m_satisfiesMissionEntryConditions = false;
    bool m_canBeUpgradedToSatisfyEntryConditions = false;
};
