#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"
#include "game/items/knight/KnightModel.h"

struct CustomisationPreviewStateInfo;
class ZRKeyValueStore;
struct WargearColor;
struct WargearLiveryData;

// One slot of a loadout. Its paint is a working copy, which may differ from the item's until ApplyToItem.
struct KnightStateSlot {
    void Clear() { *this = {}; }
    void PopulateFromItem(ItemPtr item);
    void ApplyToItem() const;
    void CopyCustomisation(const KnightStateSlot& src);  // colours and paint state
    void CopyFrom(const KnightStateSlot& src) { *this = src; }

    ItemPtr m_item;
    std::string m_colA;  // id in the primary palette
    std::string m_colB;  // id in the secondary palette
    std::string m_strSetID;
    ItemPaintState m_ePaintState = ItemPaintState::Unpainted;
};

// The loadout and look of one knight: the player's, an opponent's, an event's. Held by shared_ptr.
// Where it paints or asks for a colour, the slot None stands for every slot.
class KnightState {
public:
    using PVPStats = std::array<float, 4>;  // damage, damage resistance, fury build-up, fury resistance

    KnightStateSlot& GetSlot(ItemSlot slot) { return m_slots[static_cast<size_t>(slot)]; }
    const KnightStateSlot& GetSlot(ItemSlot slot) const { return m_slots[static_cast<size_t>(slot)]; }
    std::span<KnightStateSlot> GetSlots() { return std::span(m_slots).subspan(1); }  // as kWornSlots
    std::span<const KnightStateSlot> GetSlots() const { return std::span(m_slots).subspan(1); }
    const ItemPtr& GetEquippedItem(ItemSlot slot) const { return GetSlot(slot).m_item; }
    ItemList GetEquippedItems() const;
    void RefreshFromInventoryAndGameData();
    void CopyFrom(const KnightState& src) { *this = src; }  // the two then share their items

    int CalcTotalGearScore() const;
    void CalcStats(PlayerStats& stats) const;
    void RecalcStats(PlayerStats& stats) const;  // for the knight to be played: pools the item effects too

    // The look
    void ApplySpecialLivery(std::string liveryID);
    void ApplyCustomisableLivery(bool paintStateOnly);  // takes a special livery off
    bool HasSpecialLiveryEquipped() const;
    const WargearLiveryData* GetEquippedSpecialLivery() const;
    bool IsFullyLiveried() const;
    bool IsFullyPainted() const;
    static bool IsCustomisableSlot(ItemSlot slot);
    void MarkAsPainted(ItemSlot slot);
    void SetPrimaryColor(ItemSlot slot, const WargearColor* color);
    void SetSecondaryColor(ItemSlot slot, const WargearColor* color);
    const WargearColor* GetCurrentPrimaryColor(ItemSlot slot) const;  // null unless the slots agree
    const WargearColor* GetCurrentSecondaryColor(ItemSlot slot) const;
    const WargearColor* GetCurrentTrimColor() const;
    bool IsSecondaryColorAssigned() const;
    void ApplyAutomatedColoring();  // weapons take the paint of the armour that carries them
    void CopySlotCustomisation(ItemSlot from, ItemSlot to) { GetSlot(to).CopyCustomisation(GetSlot(from)); }
    void CopyCustomisationFrom(const KnightState& src);
    bool IsCustomisationEqualTo(const KnightState& other) const;
    void ApplyCustomisationToItems() const;

    // Multiplayer. The totals start at 1, but the fury resistance at 0.
    float CalcTotalMultiplayerOpponentDmgMultiplier() const;
    float CalcTotalMultiplayerOpponentDmgResistance() const;
    float CalcTotalMultiplayerFuryMeterBuildupMultiplier() const;
    float CalcTotalMultiplayerFuryMeterBuildupResistance() const;
    // What the two resistances come to in a match: factors on the damage that this knight takes and on the fury that
    // the other one gains.
    float CalcMultiplayerDamageTakenFactor() const;
    float CalcMultiplayerOpponentFuryGainFactor() const;
    PVPStats GetPVPStatsPercentages() const;
    static PVPStats GetPVPStatsSpread(const PVPStats& statsPercentages);  // shares of a bar, none below a twentieth

    // The text in which a knight travels to other players. Read into a fresh state, and drop that on false.
    // What is read is brought within the limits of the game.
    std::string SerialiseAsBase64EncodedXML();
    bool DeserialiseFromBase64EncodedXML(std::string_view knightProfileAsBase64EncodedXML);

    std::string m_knightName;
    int m_level = 1;
    std::string m_currentTrimColor;  // ids of the catalogue; empty for none
    std::string m_currentSpecialLivery;
    std::string m_currentPattern;
    std::string m_currentPatternLayout;
    std::string m_currentEmblem;
    std::shared_ptr<CustomisationPreviewStateInfo> m_CustomisationPreviewState;
    KnightModel::MeshType m_knightMesh = KnightModel::MeshType::ZerazoduRadove;

protected:
    // What belongs to no slot, by its names in saves and on the wire.
    static constexpr std::pair<const char*, std::string KnightState::*> kKnightWideLook[] = {
        {"currentTrimColor", &KnightState::m_currentTrimColor},
        {"currentSpecialLivery", &KnightState::m_currentSpecialLivery},
        {"currentPattern", &KnightState::m_currentPattern},
        {"currentPatternLayout", &KnightState::m_currentPatternLayout},
        {"currentEmblem", &KnightState::m_currentEmblem},
    };

private:
    std::array<KnightStateSlot, kNumItemSlots> m_slots;
};

// The player's own paint scheme, kept while a special livery is worn.
class KnightStateWithSaveableCustomisation : public KnightState {
public:
    KnightStateWithSaveableCustomisation();

    void Save(ZRKeyValueStore& store, std::string_view prefix) const;
    void Load(const ZRKeyValueStore& store, std::string_view prefix);  // what the store lacks stays as it is

private:
    static void VisitKeys(auto& self, const auto& visit);
};
