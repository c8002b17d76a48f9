#include "game/sample/CombatRange.h"

#include "engine/session/Session.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/ProjectileBomb.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/items/PlayerStats.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/player/Player.h"
#include "tests/game/combat/Battleground.h"

namespace combat_range_test {
namespace {

AttackDef& AttackOf(const CombatRange::Weapon& weapon) {
    if (weapon.projectile) return *weapon.projectile->Get<Projectile>()->AttackDef;
    return weapon.ray ? *weapon.ray : *weapon.bullet->AttackDefiniton;
}

enum class Outcome { Struck, Spared, Passed };  // what passes may still splash

Outcome Expected(const CombatRange::Weapon& weapon, const AttackableObject& target) {
    const bool players = AttackOf(weapon).Source == AttackSource::Player;
    // At a friend the range fires as an Ulvek, but for the walker's own rays.
    if (target.Friendly && players && (weapon.ray || target.As<Player>())) return Outcome::Spared;
    if (target.Friendly && players && !LayerHelper::PlayerShotLayerMask().Has(target.Object().Layer()))
        return Outcome::Passed;
    if (target.Faction == FactionType::DestructibleObject && !players) return Outcome::Passed;
    const auto* carried = weapon.projectile ? weapon.projectile->Get<AttackableObject>() : nullptr;
    return carried && carried->Faction == target.Faction ? Outcome::Passed : Outcome::Struck;
}

using Range = TestGame;

TEST_F(Range, EveryShotDoesToEveryTargetWhatItsDefinitionAndTheArmourSay) {
    Session session;
    ASSERT_EQ(session.Run("scene CombatRange \n step 5"), "");
    const CombatRange& range = *CombatRange::GetInstance();
    for (const CombatRange::Target& target : range.GetTargets()) {
        for (const CombatRange::Weapon& weapon : range.GetWeapons()) {
            SCOPED_TRACE(weapon.name + " at " + target.name);
            // A bomb comes down a metre below its aim, which from a soldier's middle is the very rim of his hit box.
            const float height = weapon.projectile && weapon.projectile->Get<ProjectileBomb>() ? 0.8f : 0.6f;
            ASSERT_EQ(
                session.Run(fmt::format("key Space \n step 2 \n point at target {} {} \n step 2", target.name, height)),
                "");
            const AttackableObject& unit = *target.unit;
            const Outcome outcome = Expected(weapon, unit);  // before the shot, since a corpse is on another layer
            const bool strikes = outcome == Outcome::Struck;
            // A missile may pass by: it goes for any point of the upper half.
            for (int shots = strikes ? 4 : 1; shots > 0 && Battleground::Lost(unit) == 0; --shots) {
                ASSERT_EQ(session.Run(fmt::format("key {} 0.05", EnumName(weapon.key))), "");
                world.PlayUntil([&] { return Battleground::Lost(unit) > 0; }, strikes ? 4 : 1.5f);
            }

            AttackInfo attack;
            AttackOf(weapon).GetAttackInfo(attack, 1);
            ArmorDef::ApplyResistances(attack, unit);
            const float full = std::min(attack.Damage, unit.GetInitialHP());
            if (outcome == Outcome::Spared) {
                EXPECT_EQ(Battleground::Lost(unit), 0);
            } else if (outcome == Outcome::Passed) {
                EXPECT_LE(Battleground::Lost(unit), attack.Damage * attack.AoEPercentage * 1.001f);
            } else if (attack.Source == AttackSource::Player) {
                EXPECT_GT(Battleground::Lost(unit), full * 0.55f);  // this roll may have been critical, and that not
            } else {
                EXPECT_NEAR(Battleground::Lost(unit), full, weapon.name == "laser" ? 3 * full : 0.01f);
            }
            EXPECT_EQ(unit.GetRef()->IsValid(), !unit.IsDead());
        }
    }
    EXPECT_EQ(session.Run("expect log none warning"), "");
}

// A knight in common items of his own level, against enemies of that level.
struct Balance : TestGame, testing::WithParamInterface<int> {
    float HitsToKill(ItemSubType weapon, std::string_view attack, std::string_view armour) {
        const int level = GetParam();
        Profile().SetCurrentLevel(level);
        ZRRandom seeded(1);
        const auto wear = [&](ItemSlot slot, ItemSubType type) {
            Hub().GetActiveKnightState()->GetSlot(slot).PopulateFromItem(
                Hub().GetItemGenerator().GenerateItem(slot, ItemQuality::Common, level, type, &seeded, 0, false, 0));
        };
        for (ItemSlot slot : {ItemSlot::Helm, ItemSlot::Carapace, ItemSlot::Pauldrons, ItemSlot::Chest, ItemSlot::Legs})
            wear(slot, ItemSubType::None);
        wear(WargearDatabase::GetItemDef(weapon)->slot, weapon);
        Profile().RecalcStats();

        auto& unit =
            *world.Load(fmt::format(R"(<object name="Unit"><AttackableObject Armor="armour/{}"/></object>)", armour))
                 .Get<AttackableObject>();
        unit.SetLevel(level);
        constexpr int kRolls = 200;
        float damage = 0;
        for (int i = 0; i < kRolls; ++i) {
            AttackInfo hit;
            Assets::Load<AttackDef>(fmt::format("attacks/{}", attack))->GetAttackInfo(hit, level);
            damage += hit.Damage * ArmorDef::ReturnResistance(hit, unit) / kRolls;
        }
        return unit.GetHP() / damage;
    }
};

TEST_P(Balance, EachWeaponKeepsItsUseThroughTheCampaignAndBeyond) {
    using enum ItemSubType;
    const struct {
        ItemSubType weapon;
        const char *attack, *armour;
        float least, most;
    } cases[] = {{Brennet, "Brennet", "Soldier", 1.5f, 5},
                 {Brennet, "Brennet", "Tank", 400, 1e9f},
                 {Brennet, "Brennet", "Chopper", 25, 90},
                 {BattleCannon, "BattleCannon", "Tank", 1, 2.6f},
                 {ThermalCannon, "ThermalCannon", "HeavyTank", 0.6f, 2},
                 {MissileLauncher, "MissileLauncher", "Chopper", 0.4f, 1.4f},
                 {MissileLauncher, "MissileLauncher", "Tank", 1.6f, 5},
                 {BattleCannon, "BattleCannon", "Large", 5, 14}};
    for (const auto& c : cases) {
        const float hits = HitsToKill(c.weapon, c.attack, c.armour);
        EXPECT_THAT(hits, testing::AllOf(testing::Ge(c.least), testing::Le(c.most))) << c.attack << " on " << c.armour;
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, Balance, testing::Values(1, 15, 30, 40));

}  // namespace
}  // namespace combat_range_test
