#include "game/items/Inventory.h"

#include <fmt/format.h>
#include <algorithm>
#include <ranges>
#include "engine/core/SharedRandom.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemOrderings.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/platform/AchievementManager.h"

namespace {

constexpr int kDefaultGearValueOfPVPStats = 20;

ItemList ItemsWhere(const ItemList& items, const auto& wanted) {
    ItemList chosen;
    std::ranges::copy_if(items, std::back_inserter(chosen), wanted);
    return chosen;
}

ItemList NonCratesWhere(const ItemList& items, const auto& wanted) {
    return ItemsWhere(items, [&](const ItemPtr& item) { return !item->IsCrate() && wanted(*item); });
}

ItemList Sorted(ItemList items, const auto& comparer, bool sort = true) {
    if (sort) SortItems(items, comparer);
    return items;
}

ItemPtr StrongestWhere(const ItemList& items, float minGearScore, const auto& wanted) {
    ItemPtr best;
    for (const ItemPtr& item : items) {
        const auto score = static_cast<float>(item->CalcGearScore());
        if (score < minGearScore || !wanted(*item)) continue;
        best = item;
        minGearScore = score;
    }
    return best;
}

bool IsOfKind(const InventoryItem& item, ItemSlot slot, ItemSubType subType) {
    return item.GetSlot() == slot && (subType == ItemSubType::None || item.GetSubType() == subType);
}

// Some weapons can be crafted only by a player who has owned one.
void UnlockCraftingOf(const InventoryItem& item) {
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    if (item.GetSubType() == ItemSubType::PowerFist) player.SetHasEverOwnedAPowerFist();
    if (item.GetSubType() == ItemSubType::LightningCannon) player.SetHasEverOwnedALightningCannon();
    if (item.GetSubType() == ItemSubType::Rovededu) player.SetHasEverOwnedAGraviton();
}

// A weapon crate may draw a kind of weapon for which no template fits its level and quality.
ItemPtr GenerateContentsOf(const ItemPtr& crate) {
    constexpr int kDraws = 2;
    ItemGenerator& generator = GameData::GetInstance().GetItemGenerator();
    for (int draw = 0; draw < kDraws; ++draw)
        if (ItemPtr item = generator.GenerateItemFromCrate(crate, nullptr)) return item;

    for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) {
        if (def.slot != crate->GetSlot()) continue;
        const ItemPtr narrowed = crate->CreateCopy();
        narrowed->SetSubType(def.subType);
        if (ItemPtr item = generator.GenerateItemFromCrate(narrowed, nullptr)) return item;
    }
    return nullptr;
}

bool HasPotentPVPSpare(const InventoryItem& worn, const ItemList& spares) {
    const int bar = worn.CalcGearScore() - (worn.HasPVPStats() ? 0 : Inventory::GearValueOfPVPStats());
    return std::ranges::any_of(spares, [&](const ItemPtr& candidate) {
        if (!candidate->IsNew() || !candidate->HasPVPStats()) return false;
        const int score = candidate->CalcGearScore();
        const std::string name = candidate->GetFullStrNameById();
        if (score < bar || (score == bar && name == worn.GetFullStrNameById())) return false;
        // The player has already passed over a copy that is as good.
        return std::ranges::none_of(spares, [&](const ItemPtr& other) {
            return !other->IsNew() && other->CalcGearScore() >= score && other->GetFullStrNameById() == name;
        });
    });
}

constexpr std::string_view kNumItemsKey = "Inventory.NumItems";
constexpr std::string_view kDefaultInventoryPath = "LootSystem/DefaultInventory";

// The order of the draws is part of what a challenge's seed means.
constexpr std::array kChallengeArmorSlots = {ItemSlot::Chest,     ItemSlot::Helm,   ItemSlot::Legs,
                                             ItemSlot::Pauldrons, ItemSlot::Shield, ItemSlot::Carapace};
constexpr std::array kChallengeWeaponSlots = {ItemSlot::Weapon_Gun, ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Carapace,
                                              ItemSlot::Weapon_Melee};

std::string SavedItemKey(int index) { return fmt::format("Inventory.Items[{:06}]", index); }

void PutOnKnight(KnightState& knight, const ItemPtr& item) {
    if (item && item->GetSlot() != ItemSlot::None) knight.GetSlot(item->GetSlot()).PopulateFromItem(item);
}

ItemPtr GenerateChallengeItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level, ZRRandom& random) {
    return GameData::GetInstance().GetItemGenerator().GenerateItem(slot, quality, level, subType, &random,
                                                                   /*statBias*/ 0,
                                                                   /*allowNamedItems*/ true, /*pvpItemChance*/ 0);
}

ItemList GenerateDailyPlayArmor(ItemQuality quality, int level, int seed) {
    ZRRandom random(static_cast<uint32_t>(seed));
    ItemList armor;
    for (const ItemSlot slot : kChallengeArmorSlots)
        armor.push_back(GenerateChallengeItem(slot, ItemSubType::None, quality, level, random));
    return armor;
}

ItemList GenerateDailyPlayWeapons(ItemQuality quality, int level, int seed, const Inventory::WeaponLoadout& loadout) {
    ZRRandom random(static_cast<uint32_t>(seed));
    ItemList weapons;
    for (size_t i = 0; i < kChallengeWeaponSlots.size(); ++i)
        weapons.push_back(GenerateChallengeItem(kChallengeWeaponSlots[i], loadout[i], quality, level, random));
    return weapons;
}

}  // namespace

bool Inventory::Holds(const ItemPtr& item) const { return std::ranges::count(m_ItemList, item) > 0; }

void Inventory::AddItem(ItemPtr item) {
    if (!item || Holds(item)) return;
    const bool firstOfSlot = std::ranges::count(m_ItemList, item->GetSlot(), &InventoryItem::GetSlot) == 0;
    m_ItemList.push_back(item);
    if (item->IsCrate()) return;
    UnlockCraftingOf(*item);
    if (firstOfSlot) EquipItem(item);
}

void Inventory::RemoveItem(ItemPtr item) { std::erase(m_ItemList, item); }

void Inventory::EquipItem(ItemPtr item) {
    if (item && item->IsCrate()) return;
    GameData& data = GameData::GetInstance();
    if (item) {
        UnEquipItem(item->GetSlot());
        MarkSlotAsNewlyEquipped(item->GetSlot());
        data.GetWargearData().OnItemEquipped(*item);
        UnlockCraftingOf(*item);
        item->Equip(true);
    }
    data.GetMainKnightState()->RefreshFromInventoryAndGameData();
    data.GetPlayerData().RecalcStats();
    data.GetWargearData().ReapplyCurrentCustomisation();
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
}

void Inventory::EquipItemAndRefreshKnight(ItemPtr item) {
    EquipItem(std::move(item));
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
}

void Inventory::EquipByChoice(const ItemPtr& item) {
    EquipItem(item);
    AchievementManager::GetInstance().OnItemEquipped(*item);
    GameData::GetInstance().RequestSaveGame();
}

void Inventory::UnEquipItem(ItemSlot slot) {
    for (const ItemPtr& item : m_ItemList)
        if (item->GetSlot() == slot) item->Equip(false);
}

void Inventory::ReplaceItem(ItemSlot, ItemPtr item) {
    if (!item || item->IsCrate()) return;
    const auto givesWay = [&](const ItemPtr& other) {
        return other->IsEquipped() && other->GetSlot() == item->GetSlot();
    };
    if (!givesWay(item)) RemoveItem(item);  // it may lie here as a spare
    const auto place = std::ranges::find_if(m_ItemList, givesWay) - m_ItemList.begin();
    std::erase_if(m_ItemList, givesWay);
    m_ItemList.insert(m_ItemList.begin() + place, item);
    item->Equip(true);
    GameData::GetInstance().GetMainKnightState()->RefreshFromInventoryAndGameData();
}

ItemPtr Inventory::EquipBestItemOfGearScore(ItemSlot slot, ItemSubType subType, float minGearScore) {
    ItemPtr best = FindBestWearableItem(slot, subType, minGearScore);
    if (best) EquipItem(best);
    return best;
}

bool Inventory::CanEquipBestItemOfGearScore(ItemSlot slot, ItemSubType subType, float minGearScore) const {
    return FindBestWearableItem(slot, subType, minGearScore) != nullptr;
}

void Inventory::MarkSlotAsNewlyEquipped(ItemSlot slot) {
    if (!std::ranges::count(m_SlotsNewlyEquipped, slot)) m_SlotsNewlyEquipped.push_back(slot);
}

ItemPtr Inventory::CreateItemFromCrate(ItemPtr crate) {
    ItemPtr item = GenerateContentsOf(crate);
    if (item) {
        RemoveItem(crate);
        AddItem(item);
    } else if (IsOpenableCrate(crate)) {
        s_Log.WriteWarning(fmt::format("nothing can be made of the crate {}; it is kept", crate->ToXmlText()));
        m_unopenableCrates.push_back(crate);
    }
    return item;
}

void Inventory::AddGeneratedItemAsCrate(ItemPtr item, ItemCrateType type) {
    if (!item) return;
    item->SetAlreadyGenerated(true);
    item->SetAsCrate(type);
    AddItem(std::move(item));
}

void Inventory::AddGeneratedItemsAsCrates(const ItemList& items, ItemCrateType type) {
    for (const ItemPtr& item : items) AddGeneratedItemAsCrate(item, type);
}

void Inventory::GivePlayerRandomCrates() {
    constexpr int kCrates = 3;
    constexpr int kMostLevelsBehind = 2;
    for (int i = 0; i < kCrates; ++i) {
        const auto quality = static_cast<ItemQuality>(SharedRandom::Range(0, static_cast<int>(ItemQuality::Mythical)));
        const auto slot = static_cast<ItemSlot>(SharedRandom::Range(1, kNumItemSlots));
        const int level =
            GameData::GetInstance().GetPlayerData().GetCurrentLevel() - SharedRandom::Range(0, kMostLevelsBehind + 1);
        auto crate = std::make_shared<InventoryItem>(slot, quality, std::max(level, 1));
        crate->SetAsCrate(ItemCrateType::Bonus);
        AddItem(std::move(crate));
    }
}

bool Inventory::IsOpenableCrate(const ItemPtr& item) const {
    return item->IsCrate() && !std::ranges::count(m_unopenableCrates, item);
}

int Inventory::GetNumCrates() const {
    return static_cast<int>(
        std::ranges::count_if(m_ItemList, [this](const ItemPtr& item) { return IsOpenableCrate(item); }));
}

ItemList Inventory::GetAllCrates() const {
    return Sorted(ItemsWhere(m_ItemList, [this](const ItemPtr& item) { return IsOpenableCrate(item); }),
                  CrateOpeningOrderComparer());
}

ItemList Inventory::GetCrates(ItemQuality quality) const {
    return ItemsWhere(GetAllCrates(), [&](const ItemPtr& crate) { return crate->GetQuality() == quality; });
}

void Inventory::UpdateLimitStatus() {
    const auto& limits = CoreValues::Get().InventoryLimits;
    const int count = GetNumItemsIfKnownToBeNoCrates();
    m_limitStatus = count >= limits.UltraHard   ? LimitStatus::UltraHard
                    : count >= limits.SuperHard ? LimitStatus::SuperHard
                    : count >= limits.Hard      ? LimitStatus::Hard
                    : count >= limits.Mid       ? LimitStatus::Severe
                    : count >= limits.Low       ? LimitStatus::Soft
                                                : LimitStatus::Below;
}

bool Inventory::UpdateAndCheckLimitStatus(LimitStatus testLimit) {
    UpdateLimitStatus();
    return m_limitStatus < testLimit;
}

int Inventory::GetNumNonCrates() const {
    return static_cast<int>(std::ranges::count(m_ItemList, false, &InventoryItem::IsCrate));
}

ItemPtr Inventory::GetEquippedItem(ItemSlot slot) const {
    for (const ItemPtr& item : m_ItemList)
        if (item->IsEquipped() && item->GetSlot() == slot) return item;
    return nullptr;
}

ItemList Inventory::GetEquippedItems() const { return ItemsWhere(m_ItemList, &InventoryItem::IsEquipped); }

ItemPtr Inventory::GetWorstEquippedItem() const {
    const ItemList worn = NonCratesWhere(m_ItemList, [](const InventoryItem& item) { return item.IsEquipped(); });
    if (worn.empty()) return nullptr;
    return *std::ranges::min_element(worn, {}, [](const ItemPtr& item) { return item->CalcGearScore(); });
}

ItemList Inventory::GetNonCrates(bool sort) const {
    return Sorted(NonCratesWhere(m_ItemList, [](const InventoryItem&) { return true; }), GearScoreItemComparer(), sort);
}

ItemList Inventory::GetItemListForSlot(ItemSlot slot, bool includeEquipped, bool sort) const {
    const auto wanted = [&](const InventoryItem& item) {
        return item.GetSlot() == slot && (includeEquipped || !item.IsEquipped());
    };
    return Sorted(NonCratesWhere(m_ItemList, wanted), GearScoreItemComparer(), sort);
}

ItemList Inventory::GetItemListBySubType(ItemSubType subType, bool includeEquipped, bool sort) const {
    const auto wanted = [&](const InventoryItem& item) {
        return item.GetSubType() == subType && (includeEquipped || !item.IsEquipped());
    };
    return Sorted(NonCratesWhere(m_ItemList, wanted), GearScoreItemComparer(), sort);
}

ItemList Inventory::GetNewItemListForSlot(ItemSlot slot, ItemQuality& bestQuality) const {
    ItemList items =
        NonCratesWhere(m_ItemList, [&](const InventoryItem& item) { return item.GetSlot() == slot && item.IsNew(); });
    bestQuality = ItemQuality::Common;
    for (const ItemPtr& item : items) bestQuality = std::max(bestQuality, item->GetQuality());
    return items;
}

ItemList Inventory::GetItemListForCrafting(bool sort, int gearScoreLimit) const {
    const auto wanted = [&](const InventoryItem& item) { return item.CalcGearScore() <= gearScoreLimit; };
    return Sorted(NonCratesWhere(m_ItemList, wanted), CraftingOrderComparer(), sort);
}

ItemList Inventory::GetItemListForUpgrading(bool sort, int gearScoreLimit, bool missionRequirements) const {
    const auto wanted = [&](const InventoryItem& item) {
        return item.CalcGearScore() <= gearScoreLimit && item.GetMaxNumUpgrades() > 0 && item.HasUpgradesLeft();
    };
    return Sorted(NonCratesWhere(m_ItemList, wanted), UpgradingOrderComparer{missionRequirements}, sort);
}

ItemList Inventory::GetItemsNearestToGearScore(int targetGearScore, bool includeEquipped) const {
    const auto wanted = [&](const InventoryItem& item) { return includeEquipped || !item.IsEquipped(); };
    return Sorted(NonCratesWhere(m_ItemList, wanted), TargetGearScoreOrderComparer{targetGearScore});
}

ItemList Inventory::GetWorstItems(int numWorst) {
    SortItems(m_ItemList, GearScoreItemComparer());
    ItemList spares = NonCratesWhere(m_ItemList, [](const InventoryItem& item) { return !item.IsEquipped(); });
    std::ranges::reverse(spares);
    spares.resize(std::clamp(numWorst, 0, static_cast<int>(spares.size())));
    return spares;
}

int Inventory::GetUpgradeSortOrder(ItemSubType subType) {
    using enum ItemSubType;
    constexpr std::array kOrder = {Rendblade,       PowerFist,     Brennet,       Scorva,          Rovededu,
                                   BattleCannon,    ThermalCannon, GatlingCannon, LightningCannon, RocketLauncher,
                                   MissileLauncher, AutoCannon,    Helm,          Shield,          Carapace,
                                   Pauldrons,       Chest,         Legs};
    const auto found = std::ranges::find(kOrder, subType);
    return found == kOrder.end() ? 0 : static_cast<int>(found - kOrder.begin());
}

ItemPtr Inventory::FindCurrentBestItem(ItemSlot slot, ItemSubType subType, float minGearScore) const {
    return StrongestWhere(m_ItemList, minGearScore,
                          [&](const InventoryItem& item) { return IsOfKind(item, slot, subType); });
}

ItemPtr Inventory::FindCurrentBestItem_Valor(ItemSlot slot) const {
    return StrongestWhere(m_ItemList, 0, [&](const InventoryItem& item) {
        return !item.IsCrate() && item.GetSlot() == slot && item.HasPVPStats();
    });
}

ItemPtr Inventory::FindBestWearableItem(ItemSlot slot, ItemSubType subType, float minGearScore) const {
    const auto canBeWorn = [&](const InventoryItem& item) { return !item.IsCrate() && IsOfKind(item, slot, subType); };
    ItemPtr best = StrongestWhere(m_ItemList, minGearScore, canBeWorn);
    ItemPtr worn = GetEquippedItem(slot);
    const bool wornIsAsGood = best && worn && canBeWorn(*worn) && worn->CalcGearScore() == best->CalcGearScore();
    return wornIsAsGood ? worn : best;
}

ItemPtr Inventory::FindBestReplacementItem(const InventoryItem& item, const ItemList& itemsToExclude) const {
    for (const ItemPtr& spare : GetItemListForSlot(item.GetSlot(), false, true))
        if (spare->CalcGearScore() > 0 && !std::ranges::count(itemsToExclude, spare)) return spare;
    return nullptr;
}

bool Inventory::CheckForPotentUnequippedPVPItems() const {
    return std::ranges::any_of(EnumValues<ItemSlot>(), [this](ItemSlot slot) {
        const ItemPtr worn = GetEquippedItem(slot);
        return worn && HasPotentPVPSpare(*worn, GetItemListForSlot(slot, false, false));
    });
}

int Inventory::GearValueOfPVPStats() {
    return ServerSettingsInterface::GetInt("GearValueOfValorStats", kDefaultGearValueOfPVPStats);
}

Inventory::Inventory() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void Inventory::Save(ZRKeyValueStore& kvs) {
    kvs.SetInt(kNumItemsKey, GetNumItemsIfKnownToBeNoCrates());
    SortItems(m_ItemList, InventoryItemComparerForSave());
    int index = 0;
    for (const ItemPtr& item : m_ItemList) kvs.SetString(SavedItemKey(index++), item->ToXmlText());
    for (; kvs.ContainsKey(SavedItemKey(index)); ++index) kvs.Remove(SavedItemKey(index));
}

void Inventory::Load(const ZRKeyValueStore& kvs) {
    m_ItemList.clear();
    m_unopenableCrates.clear();
    const int count = std::min(kvs.GetInt(kNumItemsKey), kvs.GetNumKeys());  // a damaged count can be huge
    for (int index = 0; index < count; ++index)
        if (ItemPtr item = InventoryItem::FromXmlText(kvs.GetString(SavedItemKey(index))))
            m_ItemList.push_back(std::move(item));

    if (m_ItemList.empty())
        LoadDefaultInventory("default");
    else
        UpdateLimitStatus();
    ClearSlotsMarkedAsNewlyEquipped();
}

void Inventory::LoadDefaultInventory(std::string_view name, KnightState* targetKnight) {
    const ShippedXml document(kDefaultInventoryPath);
    GameData& data = GameData::GetInstance();
    const int level = targetKnight ? targetKnight->m_level : data.GetPlayerData().GetCurrentLevel();
    for (const pugi::xml_node set : document.Root("Inventories").children("Inventory")) {
        const bool wanted = name == XmlUtil::GetString(set, "name");
        for (const pugi::xml_node entry : set.children("Item")) {
            // The other sets are read too, so that a slip in any of them shows at every start.
            const std::string id = XmlUtil::GetString(entry, "id");
            const bool equipped = XmlUtil::GetBool(entry, "equipped");
            if (!wanted) continue;
            const ItemPtr item =
                data.GetItemGenerator().GenerateNamedItem(id, level, /*assertOnFailure*/ true, nullptr);
            if (!item) continue;
            if (targetKnight) {
                PutOnKnight(*targetKnight, item);
                continue;
            }
            m_ItemList.push_back(item);
            if (equipped) EquipItem(item);
        }
    }
}

void Inventory::GeneratePeriodicChallengeSpecialKnightInventory(const PeriodicChallengeKnight& knight, int seed,
                                                                const WeaponLoadout& loadout,
                                                                KnightState& knightState) {
    for (const ItemPtr& item : GenerateDailyPlayArmor(knight.Quality, knight.Level, seed))
        PutOnKnight(knightState, item);
    for (const ItemPtr& item : GenerateDailyPlayWeapons(knight.Quality, knight.Level, seed, loadout))
        PutOnKnight(knightState, item);
}

ItemList Inventory::PeakAtDailyChallengeWeapons(ItemQuality quality, int level, int seed) {
    const auto* challenge = GameData::GetInstance().GetActivePeriodicChallenge();
    if (!challenge) return ItemList(kChallengeWeaponSlots.size());
    return GenerateDailyPlayWeapons(quality, level, seed, challenge->GetWeaponLoadout());
}
