#include "engine/data/ClassRegistry.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackDef.h"
#include "game/combat/effects/ExplosionPooled.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/mission/scripting/Objective.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/game/combat/Battleground.h"

namespace damage_test {
namespace {

using testing::ElementsAre;

struct Witness : Objective {
    static void Describe(Fields<Witness>& f) { f.Base<Objective>(); }
    void OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject&, float damage) override {
        if (event == EObjectiveAttackableEvent::AttackableAttacked) heard.push_back(fmt::format("hit {}", damage));
        if (event == EObjectiveAttackableEvent::AttackableKilled) heard.push_back("killed");
    }
    std::vector<std::string> heard;
};

// Goes off as a vehicle does.
struct Keg : AttackableObject {
    static void Describe(Fields<Keg>& f) { f.Base<AttackableObject>(); }
    void OnKilled(const AttackInfo* attack) override {
        AttackableObject::OnKilled(attack);
        AttackInfo blast = Battleground::Blast(GetCentre(), 30, 6);
        blast.Source = AttackSource::Environment;
        AttackableObjectManager::ApplyDamage(blast, nullptr);
    }
};

struct Harm : Battleground {
    Harm() {
        ClassRegistry::Add<Witness>("DamageWitness");
        ClassRegistry::Add<Keg>("Keg");
        witness = &SceneObject::Create("Witness").Add<Witness>();
        witness->BeginObjective();
    }
    Witness* witness;
};

TEST_F(Harm, AUnitDiesOnceAndObjectivesHearOnlyWhatItHadLeft) {
    AttackableObject& unit = AddUnit({}, R"(ScoreDefID="UlvekGrunt")");
    const AttackableRef handle = unit.GetRef();
    for (int i = 0; i < 3; ++i) Hit(unit, 70);
    EXPECT_THAT(witness->heard, ElementsAre("hit 70", "hit 30", "killed"));
    EXPECT_EQ(unit.GetHP(), 0);
    EXPECT_EQ(ScoreData::GetInstance().GetNumberKills(), 1);
    world.Step();  // its first frame, which must not bring it back
    EXPECT_FALSE(handle->IsValid());
}

TEST_F(Harm, TheRecordKeepsArmourAndBuffButNotTheWalkersWear) {
    Profile().SetStructuralIntegrity(0.1f);
    Profile().UpdateStructuralIntegrity(false);
    const float wear = Profile().GetStructuralIntegrityMultiplier();
    ASSERT_LT(wear, 1);
    AttackableObject& unit = AddUnit();
    unit.EnableArmorBuff();
    AttackInfo attack = PlayersHit(100, AttackType::ScorvaGun);
    unit.OnAttacked(attack);
    EXPECT_EQ(attack.Damage, 25);
    EXPECT_NEAR(Lost(unit), 25 * wear, 1e-3);

    unit.Kill(AttackType::Stomp, AttackSource::Player);  // immune, buffed, and the wear would leave it something
    EXPECT_TRUE(unit.IsDead());
    EXPECT_EQ(std::ranges::count(witness->heard, "killed"), 1);
}

TEST_F(Harm, ItsOwnSideAndASwitchedOffUnitAreLeftAloneButKillAsksNeither) {
    AttackableObject& unit = AddUnit({}, R"(UnitID="Boss" ScoreDefID="UlvekGrunt")");
    AttackInfo own(AttackType::ScorvaGun, AttackSource::Enemy, 10);
    unit.OnAttacked(own);
    EXPECT_EQ(own.Damage, 10);
    unit.EnableDamage(false);
    Hit(unit, 10);
    EXPECT_EQ(Lost(unit), 0);

    AttackableObject& nameless = AddUnit();
    Registry::KillAllAttackableObjectsWithID("", AttackSource::Environment);
    Registry::KillAllAttackableObjectsWithID("Boss", AttackSource::Environment);
    EXPECT_TRUE(unit.IsDead());
    EXPECT_FALSE(nameless.IsDead());
    EXPECT_EQ(ScoreData::GetInstance().GetNumberKills(), 1);  // whoever caused it
}

TEST_F(Harm, AnArmourBuffOfNothingIsNoneAndOneEndsAfterItsDelay) {
    AttackableObject& unit = AddUnit();
    unit.SetArmorBuffFactorValue(0);
    unit.EnableArmorBuff();
    Hit(unit, 10);
    EXPECT_EQ(Lost(unit), 10);

    unit.SetArmorBuffFactorValue(5);
    unit.EnableArmorBuff();
    unit.DisableArmorBuffAfterDelay(1);
    world.Play(0.9f);
    Hit(unit, 10);
    world.Play(0.2f);
    Hit(unit, 10);
    unit.EnableArmorBuff();  // the authored 2 again
    Hit(unit, 10);
    EXPECT_EQ(Lost(unit), 10 + 2 + 10 + 5);
}

TEST_F(Harm, ItRingsWhenImmuneAndCriesOnlyWhenAnotherThanThePlayerKillsIt) {
    const char* sounds = R"(m_ResistantAudioID="Combat_Resist" m_DeathAudioID="Combat_CrateBreak")";
    AttackableObject& unit = AddUnit({}, sounds);
    Hit(unit, 500, AttackType::ScorvaGun);
    EXPECT_FALSE(Hears("Resist") || Hears("CrateBreak"));
    AttackableObject& other = AddUnit({}, sounds);
    Hit(other, 500, AttackType::Stomp);
    EXPECT_TRUE(Hears("Resist"));
    other.Kill(AttackType::Large, AttackSource::Environment);
    EXPECT_TRUE(Hears("CrateBreak"));
}

TEST_F(Harm, ItTurnsBetweenTheWalkerAndANamedAttacker) {
    const struct {
        std::string target, attacker;
        bool stays;
        std::string after;
        AttackSource source = AttackSource::Player;
    } cases[] = {{"", "A", false, "A"},
                 {"A", "B", false, "A"},
                 {"A", "", false, ""},
                 {"", "A", true, ""},
                 {"A", "", false, "A", AttackSource::Environment}};
    for (const auto& c : cases) {
        AttackableObject& unit = AddUnit();
        unit.SetTargetID(c.target);
        unit.TargetHasChanged();
        unit.SetStayOnTargetAttack(c.stays);
        AttackInfo attack = PlayersHit(1);
        attack.SourceUnitID = c.attacker;
        attack.Source = c.source;
        unit.OnAttacked(attack);
        EXPECT_EQ(unit.TargetID(), c.after);
        EXPECT_EQ(unit.TargetHasChanged(), c.after != c.target);
    }
}

TEST_F(Harm, ADuelsBlowStopsAtItsFloorAndKillsNobody) {
    AttackableObject& unit = AddUnit();
    unit.DecrementHPForMelee(140, 1);
    unit.DecrementHPForMelee(5, 0);
    EXPECT_THAT(witness->heard, ElementsAre("hit 100", "hit 1"));
    EXPECT_TRUE(unit.GetRef()->IsValid());
}

TEST_F(Harm, OnPatrolThePlayersSideIsHurtByHowFarTheCampaignHasCome) {
    Tuning().Patrols.EnemyPatrolDamageModifier = {0.5f, 0.8f};
    Tuning().Patrols.EnemyPatrolDamageModifierLevelCompleted = {Hub().GetLevel(2)->GetID(), Hub().GetLevel(4)->GetID()};
    GameDataLevel* patrol = Hub().GetLevelsOf(Hub().GetPatrols()).at(0);
    Hub().SetSelectedLevel(patrol);
    Hub().SetSelectedChallenge(&*patrol->GetChallenges().at(0));
    for (const auto& [reached, share] : {std::pair(1, 0.5f), {4, 0.65f}, {8, 0.8f}}) {
        Reach(Hub().GetLevel(reached)->GetID());
        AttackableObject& friendly = AddUnit({}, R"(Faction="Duskwarden")");
        AttackInfo attack(AttackType::APC, AttackSource::Enemy, 10);
        friendly.OnAttacked(attack);
        EXPECT_NEAR(Lost(friendly), 10 * share, 1e-3) << reached;
        friendly.Kill(AttackType::Large, AttackSource::Enemy);
        EXPECT_TRUE(friendly.IsDead());
    }
}

TEST_F(Harm, AnItemsBonusCountsAgainstItsEnemyAndIsNotInTheRecord) {
    auto& bonus = const_cast<ItemEffect&>(*ItemEffects::GetInstance().GetEffect(EItemEffectType::BonusDamageVsZovov));
    Profile();  // loading it would count the effects anew
    bonus.RecalcStats({std::make_shared<InventoryItem>()}, EItemEffectType::BonusDamageVsZovov, 50, 0);
    for (const auto& [scoreDef, lost] : {std::pair("ZovovGlider", 15), {"ZivarIzezod", 15}, {"UlvekGrunt", 10}}) {
        AttackableObject& unit = AddUnit({}, fmt::format(R"(ScoreDefID="{}")", scoreDef));
        AttackInfo attack = PlayersHit(10);
        unit.OnAttacked(attack);
        EXPECT_NEAR(Lost(unit), lost, 1e-3);
        EXPECT_EQ(attack.Damage, 10);
    }
}

TEST_F(Harm, InAMatchAKillFeedsTheKillersFuryWhichStrengthensHisHits) {
    const auto meter = [](const char* name) { return &SceneObject::Create(name).Add<HUDFuryMeter>(); };
    HUDFuryMeter *own = meter("Own"), *opponents = meter("Opponents");
    Tuning().MultiplayerValues.FuryGainForKill_Biker = 0.25f;
    AttackableObject &biker = AddUnit(), &next = AddUnit();
    for (AttackableObject* unit : {&biker, &next})
        unit->m_playerFuryMeter = own, unit->m_npcKnightFuryMeter = opponents;
    biker.Armor->UnitTypeUID = "Biker";
    Hit(biker, 100);
    EXPECT_EQ(own->GetFuryPercentage(), 0.25f);
    EXPECT_EQ(opponents->GetFuryPercentage(), 0);
    Hit(next, 10);
    EXPECT_NEAR(Lost(next), 10 + 2.5f * (Tuning().MultiplayerValues.FuryDamageMultiplier - 1), 1e-3);
}

TEST_F(Harm, ADeathMayLeaveACrateOfLoot) {
    Reach(Hub().GetLevel(8)->GetID());
    Hub().SetSelectedLevel(Hub().GetLevel(8));
    Hub().SetSelectedChallenge(&*Hub().GetLevel(8)->GetChallenges().at(0));
    ScoreData::GetInstance().OnCheckpointReached("Main", 1);
    for (int i = 0; i < 40; ++i) Hit(AddUnit({}, R"(Loot="loot/Champion")"), 1e6f);
    const int crates = InUse("LootCrateQ");
    EXPECT_GT(crates, 0);

    for (int quality = 0; quality <= 5; ++quality)
        Template::Find(fmt::format("LootCrateQ{}", quality))->Get<LootCrate>()->DestroyNow();
    for (int i = 0; i < 40; ++i) Hit(AddUnit({}, R"(Loot="loot/Champion")"), 1e6f);
    EXPECT_EQ(InUse("LootCrateQ"), crates);
    EXPECT_THAT(world.TakeWarnings(), testing::Contains(testing::HasSubstr("no loot crate")));
}

TEST_F(Harm, SplashFallsOffAsItsDefinitionSays) {
    const struct {
        float falloff, distance, lost;
    } cases[] = {{0.5f, 4, 20}, {0.5f, 7.5f, 10}, {0.5f, 10, 0}, {0.2f, 5, 50}, {0, 9, 20}};
    for (const auto& c : cases) {
        AttackableObject& unit = AddUnit({c.distance, 0, 0});
        Apply(Blast({0, 1, 0}, 40, 10, c.falloff, 0.5f));
        EXPECT_NEAR(Lost(unit), c.lost, 1e-3) << c.falloff << " at " << c.distance;
    }
}

TEST_F(Harm, SplashIsWhatTheDirectHitLeftOfTheAttack) {
    AttackableObject& struck = AddUnit();
    AttackableObject& beside = AddUnit({3, 0, 0});
    AttackInfo attack = Blast({}, 40, 10);
    attack.Type = AttackType::ScorvaGun;
    Apply(attack, &struck);
    EXPECT_EQ(Lost(struck), 20);
    EXPECT_EQ(Lost(beside), 10);
}

TEST_F(Harm, ABlastInsideABlastRunsInFullAndWhatItTookIsNotHitAgain) {
    world.Load(R"(<object name="Keg"><Keg/></object>)");
    world.Load(R"(<template src="combat/scenery/FuelBox" position="3 0 0"/>)");
    AttackableObject& inBoth = AddUnit({-3, 0, 0});
    AttackableObject& outerOnly = AddUnit({9, 0, 0});
    Apply(Blast({0, 1, 0}, 10, 12));
    EXPECT_EQ(Lost(inBoth), 30 + 10);
    EXPECT_EQ(Lost(outerOnly), 10);
    EXPECT_EQ(InUse("ExplosionLarge"), 1);
    EXPECT_EQ(std::ranges::count(witness->heard, "killed"), 2);
}

TEST_F(Harm, TenAtOneBlowIsAnAchievementAndTheirOwnBlastsDoNotCount) {
    Hub();
    const Achievement& tenAtOneBlow =
        *AchievementManager::GetInstance().GetAchievement("Achievement_MasterBattleCannon");
    for (const int others : {8, 9}) {
        world.Load(R"(<object name="Keg"><Keg/></object>)");
        for (int i = 0; i < others; ++i) world.Load(R"(<template src="combat/scenery/FuelBox" position="3 0 0"/>)");
        Apply(Blast({0, 1, 0}, 10, 12));
        EXPECT_EQ(tenAtOneBlow.IsUnlocked(), others == 9);
    }
}

TEST_F(Harm, AnExplosionsBlastSparesTheUlveks) {
    AttackableObject& ulvek = AddUnit({2, 0, 0});
    AttackableObject& zovov = AddUnit({-2, 0, 0}, R"(Faction="Zovov")");
    Take("combat/ExplosionMedium").Get<ExplosionPooled>()->ApplyBlastAOE({}, {}, 1);
    EXPECT_EQ(Lost(zovov), 0);
    Take("vehicles/wrecks/UlvekHauler").Get<ExplosionPooled>()->ApplyBlastAOE({}, {}, 1);
    EXPECT_EQ(Lost(ulvek), 0);
    EXPECT_EQ(Lost(zovov), Assets::Load<AttackDef>("attacks/VehicleBlast")->Damage);
}

TEST_F(Harm, TheHealthBarGoesToWhoLostMostAndStaysAWhile) {
    AttackableObject &first = AddUnit(), &second = AddUnit();
    const auto shownAfter = [](float seconds) {
        Registry::Process(seconds);
        return UnitOf(Registry::GetCurrentEnemyForHealthBar());
    };
    Hit(first, 3);
    Hit(second, 5);
    EXPECT_EQ(shownAfter(0.1f), &second);
    Hit(first, 3);
    EXPECT_EQ(shownAfter(0.2f), &second);
    EXPECT_EQ(shownAfter(0.2f), &second);
    Hit(first, 3);
    EXPECT_EQ(shownAfter(0.1f), &first);
    EXPECT_EQ(shownAfter(1.9f), &first);
    EXPECT_EQ(shownAfter(0.2f), nullptr);
}

TEST_F(Harm, TheRegistryKnowsWhoIsOnTheField) {
    AttackableObject& seen =
        AddUnit({0, 0, 0}, R"(UnitID="A" AttackableTag="Tank" LookedAt="true" ScoreDefID="UlvekGrunt")");
    AttackableObject& high = AddUnit({20, 1, 0}, R"(UnitID="A" LookedAt="true")");
    AttackableObject& ally = AddUnit({}, R"(Friendly="true" LookedAt="true")");
    AttackableObject& keg = *world.Load(R"(<object name="Keg"><Keg/></object>)").Get<Keg>();
    Registry::AddObject(seen);
    seen.SetSpawnerFlags(3);
    ally.SetSpawnerFlags(1);

    EXPECT_EQ(Registry::GetActiveObjectCount("Tank"), 1);
    EXPECT_EQ(Registry::GetActiveObjectCount(kClassId<AttackableObject>), 3);
    EXPECT_EQ(Registry::GetActiveObjectsByType(kClassId<AttackableObject>, true).size(), 4u);
    EXPECT_EQ(Registry::GetTotalActiveObjectCount(true), 3);
    EXPECT_EQ(Registry::GetActiveObjectCountWithFlags(false, 1), 2);
    EXPECT_EQ(Registry::GetActiveObjectCountWithFlags(false, 3), 1);
    EXPECT_THAT(Registry::GetActiveObjectsWithID("A"), ElementsAre(&seen, &high));
    EXPECT_EQ(Registry::GetFirstActiveObjectRefWithID(""), nullptr);
    EXPECT_EQ(UnitOf(Registry::GetRandomAttackableOfType(kClassId<AttackableObject>, false, true)), &ally);
    EXPECT_EQ(UnitOf(Registry::GetRandomAttackableOfType(kClassId<Keg>, true, false)), &keg);
    EXPECT_EQ(Registry::GetHostileObjectClosestToViewportPoint({0.7f, 0.3f}, 0.2f), &high);
    EXPECT_EQ(Registry::GetHostileObjectClosestToViewportPoint({0.1f, 0.9f}, 0.2f), nullptr);

    Registry::OnLevelFinished();
    EXPECT_EQ(ScoreData::GetInstance().GetNumberMisses(), 1);
    Registry::MarkAllHostilesAsDespawnable();
    Registry::Units hostiles;
    Registry::GetHostileObjects(hostiles);
    EXPECT_THAT(hostiles, ElementsAre());

    Registry::Reset();
    EXPECT_FALSE(seen.GetRef()->IsValid());
    seen.Object().DestroyNow();
    EXPECT_EQ(Registry::GetActiveObjectCount("Tank"), 0);
}

}  // namespace
}  // namespace damage_test
