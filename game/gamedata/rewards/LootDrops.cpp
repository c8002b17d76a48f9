#include "game/gamedata/rewards/LootDrops.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/WeightedDraw.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

constexpr int kLootLevelSpread = 2;  // levels either side of the enemy's
constexpr ItemQuality kPityQuality = ItemQuality::Masterwork;

float DropScaleOf(const GameDataChallenge& challenge, const CoreValues::LootParams& loot) {
    const bool firstTime = challenge.GetBestStars() <= 0;
    switch (challenge.GetChallengeType()) {
    case EChallengeType::Story: return firstTime ? loot.DropScale_Story_FirstTime : loot.DropScale_Story_Replay;
    case EChallengeType::Challenge:
        return firstTime ? loot.DropScale_Challenge_FirstTime : loot.DropScale_Challenge_Replay;
    case EChallengeType::Patrol: return loot.DropScale_Patrol;
    case EChallengeType::Periodic: return loot.DropScale_Daily;
    }
    return 1;
}

bool IsLootBoosted() { return GameData::GetInstance().GetConsumables().IsCurrentlyActive(EConsumable::BoostLoot); }

void ResetPityTimer() {
    const CoreValues::LootParams& loot = CoreValues::Get().Loot;
    GameData::GetInstance().GetPlayerData().SetLootDropPityTimer(
        SharedRandom::Range(loot.PityTimerMin, loot.PityTimerMax));
}

ItemQuality WithLootBoost(ItemQuality quality) {
    const bool lucky = IsLootBoosted() && SharedRandom::Value() < CoreValues::Get().Consumables.LOOTQUALBIAS;
    return lucky && quality < ItemQuality::Masterwork ? static_cast<ItemQuality>(static_cast<int>(quality) + 1)
                                                      : quality;
}

}  // namespace

void LootDroppable::FindCurrentBestItem() {
    m_currentBestItem = GameData::GetInstance().GetInventory().FindCurrentBestItem(m_slot, m_subtype);
}

void LootDroppable::RecalcWeight(ItemQuality quality, float averageBestGearScore) {
    const WargearItemDef* def = WargearDatabase::GetItemDef(m_subtype);
    m_currweight = def && def->unlocked && quality >= m_minQuality ? m_baseweight : 0;
    const auto best = static_cast<float>(GetCurrentBestItemGearScore());
    if (averageBestGearScore > best)
        m_currweight *= 1 + LootDrops::k_fMaxWeightBoostForLowOrEmptySlot * (1 - best / averageBestGearScore);
}

int LootDroppable::GetCurrentBestItemGearScore() const {
    return m_currentBestItem ? m_currentBestItem->CalcGearScore() : 0;
}

LootDrops::LootDrops() {
    const auto add = [this](ItemSlot slot, ItemSubType subType, ItemQuality minQuality = ItemQuality::Common) {
        m_Droppables.emplace_back(slot, subType, 1.f, InventoryItem::SlotIsWeapon(slot), minQuality);
    };
    add(ItemSlot::Helm, ItemSubType::Helm);
    add(ItemSlot::Carapace, ItemSubType::Carapace);
    add(ItemSlot::Pauldrons, ItemSubType::Pauldrons);
    add(ItemSlot::Chest, ItemSubType::Chest);
    add(ItemSlot::Legs, ItemSubType::Legs);
    add(ItemSlot::Shield, ItemSubType::Shield);
    add(ItemSlot::Weapon_Gun, ItemSubType::Brennet);
    add(ItemSlot::Weapon_Gun, ItemSubType::Scorva);
    add(ItemSlot::Weapon_Cannon, ItemSubType::BattleCannon);
    add(ItemSlot::Weapon_Cannon, ItemSubType::ThermalCannon);
    add(ItemSlot::Weapon_Cannon, ItemSubType::GatlingCannon);
    add(ItemSlot::Weapon_Carapace, ItemSubType::RocketLauncher);
    add(ItemSlot::Weapon_Carapace, ItemSubType::MissileLauncher);
    add(ItemSlot::Weapon_Carapace, ItemSubType::AutoCannon);
    add(ItemSlot::Weapon_Melee, ItemSubType::Rendblade);
    add(ItemSlot::Weapon_Melee, ItemSubType::PowerFist, ItemQuality::Artifact);
    add(ItemSlot::Weapon_Cannon, ItemSubType::LightningCannon, ItemQuality::Artifact);
    add(ItemSlot::Weapon_Gun, ItemSubType::Rovededu, ItemQuality::Artifact);
}

LootDrops& LootDrops::GetInstance() { return PerRun<LootDrops>(); }

void LootDrops::OnLevelStart(const GameDataChallenge& chal) {
    const GameData& gameData = GameData::GetInstance();
    const CoreValues& values = CoreValues::Get();
    if (gameData.GetPlayerData().GetLootDropPityTimer() < 0) ResetPityTimer();

    float scale = values.Loot.DropScale_Global * DropScaleOf(chal, values.Loot);
    scale *=
        1 + std::max(0.f, ItemEffects::GetInstance().GetItemEffectPercentage(EItemEffectType::IncreaseItemDropRate));
    if (IsLootBoosted()) scale *= values.Consumables.LOOTRATEMUL;
    m_globalItemDropRateScale = gameData.IsPrologueActive() ? 0 : scale;
    RecalcWeights(true, ItemQuality::Common);
}

ItemPtr LootDrops::DoLootRoll(const LootDef& def, int iLevel) {
    const GameData& gameData = GameData::GetInstance();
    if (!gameData.AreLootDropsAllowed()) return nullptr;
    const int level = std::clamp(SaturatingAdd(iLevel, SharedRandom::Range(-kLootLevelSpread, kLootLevelSpread + 1)), 1,
                                 GameDataLevelling::GetPlayerLevelCap());

    std::optional<ItemQuality> quality = RollQuality(def, level);
    if (quality)
        quality = WithLootBoost(*quality);
    else if (gameData.GetPlayerData().GetLootDropPityTimer() == 0 && m_globalItemDropRateScale > 0)
        quality = kPityQuality;
    else
        return nullptr;
    if (*quality >= kPityQuality) ResetPityTimer();

    RecalcWeights(false, *quality);
    const LootDroppable* kind = PickWeightedRandomDroppable();
    return kind ? GenerateItemCrate(*kind, level, *quality, false) : nullptr;
}

std::optional<ItemQuality> LootDrops::RollQuality(const LootDef& def, int itemLevel) const {
    const float roll = SharedRandom::Range(0.f, 100.f);
    const float vipFactor = CoreValues::Get().GetVIPBenefits(GameData::GetInstance().GetPlayerData().GetVIPLevel()).LDQ;
    for (int number = static_cast<int>(ItemQuality::Mythical); number >= 0; --number) {
        const auto quality = static_cast<ItemQuality>(number);
        if (roll < vipFactor * (def.GetDropChance(quality, itemLevel) * m_globalItemDropRateScale)) return quality;
    }
    return std::nullopt;
}

void LootDrops::RecalcWeights(bool firstTime, ItemQuality qual) {
    float total = 0;
    for (LootDroppable& kind : m_Droppables) {
        if (firstTime) kind.FindCurrentBestItem();
        total += static_cast<float>(kind.GetCurrentBestItemGearScore());
    }
    for (LootDroppable& kind : m_Droppables) kind.RecalcWeight(qual, total / static_cast<float>(m_Droppables.size()));
}

const LootDroppable* LootDrops::PickWeightedRandomDroppable() const {
    return Pick([](const LootDroppable&) { return true; });
}

const LootDroppable* LootDrops::PickWeightedRandomDroppable_Weapon() const {
    return Pick([](const LootDroppable& kind) { return kind.IsWeapon(); });
}

const LootDroppable* LootDrops::PickWeightedRandomDroppable_Armor() const {
    return Pick([](const LootDroppable& kind) { return kind.IsArmor(); });
}

const LootDroppable* LootDrops::Pick(bool (*takesPart)(const LootDroppable&)) const {
    const int index = WeightedDraw(
        m_Droppables, takesPart, [](const LootDroppable& kind) { return kind.GetWeight(); },
        [](float total) { return SharedRandom::Range(0.f, total); });
    return index < 0 ? nullptr : &m_Droppables[index];
}

ItemPtr LootDrops::GenerateItemCrate(const LootDroppable& drp, int iLevel, ItemQuality eQual, bool isPVPCrate) {
    const auto crate = std::make_shared<InventoryItem>(ItemSlot::None, eQual, iLevel);
    crate->SetAsCrate(InventoryItem::SlotIsWeapon(drp.GetSlot()) ? ItemCrateType::Weapon : ItemCrateType::Armor,
                      isPVPCrate);
    crate->SetSlot(drp.GetSlot());
    crate->SetSubType(drp.GetSubType());
    return crate;
}
