#include "game/combat/AttackDef.h"

#include "game/combat/ArmorDef.h"
#include "game/combat/AttackData.h"
#include "game/items/PlayerStats.h"
#include "tests/game/combat/Battleground.h"

using AttacksAndArmour = Battleground;

TEST_F(AttacksAndArmour, ThePlayersDamageComesFromTheSlotsItem) {
    PlayerStats& stats = Profile().GetStats();
    stats = {.m_fBaseDamageScale = 2,
             .m_fCritDamage = 0.5f,
             .m_fGunDamage = 100,
             .m_fCannonDamage = 200,
             .m_fCarapaceDamage = 300,
             .m_fMeleeDamage = 400};
    const struct {
        ItemSlot slot;
        float critChance, damage;
        bool crit;
    } cases[] = {{ItemSlot::Weapon_Gun, -1, 600, false},     {ItemSlot::Weapon_Gun, 1, 900, true},
                 {ItemSlot::Weapon_Cannon, -1, 1200, false}, {ItemSlot::Weapon_Carapace, -1, 1800, false},
                 {ItemSlot::Weapon_Melee, 1, 2400, false},   {ItemSlot::Helm, -1, 60, false}};
    for (const auto& c : cases) {
        AttackDef def;
        def.PlayerSlot = c.slot;
        def.Damage = 10;
        def.PlayerDamageScale = 3;
        stats.m_fCritChance = c.critChance;
        AttackInfo attack;
        attack.Crit = attack.Blocked = true;
        def.GetAttackInfo(attack, 40);
        EXPECT_NEAR(attack.Damage, c.damage, c.damage * 0.05f) << EnumName(c.slot);
        EXPECT_EQ(attack.Crit, c.crit);
        EXPECT_FALSE(attack.Blocked);
    }
}

TEST_F(AttacksAndArmour, TheCannonsItemGivesTheBlastRadiusUnlessItThrowsLightning) {
    AttackDef def;
    def.PlayerSlot = ItemSlot::Weapon_Cannon;
    def.BlastRadius = 2;
    Profile().GetStats().m_fCannonBlastRadius = 7;
    for (const auto& [cannon, radius] : {std::pair(ItemSubType::BattleCannon, 7), {ItemSubType::LightningCannon, 2}}) {
        Profile().GetStats().m_cannonSubtype = cannon;
        AttackInfo attack;
        def.GetAttackInfo(attack, 1);
        EXPECT_EQ(attack.BlastRadius, radius);
    }
}

TEST_F(AttacksAndArmour, EnemiesAndTheStompGrowWithTheLevelAndModifiersAreAskedFor) {
    for (const auto& [source, type] :
         {std::pair(AttackSource::Enemy, AttackType::APC), {AttackSource::Player, AttackType::Stomp}}) {
        AttackDef def;
        def.Source = source;
        def.Type = type;
        def.Damage = 10;
        def.NPCDamageModifier = 3;
        AttackInfo attack;
        def.GetAttackInfo(attack, 20);
        const float scaled = 10 * GameDataLevelling::GetEnemyScalingData(20).fDamageScale;
        EXPECT_FLOAT_EQ(attack.Damage, scaled);
        Hub().SetSelectedLevel(nullptr);
        def.ApplyNPCDamageModifier(attack);
        EXPECT_FLOAT_EQ(attack.Damage, 3 * scaled);
    }
}

TEST_F(AttacksAndArmour, ArmourGivesHitPointsResistancesAndLockOns) {
    AttackableObject& unit = AddUnit();
    unit.Armor->BaseHP = 250.5f;
    unit.SetLevel(1);
    EXPECT_EQ(unit.GetHP(), 250);  // halves go to the even neighbour

    for (const auto& [type, locks] :
         {std::pair(AttackType::Brennet, 3), {AttackType::ScorvaGun, 5}, {AttackType::Stomp, 1}}) {
        AttackInfo attack = PlayersHit(100, type);
        EXPECT_EQ(ArmorDef::GetMaxLockOns(unit, attack), locks) << EnumName(type);
    }

    unit.Armor->Resistances = {0.25f};
    EXPECT_EQ(ArmorDef::ReturnResistance(PlayersHit(1, AttackType::Stomp), unit), 1);
    EXPECT_TRUE(unit.Armor->ValidateResistances());
    EXPECT_EQ(ArmorDef::ReturnResistance(PlayersHit(1, AttackType::Brennet), unit), 0.25f);
    EXPECT_EQ(ArmorDef::ReturnResistance(PlayersHit(1, AttackType::Stomp), unit), 0);
}

TEST_F(AttacksAndArmour, AMisspeltResistanceIsReported) {
    world.AddFile("data/test/Bad.asset", R"(<ArmorDef Takes="1, Brenet 0.5"/>)");
    Assets::Load<ArmorDef>("test/Bad");
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Bad.asset:1")));
}

TEST_F(AttacksAndArmour, ANamedAttackIsCopiedWithoutItsMaker) {
    AttackData& data = AttackData::GetInstance();
    EXPECT_TRUE(data.AddEnemyAttack("Spit", AttackType::Large, 7, true, 1, 3, 0.5f));
    EXPECT_FALSE(data.AddPlayerAttack("Spit", AttackType::Stomp, 9, 0, 0, 0));
    AttackInfo attack = PlayersHit(1);
    data.Get("Nothing", attack);
    EXPECT_EQ(attack.Damage, 1);
    data.Get("Spit", attack);
    EXPECT_EQ(attack.Damage, 7);
    EXPECT_TRUE(attack.Blockable);
    EXPECT_EQ(attack.SourceFaction, FactionType::Duskwarden);
}
