#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <ranges>

#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "game/combat/ArmorDef.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/player/weapons/PlayerGun.h"
#include "tests/support/WalkerStage.h"

namespace {

using enum ItemSubType;

// The three slots' weapons.
const std::vector<ItemSubType> kRivals[] = {{Brennet, Scorva, Rovededu},
                                            {BattleCannon, ThermalCannon, GatlingCannon, LightningCannon},
                                            {RocketLauncher, MissileLauncher, AutoCannon}};

// Uses the weapon on these targets whenever it can be used, for so many seconds, and gives the damage that they took.
float UseWeapon(WalkerStage& stage, ItemSubType weapon, const std::vector<Dummy*>& targets, float seconds) {
    const Player& walker = stage.Walker();
    const Dummy& first = *targets.front();
    const ItemSlot slot = WargearDatabase::GetItemDef(weapon)->slot;
    const double end = Time::Now() + seconds;
    if (slot == ItemSlot::Weapon_Gun) stage.FireGun(first, seconds);
    while (Time::Now() < end) {
        if (slot == ItemSlot::Weapon_Cannon && walker.GetPrimaryWeaponCooldown()->GetNumCharges() > 0) {
            stage.FireCannon(first);
            stage.Play(1.1f);
        } else if (slot == ItemSlot::Weapon_Carapace && walker.GetSpecialWeaponCooldown()->IsFull()) {
            stage.BeginLocking(WalkerStage::ScreenPointOf(first));
            stage.Release();
            stage.Play(1);
        }
        stage.Step();
    }
    stage.Play(4);  // for what is still in the air

    float damage = 0;
    for (Dummy* target : targets) damage += target->DamageTaken(), target->Object().DestroyNow();
    return damage;
}

// Two vehicles side by side, or a squad of six.
std::vector<Dummy*> AddTargets(WalkerStage& stage, const std::string& armour) {
    const bool squad = armour == "Soldier";
    std::vector<Dummy*> targets;
    for (int i = 0; i < (squad ? 6 : 2); ++i) {
        const Vec3 place = squad ? Vec3(5 + i % 3 * 2, 0, 45 + i / 3 * 2) : Vec3(5 + i * 12, 0, 45);
        targets.push_back(&stage.AddDummy(place, 1e6f, squad ? Vec3(1, 2, 1) : Vec3(5, 4, 6)));
        targets.back()->Armor = Assets::Load<ArmorDef>("armour/" + armour);
    }
    return targets;
}

// Prints the table of docs/walker.md: damage a second over a minute and a half, with common items.
TEST(WeaponBalance, EveryWeaponIsAmongTheBestOfItsSlotAgainstSomethingAndNoneAgainstEverything) {
    constexpr float kSeconds = 90;
    const std::string armours[] = {"Soldier", "Warbuggy", "Chopper", "Tank"};
    WalkerStage stage(30);
    for (const int level : {1, 20, 60})
        for (const std::vector<ItemSubType>& rivals : kRivals) {
            std::map<ItemSubType, std::map<std::string, float>> rates;
            std::map<std::string, float> best;
            for (const ItemSubType weapon : rivals) {
                fmt::print("level {:2} {:16}", level, EnumName(weapon));
                for (const std::string& armour : armours) {
                    stage.Arm(weapon, level);
                    rates[weapon][armour] = UseWeapon(stage, weapon, AddTargets(stage, armour), kSeconds) / kSeconds;
                    best[armour] = std::max(best[armour], rates[weapon][armour]);
                    fmt::print(" {} {:<5.0f}", armour, rates[weapon][armour]);
                }
                fmt::print("\n");
            }
            for (auto& [weapon, against] : rates) {
                const auto [worst, finest] =
                    std::ranges::minmax(armours | std::views::transform([&](const std::string& armour) {
                                            return against[armour] / best[armour];
                                        }));
                EXPECT_GT(finest, 0.9f) << EnumName(weapon) << " at level " << level;
                EXPECT_LT(worst, 0.9f) << EnumName(weapon) << " at level " << level;
            }
        }
}

TEST(WeaponBalance, TenSecondsOfFireAreWorthTheSameAtEveryFrameRate) {
    constexpr int kRounds = 4;  // each shot strays by up to a twentieth, and a cannon fires few
    for (const std::vector<ItemSubType>& rivals : kRivals)
        for (const ItemSubType weapon : rivals) {
            std::vector<float> damages;
            for (const float framesPerSecond : {30.f, 60.f, 144.f}) {
                WalkerStage stage(framesPerSecond);
                float& damage = damages.emplace_back();
                for (int round = 0; round < kRounds; ++round) {
                    stage.Arm(weapon);
                    damage += UseWeapon(stage, weapon, AddTargets(stage, "Player"), 10) / kRounds;
                }
            }
            const auto [least, most] = std::ranges::minmax(damages);
            fmt::print("{:16} {:.0f} {:.0f} {:.0f}\n", EnumName(weapon), damages[0], damages[1], damages[2]);
            EXPECT_LT(most / least, 1.05f) << EnumName(weapon);
        }
}

}  // namespace
