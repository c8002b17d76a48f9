#include "game/items/knight/KnightState.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "engine/math/Math.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/PlayerStats.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

constexpr std::string_view kFallbackLivery = "LP1";
constexpr float kLeastFuryGainFactor = 0.1f;

// The slots whose paint is saved; the weapons' follows from them.
constexpr std::array kSavedPaintSlots = {ItemSlot::Helm,  ItemSlot::Carapace, ItemSlot::Pauldrons,
                                         ItemSlot::Chest, ItemSlot::Shield,   ItemSlot::Legs};

auto SlotsMeantBy(auto& knight, ItemSlot slot) {
    return slot == ItemSlot::None ? knight.GetSlots() : std::span(&knight.GetSlot(slot), 1);
}

void MarkPainted(KnightStateSlot& slot) {
    if (slot.m_ePaintState == ItemPaintState::Unpainted) slot.m_ePaintState = ItemPaintState::Painted;
}

bool AllWornAre(const KnightState& knight, ItemPaintState state) {
    return std::ranges::all_of(
        knight.GetSlots(), [&](const KnightStateSlot& slot) { return !slot.m_item || slot.m_ePaintState == state; });
}

const WargearColor* SharedColor(std::span<const KnightStateSlot> slots, std::string KnightStateSlot::*color,
                                WargearColorUsage usage) {
    const std::string* shared = nullptr;
    for (const KnightStateSlot& slot : slots) {
        if (!slot.m_item) continue;
        if (shared && *shared != slot.*color) return nullptr;
        shared = &(slot.*color);
    }
    const WargearDatabase* database = WargearDatabase::GetInstance();
    return shared && !shared->empty() && database ? database->GetWargearColor(usage, *shared) : nullptr;
}

std::string DefaultColorId(WargearColorUsage usage) {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    return database ? database->GetDefaultColor(usage) : "";
}

// All zero, and of level 1, for an empty slot or an item without statistics.
ItemStats StatsOrNone(const ItemPtr& item) { return item && item->GetStats() ? *item->GetStats() : ItemStats(); }

ItemSubType SubTypeOrNone(const ItemPtr& item) { return item ? item->GetSubType() : ItemSubType::None; }

float SumOverWorn(const KnightState& knight, float start, float (InventoryItem::*value)() const) {
    for (const KnightStateSlot& slot : knight.GetSlots())
        if (slot.m_item) start += (*slot.m_item.*value)();
    return start;
}

// Summed as floats, which are exact for honest items and cannot overflow on another player's.
int SumOfWholeParts(const KnightState& knight, float ItemStats::*stat) {
    float sum = 0;
    for (const KnightStateSlot& slot : knight.GetSlots())
        sum += static_cast<float>(Math::TruncateToInt(StatsOrNone(slot.m_item).*stat));
    return Math::TruncateToInt(sum);
}

void RecalcWeaponStats(const KnightState& knight, PlayerStats& stats) {
    const ItemPtr& gun = knight.GetEquippedItem(ItemSlot::Weapon_Gun);
    stats.m_fGunDamage = StatsOrNone(gun).m_fWeaponDamage;
    stats.m_gunSubtype = SubTypeOrNone(gun);

    const ItemPtr& cannon = knight.GetEquippedItem(ItemSlot::Weapon_Cannon);
    stats.m_fCannonDamage = StatsOrNone(cannon).m_fWeaponDamage;
    stats.m_fCannonBlastRadius = StatsOrNone(cannon).m_fBlastRadius * 0.01f;
    stats.m_cannonSubtype = SubTypeOrNone(cannon);

    const ItemPtr& carapace = knight.GetEquippedItem(ItemSlot::Weapon_Carapace);
    stats.m_fCarapaceDamage = StatsOrNone(carapace).m_fWeaponDamage;
    stats.m_fCarapaceBlastRadius = StatsOrNone(carapace).m_fBlastRadius * 0.01f;
    stats.m_carapaceSubtype = SubTypeOrNone(carapace);

    const ItemPtr& melee = knight.GetEquippedItem(ItemSlot::Weapon_Melee);
    stats.m_fMeleeDamage = StatsOrNone(melee).m_fWeaponDamage;
    stats.m_meleeSubtype = SubTypeOrNone(melee);

    const ItemStats shield = StatsOrNone(knight.GetEquippedItem(ItemSlot::Shield));
    stats.m_fShieldBlockValue = shield.m_fBlockPercent * 0.01f;
    stats.m_iShieldBlockLevel = shield.m_iLevel;
}

}  // namespace

void KnightStateSlot::PopulateFromItem(ItemPtr item) {
    m_colA = item->GetMainColor();
    m_colB = item->GetSecondaryColor();
    m_strSetID = item->GetSetID();
    m_ePaintState = item->GetPaintState();
    m_item = std::move(item);
}

void KnightStateSlot::ApplyToItem() const {
    if (!m_item) return;
    m_item->SetMainColor(m_colA);
    m_item->SetSecondaryColor(m_colB);
    m_item->SetPaintState(m_ePaintState);
    m_item->SetSetID(m_strSetID);
}

void KnightStateSlot::CopyCustomisation(const KnightStateSlot& src) {
    m_colA = src.m_colA;
    m_colB = src.m_colB;
    m_ePaintState = src.m_ePaintState;
}

ItemList KnightState::GetEquippedItems() const {
    ItemList items;
    for (const KnightStateSlot& slot : GetSlots())
        if (slot.m_item) items.push_back(slot.m_item);
    return items;
}

void KnightState::RefreshFromInventoryAndGameData() {
    const GameData& data = GameData::GetInstance();
    m_level = data.GetPlayerData().GetCurrentLevel();
    m_knightName = data.GetPlayerData().GetKnightName();
    for (KnightStateSlot& slot : GetSlots()) slot.Clear();
    for (const ItemPtr& item : data.GetInventory().GetEquippedItems())
        if (item->GetSlot() != ItemSlot::None) GetSlot(item->GetSlot()).PopulateFromItem(item);
}

int KnightState::CalcTotalGearScore() const {
    int total = 0;
    for (const KnightStateSlot& slot : GetSlots())
        if (slot.m_item) total += slot.m_item->CalcGearScore();
    return total;
}

void KnightState::RecalcStats(PlayerStats& stats) const {
    ItemEffects::GetInstance().RecalcStats(GetEquippedItems());
    CalcStats(stats);
}

void KnightState::CalcStats(PlayerStats& stats) const {
    stats.m_iItemStrength = SumOfWholeParts(*this, &ItemStats::m_fStrength);
    stats.m_iItemToughness = SumOfWholeParts(*this, &ItemStats::m_fToughness);
    stats.m_iItemCritChance = SumOfWholeParts(*this, &ItemStats::m_fCritChance);
    stats.m_iItemCritDamage = SumOfWholeParts(*this, &ItemStats::m_fCritDamage);

    const PlayerLevelScaling& row = GameDataLevelling::GetPlayerScalingData(m_level);
    stats.m_fToughnessAsPercentage = row.fToughnessToPercentage * static_cast<float>(stats.m_iItemToughness);
    stats.m_fHPScale = row.fBaseHPScale * (stats.m_fToughnessAsPercentage + 1);
    stats.m_fBaseDamageScale = row.fStrengthToPercentage * static_cast<float>(stats.m_iItemStrength) + 1;
    if (GameData::GetInstance().GetConsumables().IsCurrentlyActive(EConsumable::BoostKnight)) {
        stats.m_fHPScale *= CoreValues::Get().Consumables.HPMUL;
        stats.m_fBaseDamageScale *= CoreValues::Get().Consumables.DMGMUL;
    }

    const auto toFraction = [](int total) { return ItemStats::GetCritPercentage(static_cast<float>(total)) * 0.01f; };
    stats.m_fCritChance = toFraction(stats.m_iItemCritChance) + row.fBaseCritChance;
    stats.m_fCritDamage = toFraction(stats.m_iItemCritDamage) + row.fBaseCritDamage;
    RecalcWeaponStats(*this, stats);
}

void KnightState::ApplySpecialLivery(std::string liveryID) {
    m_currentSpecialLivery = std::move(liveryID);
    const WargearDatabase* database = WargearDatabase::GetInstance();
    if (m_currentSpecialLivery.empty() || !database) return;
    const WargearLiveryData* livery = database->GetLivery(m_currentSpecialLivery);
    if (!livery) livery = database->GetLivery(kFallbackLivery);
    if (!livery) return;

    m_knightMesh = livery->m_knightModelMeshType;
    m_currentTrimColor = livery->m_trimCol;
    m_currentEmblem.clear();
    m_currentPattern.clear();
    m_currentPatternLayout.clear();
    for (const ItemSlot id : kWornSlots) {
        KnightStateSlot& slot = GetSlot(id);
        slot.m_ePaintState = ItemPaintState::SpecialLivery;
        slot.m_colA = livery->m_primaryCol;
        slot.m_colB = IsCustomisableSlot(id) ? std::string_view(livery->m_secondaryCol) : WargearColor::kNone;
    }
}

void KnightState::ApplyCustomisableLivery(bool paintStateOnly) {
    if (!paintStateOnly) {
        m_currentSpecialLivery.clear();
        m_currentTrimColor = DefaultColorId(WargearColorUsage::Trim);
        m_currentEmblem.clear();
    }
    for (KnightStateSlot& slot : GetSlots()) {
        if (slot.m_ePaintState != ItemPaintState::SpecialLivery) continue;
        slot.m_ePaintState = ItemPaintState::Unpainted;
        if (paintStateOnly) continue;
        slot.m_colA = DefaultColorId(WargearColorUsage::Primary);
        slot.m_colB = DefaultColorId(WargearColorUsage::Secondary);
    }
    m_knightMesh = KnightModel::MeshType::ZerazoduRadove;
    ApplyAutomatedColoring();
}

bool KnightState::HasSpecialLiveryEquipped() const {
    return std::ranges::any_of(GetSlots(), [](const KnightStateSlot& slot) {
        return slot.m_item && slot.m_ePaintState == ItemPaintState::SpecialLivery;
    });
}

const WargearLiveryData* KnightState::GetEquippedSpecialLivery() const {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    return database && HasSpecialLiveryEquipped() ? database->GetLivery(m_currentSpecialLivery) : nullptr;
}

bool KnightState::IsFullyLiveried() const { return AllWornAre(*this, ItemPaintState::SpecialLivery); }

bool KnightState::IsFullyPainted() const { return AllWornAre(*this, ItemPaintState::Painted); }

bool KnightState::IsCustomisableSlot(ItemSlot slot) {
    return slot != ItemSlot::Helm && !InventoryItem::SlotIsWeapon(slot);
}

void KnightState::MarkAsPainted(ItemSlot slot) {
    for (KnightStateSlot& each : SlotsMeantBy(*this, slot))
        if (each.m_item) MarkPainted(each);
    m_knightMesh = KnightModel::MeshType::ZerazoduRadove;
}

void KnightState::SetPrimaryColor(ItemSlot slot, const WargearColor* color) {
    for (KnightStateSlot& each : SlotsMeantBy(*this, slot)) {
        each.m_colA = color ? color->m_id : "";
        MarkPainted(each);
    }
    m_knightMesh = KnightModel::MeshType::ZerazoduRadove;
}

void KnightState::SetSecondaryColor(ItemSlot slot, const WargearColor* color) {
    for (KnightStateSlot& each : SlotsMeantBy(*this, slot))
        if (each.m_item) each.m_colB = color ? color->m_id : "";
    MarkAsPainted(slot);
}

const WargearColor* KnightState::GetCurrentPrimaryColor(ItemSlot slot) const {
    return SharedColor(SlotsMeantBy(*this, slot), &KnightStateSlot::m_colA, WargearColorUsage::Primary);
}

const WargearColor* KnightState::GetCurrentSecondaryColor(ItemSlot slot) const {
    return SharedColor(SlotsMeantBy(*this, slot), &KnightStateSlot::m_colB, WargearColorUsage::Secondary);
}

const WargearColor* KnightState::GetCurrentTrimColor() const {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    if (!database) return nullptr;
    const WargearColor* trim = database->GetWargearColor(WargearColorUsage::Trim, m_currentTrimColor);
    return trim ? trim : database->GetWargearColor(WargearColorUsage::Trim, DefaultColorId(WargearColorUsage::Trim));
}

bool KnightState::IsSecondaryColorAssigned() const {
    return std::ranges::any_of(kWornSlots, [this](ItemSlot id) {
        const KnightStateSlot& slot = GetSlot(id);
        return IsCustomisableSlot(id) && slot.m_item && slot.m_ePaintState == ItemPaintState::Painted &&
               !slot.m_colB.empty() && slot.m_colB != WargearColor::kNone;
    });
}

void KnightState::ApplyAutomatedColoring() {
    CopySlotCustomisation(ItemSlot::Carapace, ItemSlot::Weapon_Carapace);
    CopySlotCustomisation(ItemSlot::Carapace, ItemSlot::Weapon_Gun);
    CopySlotCustomisation(ItemSlot::Chest, ItemSlot::Weapon_Cannon);
    CopySlotCustomisation(ItemSlot::Chest, ItemSlot::Weapon_Melee);
}

void KnightState::CopyCustomisationFrom(const KnightState& src) {
    for (const auto& [name, id] : kKnightWideLook) this->*id = src.*id;
    m_knightMesh = src.m_knightMesh;
    for (const ItemSlot slot : kWornSlots) GetSlot(slot).CopyCustomisation(src.GetSlot(slot));
}

bool KnightState::IsCustomisationEqualTo(const KnightState& other) const {
    for (const auto& [name, id] : kKnightWideLook)
        if (this->*id != other.*id) return false;
    return std::ranges::equal(GetSlots(), other.GetSlots(), [](const KnightStateSlot& a, const KnightStateSlot& b) {
        if (!a.m_item || !b.m_item) return !a.m_item && !b.m_item;
        return a.m_colA == b.m_colA && a.m_colB == b.m_colB && a.m_ePaintState == b.m_ePaintState;
    });
}

void KnightState::ApplyCustomisationToItems() const {
    for (const KnightStateSlot& slot : GetSlots()) slot.ApplyToItem();
}

float KnightState::CalcTotalMultiplayerOpponentDmgMultiplier() const {
    return SumOverWorn(*this, 1, &InventoryItem::GetMultiplayerOpponentDmgMultiplier);
}

float KnightState::CalcTotalMultiplayerOpponentDmgResistance() const {
    return SumOverWorn(*this, 1, &InventoryItem::GetMultiplayerOpponentDmgResist);
}

float KnightState::CalcTotalMultiplayerFuryMeterBuildupMultiplier() const {
    return SumOverWorn(*this, 1, &InventoryItem::GetMultiplayerFuryBuildupMultiplier);
}

float KnightState::CalcTotalMultiplayerFuryMeterBuildupResistance() const {
    return SumOverWorn(*this, 0, &InventoryItem::GetMultiplayerFuryBuildupResistance);
}

float KnightState::CalcMultiplayerDamageTakenFactor() const { return 1 / CalcTotalMultiplayerOpponentDmgResistance(); }

float KnightState::CalcMultiplayerOpponentFuryGainFactor() const {
    return std::max(kLeastFuryGainFactor, 1 - CalcTotalMultiplayerFuryMeterBuildupResistance());
}

KnightState::PVPStats KnightState::GetPVPStatsPercentages() const {
    PVPStats sums{};
    for (const KnightStateSlot& slot : GetSlots()) {
        const ItemStats stats = StatsOrNone(slot.m_item);
        sums[0] += stats.m_fMultiplayerOpponentDmgMultiplier;
        sums[1] += stats.m_fMultiplayerOpponentDmgResistance;
        sums[2] += stats.m_fMultiplayerFuryBuildupMultiplier;
        sums[3] += stats.m_fMultiplayerFuryBuildupResistance;
    }
    return sums;
}

KnightState::PVPStats KnightState::GetPVPStatsSpread(const PVPStats& statsPercentages) {
    constexpr float kLeastShare = 0.05f;
    constexpr float kContestedShare = 0.8f;
    const float sum = std::accumulate(statsPercentages.begin(), statsPercentages.end(), 0.f);
    if (sum <= 0) return {0.25f, 0.25f, 0.25f, 0.25f};
    PVPStats spread = statsPercentages;
    for (float& share : spread) share = share / sum * kContestedShare + kLeastShare;
    return spread;
}

KnightStateWithSaveableCustomisation::KnightStateWithSaveableCustomisation() {
    for (const ItemSlot slot : kSavedPaintSlots) {
        GetSlot(slot).m_colA = "clerkhall_grey";
        GetSlot(slot).m_colB = WargearColor::kNone;
    }
    m_currentTrimColor = "glyphedge_steel";
}

void KnightStateWithSaveableCustomisation::VisitKeys(auto& self, const auto& visit) {
    for (const auto& [name, id] : kKnightWideLook) visit(name, self.*id);
    for (const ItemSlot id : kSavedPaintSlots) {
        const std::string key(EnumName(id));
        auto& slot = self.GetSlot(id);
        visit(key + ".colA", slot.m_colA);
        visit(key + ".colB", slot.m_colB);
        visit(key + ".paint", slot.m_ePaintState);
    }
}

void KnightStateWithSaveableCustomisation::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    VisitKeys(*this, SavedKeyWriter{store, fmt::format("{}.", prefix)});
}

void KnightStateWithSaveableCustomisation::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    VisitKeys(*this, SavedKeyReader{.store = store, .prefix = fmt::format("{}.", prefix), .keepsMissing = true});
    ApplyAutomatedColoring();
}
