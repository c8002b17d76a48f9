// For tuning the loot: makes 100,000 items from seeds and prints how they grow by level and quality. The fingerprint at
// the end is the same on every run, and changes whenever a seed has come to mean another item.

#include <fmt/format.h>

#include <map>

#include "engine/app/Engine.h"
#include "game/GameClasses.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

namespace {

constexpr int kItems = 100'000;
constexpr std::array kLevels = {1, 10, 20, 40, 60, 67};

struct Mean {
    void Add(double value) { sum += value, ++count; }
    double Get() const { return count ? sum / count : 0; }

    double sum = 0;
    int count = 0;
};

struct Row {
    void Add(const InventoryItem& item) {
        const ItemStats& stats = *item.GetStats();
        effects.Add(stats.m_eEffectType == EItemEffectType::None ? 0 : 100);
        if (item.GetSlot() < ItemSlot::Shield) {
            strength.Add(stats.m_fStrength);
            toughness.Add(stats.m_fToughness);
            critChance.Add(ItemStats::GetCritPercentage(stats.m_fCritChance));
            critDamage.Add(ItemStats::GetCritPercentage(stats.m_fCritDamage));
        }
        if (item.GetSlot() == ItemSlot::Shield) charges.Add(stats.m_fWeaponCapacity);
        if (item.GetSlot() == ItemSlot::Weapon_Gun)
            gun.Add(stats.GetValue(ItemStats::StatID::WeaponDamagePerSecond, item));
        if (item.GetSubType() == ItemSubType::BattleCannon) shell.Add(stats.m_fWeaponDamage);
        if (item.GetSlot() == ItemSlot::Weapon_Melee) blow.Add(stats.m_fWeaponDamage);
    }

    Mean strength, toughness, critChance, critDamage, effects, charges, gun, shell, blow;
};

uint64_t Fingerprinted(uint64_t hash, std::string_view text) {  // FNV-1a
    for (const unsigned char byte : text) hash = (hash ^ byte) * 0x100000001b3;
    return hash;
}

}  // namespace

int main() {
    RegisterGameClasses();
    const Engine engine;
    ItemGenerator& generator = GameData::GetInstance().GetItemGenerator();

    std::map<std::pair<int, ItemQuality>, Row> rows;
    uint64_t fingerprint = 0xcbf29ce484222325;
    for (int seed = 1; seed <= kItems; ++seed) {
        ZRRandom random(seed, /*bDCSeed*/ true);
        const int level = PickOne(kLevels, random);
        const auto quality = static_cast<ItemQuality>(random.Range(0, static_cast<int>(ItemQuality::Count)));
        const ItemPtr item = generator.GenerateItem(PickOne(kWornSlots, random), quality, level, ItemSubType::None,
                                                    &random, /*statBias*/ 0, /*allowNamedItems*/ true, 0);
        if (!item) return fmt::print(stderr, "seed {} gives no item\n", seed), 1;
        rows[{level, quality}].Add(*item);
        fingerprint = Fingerprinted(fingerprint, item->ToXmlText());
    }

    fmt::print(
        "                        ------- a piece of armour -------  with an  shield     gun  battle   melee\n"
        "level quality     gear  strength  tough  crit%  critdmg%   effect% charges   dmg/s  cannon    blow\n");
    for (const auto& [key, row] : rows)
        fmt::print("{:5} {:10} {:5} {:9.1f} {:6.1f} {:6.1f} {:9.1f} {:9.0f} {:7.1f} {:7.0f} {:7.0f} {:7.0f}\n",
                   key.first, EnumName(key.second), InventoryItem::CalcGearScore(key.first, key.second),
                   row.strength.Get(), row.toughness.Get(), row.critChance.Get(), row.critDamage.Get(),
                   row.effects.Get(), row.charges.Get(), row.gun.Get(), row.shell.Get(), row.blow.Get());
    fmt::print("fingerprint of {} items: {:016x}\n", kItems, fingerprint);
}
