/*
 * Checks loot at both of its stages: the roll that decides whether a crate drops and what is in
 * it, and the crate that then flies, lies and is picked up in the world. LootRolls starts with all
 * drop rates at 0, and a test turns on the quality it needs. LootDrops is a singleton that learns
 * of the mission through StartMission, so a test that changes the mission or the boost calls it
 * again before it looks at the result. LootCrates builds a small scene with a knight, a path, a
 * wreck and a camera instead.
 */
#include <climits>
#include <set>

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/gamedata/rewards/LootCrateManager.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "tests/game/gamedata/rewards/RewardGame.h"

namespace {

struct LootRolls : RewardGame {
    LootRolls() {
        Reach("HB02");
        Profile().SetHasEverOwnedAPowerFist();
        WargearDatabase::UpdateItemSubTypeUnlocking(false);
        // Loot is allowed from this checkpoint on; at checkpoint 0 the same roll gives nothing.
        ScoreData::GetInstance().OnCheckpointReached("Main", 1);
        Tuning().Loot = {.DropScale_Global = 2,
                         .DropScale_Story_FirstTime = 0.5f,
                         .DropScale_Story_Replay = 0.25f,
                         .PityTimerMin = 30,
                         .PityTimerMax = 40,
                         .NamedItemChance = {}};
        // Rates and curves are both indexed by quality and must be equally long, or the definition
        // drops nothing.
        def.ItemQualityDropRates.assign(6, 0);
        def.ItemQualityCurves.assign(6, Curve::Constant(1));
        // Comes last, so that the mission begins under the tuning set above.
        StartMission("HB02");
    }

    static LootDrops& Loot() { return LootDrops::GetInstance(); }
    static void StartMission(std::string_view level) { Loot().OnLevelStart(*Level(level).GetChallenges().at(0)); }
    // The kind must be among the droppables, for the result of the search is used without a look
    // at the end.
    static float WeightOfKind(ItemSubType subType) {
        return std::ranges::find(Loot().GetDroppables(), subType, &LootDroppable::GetSubType)->GetWeight();
    }
    // Rates set by earlier calls stay as they are, so a test that calls this twice has two
    // qualities switched on.
    void AlwaysDrop(ItemQuality quality) { def.ItemQualityDropRates[static_cast<size_t>(quality)] = 101; }

    LootDef def;
};

TEST_F(LootRolls, TheScaleFollowsTheMissionAndTheBoost) {
    EXPECT_EQ(Loot().GetGlobalItemDropScale(), 1);
    StartMission("RS01");
    EXPECT_EQ(Loot().GetGlobalItemDropScale(), 0.5f);

    Tuning().Consumables.LOOTRATEMUL = 3;
    Tuning().Consumables.LOOTQUALBIAS = 2;
    Hub().GetConsumables().AddConsumables(EConsumable::BoostLoot, 1);
    // Owning the boost is not enough; it is put to use here, before the mission starts and the
    // scale is read.
    Hub().GetConsumables().OnMissionStart();
    StartMission("RS01");
    EXPECT_EQ(Loot().GetGlobalItemDropScale(), 1.5f);

    AlwaysDrop(ItemQuality::Superior);
    EXPECT_EQ(Loot().DoLootRoll(def, 5)->GetQuality(), ItemQuality::Masterwork);
    AlwaysDrop(ItemQuality::Masterwork);
    EXPECT_EQ(Loot().DoLootRoll(def, 5)->GetQuality(), ItemQuality::Masterwork) << "the boost stops there";
}

// All rates are 0 at first, so the Masterwork crate can only come from the timer.
TEST_F(LootRolls, ADrySpellEndsInAMasterworkCrate) {
    EXPECT_GE(Profile().GetLootDropPityTimer(), 30);
    EXPECT_EQ(Loot().DoLootRoll(def, 5), nullptr);
    // 41 is more than the longest wait of 40, so the timer has run out whatever length was drawn.
    Profile().Process(41);
    EXPECT_EQ(Loot().DoLootRoll(def, 5)->GetQuality(), ItemQuality::Masterwork);
    EXPECT_GE(Profile().GetLootDropPityTimer(), 30);

    Profile().Process(41);
    AlwaysDrop(ItemQuality::Superior);
    EXPECT_EQ(Loot().DoLootRoll(def, 5)->GetQuality(), ItemQuality::Superior);
    EXPECT_EQ(Profile().GetLootDropPityTimer(), 0) << "a lesser find does not use it up";

    Hub().BeginPrologue();
    StartMission("FD01");
    // The Superior rate is still switched on from above, so it is the prologue that keeps the
    // crate back.
    EXPECT_EQ(Loot().DoLootRoll(def, 5), nullptr);
}

TEST_F(LootRolls, NothingDropsWhereLootIsNotAllowed) {
    AlwaysDrop(ItemQuality::Common);
    ScoreData::GetInstance().OnCheckpointReached("Main", 0);
    EXPECT_EQ(Loot().DoLootRoll(def, 5), nullptr);
}

TEST_F(LootRolls, LevelsStayNearTheEnemysWhateverTheRank) {
    AlwaysDrop(ItemQuality::Common);
    // With the same value at every rank, the levels cannot depend on which rank an odd VIP level
    // is taken for.
    for (CoreValues::VIPBen& rank : Tuning().VIPBens) rank.LDQ = 1;
    const auto levelsSeen = [&](int enemyLevel) {
        std::set<int> levels;
        // A hundred rolls leave next to no chance of missing one of only three levels.
        for (int i = 0; i < 100; ++i) levels.insert(Loot().DoLootRoll(def, enemyLevel)->GetLevel());
        return levels;
    };
    // Both values lie outside the table of ranks, one at either end, and come in as they would
    // from a saved game.
    for (const int vipLevel : {-1, INT_MAX}) {
        Store().SetInt("Player.VIPLevel", vipLevel);
        Profile().Load(Store());
        // Levels reach up to two away from the enemy's and are cut off at 1 and 60: level 1 gives
        // 1 to 3, and level 60 gives 58 to 60.
        EXPECT_EQ(levelsSeen(1), (std::set{1, 2, 3}));
        EXPECT_EQ(levelsSeen(60), (std::set{58, 59, 60}));
    }
}

TEST_F(LootRolls, WhatThePlayerLacksIsThreeTimesAsLikely) {
    // The first droppable is the helm, and a crate of it in the inventory already counts as having
    // one.
    Hub().GetInventory().AddItem(
        LootDrops::GenerateItemCrate(Loot().GetDroppables().front(), 50, ItemQuality::Artifact, false));
    Loot().RecalcWeights(true, ItemQuality::Masterwork);
    EXPECT_EQ(WeightOfKind(ItemSubType::Helm), 1);
    EXPECT_EQ(WeightOfKind(ItemSubType::AutoCannon), 3);
    EXPECT_EQ(WeightOfKind(ItemSubType::PowerFist), 0);
    Loot().RecalcWeights(false, ItemQuality::Artifact);
    EXPECT_EQ(WeightOfKind(ItemSubType::PowerFist), 3);
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(Loot().PickWeightedRandomDroppable_Weapon()->IsWeapon());
        EXPECT_TRUE(Loot().PickWeightedRandomDroppable_Armor()->IsArmor());
    }

    // Takes back the progress made in the fixture, and with it the unlocked weapons.
    Hub().ResetToDefaults();
    Loot().RecalcWeights(true, ItemQuality::Artifact);
    EXPECT_EQ(WeightOfKind(ItemSubType::AutoCannon), 0) << "it is locked";
}

TEST_F(LootRolls, ADefinitionWithoutAllItsCurvesDropsNothing) {
    AlwaysDrop(ItemQuality::Common);
    // Five curves now stand against six rates, so even a quality that is sure to drop gives
    // nothing.
    def.ItemQualityCurves.pop_back();
    def.Validate();
    EXPECT_EQ(Loot().DoLootRoll(def, 5), nullptr);
}

// The path runs along z, and the ground lies at 2 m as far as z 30.
struct LootCrates : testing::Test {
    LootCrates() {
        world.Load(R"(<object name="Knight"><Player ApproxHeight="8"/></object>
                      <object name="Path"><GameSpline><point at="0 0 0"/><point at="0 0 90"/></GameSpline></object>
                      <object name="Wreck"><AttackableObject/></object>
                      <object name="Ground" position="0 1 0"><BoxCollider size="60 2 60"/></object>
                      <object name="Camera" tag="MainCamera" position="0 5 -10"><Camera/></object>)");
        Game::s_Instance = &host;
        // The level manager is built from the player, so the player and its path are put in place
        // first.
        host.m_Player = &world.Get<Player>("Knight");
        host.m_Player->m_CurrentSpline = &world.Get<GameSpline>("Path");
        host.m_LevelMgr = std::make_unique<LevelManager>(*host.m_Player);
        ZRPoolManager::Init();
        world.Step();
    }

    // There is a single wreck, which each call moves; crates dropped earlier stay in play.
    LootCrate& DropAt(Vec3 wreck) {
        world.Find("Wreck").SetPosition(wreck);
        LootCrate& crate = *ZRPoolManager::AllocFromPool(*Template::Find("LootCrateQ2")).Get<LootCrate>();
        crate.Spawn(std::make_shared<InventoryItem>(), world.Get<AttackableObject>("Wreck"));
        return crate;
    }
    static size_t Looted() { return ScoreData::GetInstance().GetCurrentLoot().size(); }

    TestWorld world;
    Game host;
};

TEST_F(LootCrates, TheyLandBesideThePathAhead) {
    // The knight stands at z 0. A crate lands at most 3 m to the side, so x 20 becomes 3, and
    // between z 5 and z 38, so -30 becomes 5 and 900 becomes 38. Its height is that of the ground,
    // or of the path where there is none.
    const std::pair<Vec3, Vec3> cases[] = {{{20, 9, 14}, {3, 2, 14}},
                                           {{-1, 0, 20.5f}, {-1, 2, 20.5f}},
                                           {{0, 0, -30}, {0, 2, 5}},
                                           {{0, 50, 900}, {0, 0, 38}}};  // the last finds no ground
    for (const auto& [wreck, landing] : cases) {
        LootCrate& crate = DropAt(wreck);
        ASSERT_TRUE(world.PlayUntil([&] { return crate.GetState() != LootCrate::EState::Spawning; }, 1.1f));
        EXPECT_LT(glm::distance(crate.Object().Position(), landing), 0.01f) << "from z " << wreck.z;
    }
}

TEST_F(LootCrates, TheyComeToTheKnightWhenItIsNearWhenTheLevelEndsOrAtLast) {
    LootCrate& forgotten = DropAt({0, 0, 26});
    world.Play(8.8f);
    EXPECT_EQ(Looted(), 0u);
    world.Play(0.4f);
    // Whether the crate has come by itself in the meantime or is taken by this call, it counts
    // once.
    forgotten.Collect();
    EXPECT_EQ(Looted(), 1u);
    world.Play(0.6f);
    EXPECT_FALSE(forgotten.Object().IsActive());

    DropAt({0, 0, 26});
    // Now 9 m from the crate, which is near enough once it has landed.
    world.Find("Knight").SetPosition({0, 0, 17});
    world.Play(1.1f);
    EXPECT_EQ(Looted(), 2u);

    // 18 m ahead of the knight, and two steps are too short for the flight, so the end of the
    // level must bring it in.
    DropAt({0, 0, 35});
    host.GetLevelManager()->LevelSucceeded();
    world.Step(2);
    EXPECT_EQ(Looted(), 3u) << "without finishing its leap";
}

TEST_F(LootCrates, ATapTakesOneAndTheOlderFirst) {
    LootCrate& older = DropAt({0, 0, 20});
    LootCrate& newer = DropAt({0.5f, 0, 20});
    // Worked out afresh at each call, because the crate is moving.
    const auto place = [&] { return Vec2(Camera::Main()->WorldToScreen(newer.Object().Position())); };
    world.Play(0.2f);
    EXPECT_FALSE(LootCrateManager::CheckForTaps(place())) << "nobody can have seen them yet";
    world.Play(0.2f);
    const Vec2 touch = place();
    EXPECT_FALSE(LootCrateManager::CheckForTaps(touch + Vec2(0, Screen::Size().y / 7)));
    EXPECT_TRUE(LootCrateManager::CheckForTaps(touch));
    // The touch was aimed at the newer crate, but the older one half a metre away is within reach
    // as well and goes first.
    EXPECT_FALSE(older.IsActive());
    EXPECT_TRUE(newer.IsActive());
    // With game time standing still, the memory of the last tap must run out by real time: it
    // holds after 0.2 s and is gone after 0.4 s.
    Time::SetScale(0);  // a lesson begins
    world.Play(0.2f);
    EXPECT_TRUE(LootCrateManager::WasCrateJustCollectedAt(touch)) << "the second half of a double tap";
    world.Play(0.2f);
    EXPECT_FALSE(LootCrateManager::WasCrateJustCollectedAt(touch));
    // The scale is global and would otherwise stay at 0.
    Time::SetScale(1);
    // The newer crate still lies under the touch, but after a reset the manager no longer knows
    // it.
    LootCrateManager::Reset();
    EXPECT_FALSE(LootCrateManager::CheckForTaps(touch));
}

}  // namespace
