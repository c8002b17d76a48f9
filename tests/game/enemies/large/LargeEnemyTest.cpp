#include <fmt/format.h>
#include <gtest/gtest.h>

#include <deque>

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/NPCMissileLauncher.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/enemies/large/SpecialMovementHandlers.h"
#include "game/enemies/large/Wreckage.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "tests/support/DuelStage.h"

namespace large_enemy_test {

using enum AttackableLargeEnemy::EState;

constexpr const char* kLongWalk = R"(<point at="0 0 0"/><point at="0 0 200"/>)";

class LargeEnemyTest : public testing::Test, protected DuelStage {
protected:
    // Counts the shots of the weapon on the object of that name.
    const int& CountShots(const AttackableObject& unit, std::string_view weapon) {
        int& shots = m_counts.emplace_back();
        m_counting.push_back(
            unit.Object().FindDescendant(weapon)->Get<NPCWeapon>()->OnShoot.Listen([&shots] { ++shots; }));
        return shots;
    }

private:
    std::deque<int> m_counts;
    std::vector<Subscription> m_counting;
};

TEST_F(LargeEnemyTest, EveryKindWalksFiresWalksOnDiesAndDoesItAgain) {
    SetHitPoints(Walker(), 1e6f);
    for (const char* kind : kKinds) {
        for (int life = 0; life < 2; ++life) {
            SCOPED_TRACE(fmt::format("{}, life {}", kind, life));
            AttackableLargeEnemy& unit = Spawn(kind, {0, 0, 80}, kLongWalk);
            Play(2);
            EXPECT_NEAR(unit.GetPosition().z, 69, 6);

            const float whole = Walker().GetHP();
            Order(unit, "PrimaryWeapon 2");
            EXPECT_TRUE(PlayUntil([&] { return !unit.Object().Get<BehaviourHandlerAttack>()->WeaponActive(); }));
            const float stood = unit.GetPosition().z;
            Play(4);
            EXPECT_LT(Walker().GetHP(), whole);
            EXPECT_LT(unit.GetPosition().z, stood - 5);

            Shoot(unit, 1e6f);
            Play(2.5f);
            EXPECT_TRUE(unit.IsRunning()) << "it must not explode before its death clip";
            EXPECT_EQ(unit.Object().Get<Animator>()->StateName(), "Dead");
            EXPECT_TRUE(PlayUntil([&] { return !unit.IsRunning(); }, 2));
        }
    }
}

TEST_F(LargeEnemyTest, OneThatExplodesFliesApartFromWhereItsLimbsWereAndThePiecesServeTheNext) {
    for (const char* kind : {"ZovovColossus", "ZovovSeraph", "UlvekWalker"}) {
        SCOPED_TRACE(kind);
        AttackableLargeEnemy& unit = Spawn(kind);
        const MeshRenderer& torso = *unit.Object().FindDescendant("Torso")->Get<MeshRenderer>();
        Shoot(unit, 1e6f);
        Vec3 last;
        ASSERT_TRUE(PlayUntil([&] {
            if (unit.IsRunning()) last = torso.Object().Position();
            return !unit.IsRunning();
        }));

        const Wreckage& wreckage = *Scenes::Find<Wreckage>();
        const std::vector<MeshRenderer*> pieces = wreckage.Object().GetAllBelow<MeshRenderer>();
        const auto piece = std::ranges::find(pieces, torso.GetMesh(), &MeshRenderer::GetMesh);
        ASSERT_NE(piece, pieces.end());
        EXPECT_LT(glm::distance((*piece)->Object().Position(), last), 0.6f);
        Play(2);
        EXPECT_GT(glm::distance((*piece)->Object().Position(), last), 2);
        EXPECT_TRUE(PlayUntil([&] { return !wreckage.IsRunning(); }));
    }
}

TEST_F(LargeEnemyTest, OneKilledAsItTakesAimDoesNotFinishTheGesture) {
    AttackableLargeEnemy& unit = Spawn("ZovovColossus");
    const Animator& animator = *unit.Object().Get<Animator>();
    Order(unit, "PrimaryWeapon 1");
    ASSERT_TRUE(PlayUntil([&] { return animator.StateName(1) == "Attack"; }));
    Shoot(unit, 1e6f);
    Play(0.5f);
    EXPECT_EQ(animator.StateName(1), "Ready");
}

TEST_F(LargeEnemyTest, OutsideFireLeavesADuellistThreeHundredHitPoints) {
    AttackableLargeEnemy& unit = Spawn("ZovovKnight");
    Shoot(unit, 100);
    EXPECT_EQ(unit.GetInitialHP() - unit.GetHP(), 100) << "a knight of the story is not immune";
    SetHitPoints(unit, 350);
    Begin(unit);
    Shoot(unit, 500);
    EXPECT_EQ(unit.GetHP(), 300) << "from the very frame of the tap";
    SetHitPoints(unit, 250);
    Shoot(unit, 500);
    EXPECT_EQ(unit.GetHP(), 250);
}

TEST_F(LargeEnemyTest, AForcedDuelBeginsAfterASecondAndOthersWaitTheirTurn) {
    AttackableLargeEnemy &first = Spawn("UlvekWalker"), &second = Spawn("ZovovHerald", {20, 0, 70}),
                         &third = Spawn("ZovovKnight", {-20, 0, 70});
    int forced = 0;
    const Subscription listening = first.OnMeleeForceStart.Listen([&] { ++forced; });
    SetHitPoints(first, 1);
    Order(first, "Melee ForceInitiate");
    Play(0.5f);
    Order(third, "Melee ForceInitiate");
    Play(0.4f);
    EXPECT_FALSE(Walker().IsInMeleeMode());
    Play(0.15f);
    EXPECT_TRUE(first.IsInMelee());
    EXPECT_EQ(forced, 1);

    Order(second, "Melee ForceInitiate");
    Order(third, "Melee Disable");
    FinishExchange();
    TapAt(0.1f);
    FinishExchange();
    ASSERT_TRUE(first.IsDead());
    Play(0.9f);
    EXPECT_FALSE(Walker().IsInMeleeMode()) << "the third's has lapsed, and the second's countdown has rested";
    Play(0.2f);
    EXPECT_EQ(Walker().GetMeleeOpponent(), &second);
}

TEST_F(LargeEnemyTest, AJumpLandsOnTheNextWaypointUnlessADuelCatchesIt) {
    const char* ledge = R"(<point at="0 0 0" do="Jump"/><point at="0 -8 14" do="Pause 0"/><point at="0 -8 30"/>)";
    AttackableLargeEnemy& unit = Spawn("UlvekWalker", {0, 8, 60}, ledge);
    ASSERT_TRUE(PlayUntil([&] { return unit.GetState() == Jumping; }, 1));
    ASSERT_TRUE(PlayUntil([&] { return unit.GetState() == Active; }, 1.4f));
    EXPECT_LT(glm::distance(unit.GetPosition(), Vec3(0, 0, 46)), 0.5f);

    AttackableLargeEnemy& caught = Spawn("UlvekWalker", {20, 8, 60}, ledge);
    Play(0.5f);
    Begin(caught);
    Play(1);
    EXPECT_NEAR(glm::distance(caught.Object().Position(), Walker().Object().Position()), 11, 0.01);
}

TEST_F(LargeEnemyTest, AWraithHoversOnTheSpotAndBurnsAway) {
    AttackableLargeEnemy& wraith = Spawn("Ragewraith_Patrol_Demon", {0, 0, 80}, kLongWalk);
    const Vec3 takeOff = wraith.GetPosition();
    Order(wraith, "Jump");
    Play(3);
    EXPECT_LT(glm::distance(wraith.GetPosition(), takeOff + Vec3(0, 7, 0)), 0.1f);
    Order(wraith, "Jump");
    Play(4);
    EXPECT_NEAR(wraith.GetPosition().y, 0, 0.1);
    EXPECT_LT(wraith.GetPosition().z, takeOff.z - 4);

    Order(wraith, "Jump");
    Play(2);
    Shoot(wraith, 1e6f);
    Play(3.8f);
    EXPECT_TRUE(wraith.IsRunning());
    EXPECT_FALSE(wraith.Object().GetBelow<Collider>()->IsEnabled());
    Play(0.3f);
    ASSERT_EQ(&Spawn("Ragewraith_Patrol_Demon", {50, 0, 80}, kLongWalk), &wraith);
    EXPECT_NEAR(wraith.GetPosition().x, 50, 0.1) << "it must not hover where its last life did";
    EXPECT_TRUE(wraith.Object().GetBelow<Collider>()->IsEnabled());
}

TEST_F(LargeEnemyTest, AFlyerLandsToFireAndFallsWhenShotDown) {
    AttackableLargeEnemy& seraph = Spawn("ZovovSeraph", {0, 12, 120}, kLongWalk);
    const int& shots = CountShots(seraph, "Cannon");
    Order(seraph, "PrimaryWeapon 1");
    ASSERT_TRUE(PlayUntil([&] { return shots > 0; }));
    EXPECT_NEAR(seraph.GetPosition().y, 0, 0.5);
    Play(6);
    EXPECT_NEAR(seraph.GetPosition().y, 12, 0.3);
    Shoot(seraph, 1e6f);
    Play(2);
    EXPECT_NEAR(seraph.GetPosition().y, 0, 0.5);
}

TEST_F(LargeEnemyTest, AFlyerShotDownInAPauseDoesNotSetOffWhenThatEnds) {
    AttackableLargeEnemy& seraph = Spawn("ZovovSeraph", {0, 12, 120}, kLongWalk);
    Order(seraph, "Pause 3");
    Play(2.8f);
    const float hung = seraph.GetPosition().z;
    Shoot(seraph, 1e6f);
    Play(2);
    EXPECT_NEAR(seraph.GetPosition().z, hung, 0.1);
}

TEST_F(LargeEnemyTest, ABomberDropsWhatItCarriesWhenItIsInPosition) {
    struct Row {
        const char* what;
        Vec3 place;
        int bombs;
    };
    SetHitPoints(Walker(), 1e6f);
    for (const Row& row :
         {Row{"in position", {0, 10, 40}, 4}, Row{"too low", {0, 0, 40}, 0}, Row{"too far", {0, 10, 70}, 0},
          Row{"too near", {0, 10, 7}, 0}, Row{"heading past", {30, 10, 30}, 0}}) {
        AttackableLargeEnemy& bomber = Spawn("UlvekSkyhook", row.place);
        bomber.Object().Get<BehaviourHandlerWaypointMovement>()->SetCurrentSpeedMultiplier(0);
        const int& dropped = CountShots(bomber, "BombRack");
        Order(bomber, "SecondaryWeapon -1");
        Play(25);
        EXPECT_EQ(dropped, row.bombs) << row.what;
        EXPECT_EQ(bomber.Object().FindDescendant("BombR2")->IsActive(), row.bombs == 0) << row.what;
        bomber.DespawnNow();
    }
}

TEST_F(LargeEnemyTest, TheColossusGrowsItsSkullBackAndTheHeraldShowsItsRune) {
    AttackableLargeEnemy &colossus = Spawn("ZovovColossus"), &herald = Spawn("ZovovHerald", {5, 0, 70});
    const SceneObject &skull = *colossus.Object().FindDescendant("Skull"),
                      &rune = *herald.Object().FindDescendant("Sign");
    Order(colossus, "PrimaryWeapon 1");
    Order(herald, "PrimaryWeapon 1");
    EXPECT_FALSE(rune.IsActive());
    EXPECT_TRUE(PlayUntil([&] { return rune.IsActive(); }));
    EXPECT_TRUE(PlayUntil([&] { return !skull.IsActive(); }));
    Play(3);
    EXPECT_FALSE(rune.IsActive());
    EXPECT_TRUE(skull.IsActive());
    EXPECT_NEAR(skull.LocalPosition().z, 0.6, 0.03);
    EXPECT_TRUE(Hears("Bubbles"));
    colossus.DespawnNow();
    EXPECT_FALSE(Hears("Bubbles"));
}

TEST_F(LargeEnemyTest, AKnightTurnsItsBodyToShootAndCeasesFireInADuel) {
    AttackableLargeEnemy& knight = Spawn("ZovovKnight", {40, 0, 40});
    const int& shots = CountShots(knight, "Gun");
    Order(knight, "SecondaryWeapon -1");
    Play(4);
    const Vec3 facing = Math::ProjectOnPlane(knight.Object().FindDescendant("Torso")->Forward(), Math::kUp);
    EXPECT_LT(Math::Angle(facing, Walker().GetPosition() - knight.GetPosition()), 8);
    EXPECT_FALSE(knight.Object().FindDescendant("Drawn")->IsActive());

    Begin(knight);
    Play(1);
    const int before = shots;
    Play(5);
    EXPECT_GT(before, 0);
    EXPECT_EQ(shots, before);
    EXPECT_TRUE(knight.Object().FindDescendant("Drawn")->IsActive());
}

TEST_F(LargeEnemyTest, ADuelBreaksOffWhateverItsOpponentHasBegunToFire) {
    SetHitPoints(Walker(), 1e6f);
    for (const char* kind : kKinds) {
        AttackableLargeEnemy& unit = Spawn(kind, {0, 10, 40});  // high enough to drop bombs
        const auto weapons = unit.Object().GetAllBelow<NPCWeapon>();
        for (const char* order : {"PrimaryWeapon -1", "SecondaryWeapon -1", "TertiaryWeapon -1"}) Order(unit, order);
        ASSERT_TRUE(PlayUntil([&] { return std::ranges::all_of(weapons, &NPCWeapon::IsActive); })) << kind;

        Begin(unit);
        int shots = 0;
        std::vector<Subscription> counting;
        for (NPCWeapon* weapon : weapons) counting.push_back(weapon->OnShoot.Listen([&] { ++shots; }));
        Play(6);
        EXPECT_EQ(shots, 0) << kind;
        unit.DespawnNow();
        Step();
    }
}

TEST_F(LargeEnemyTest, ACarrierLetsItsTroopsOutOrTakesThemWithIt) {
    for (const bool shotFirst : {false, true}) {
        const std::string squad = fmt::format("Squad{}", shotFirst);
        world.Load(fmt::format(R"(<object name="{0}" position="0 0 70">
            <Spawner units="3 UlvekGrunt" m_sUnitID="{0}" path="0 0 0, 0 0 20"/></object>)",
                               squad));
        AttackableLargeEnemy& carrier = Spawn("UlvekStronghold", {0, 0, 60}, kLongWalk);
        WaypointCommand unload(EWPCommand::SpawnUnits, 0);
        unload.oCommandObjParam = &world.Find(squad);
        carrier.ProcessCommand(unload);
        Play(0.5f);
        if (shotFirst) Shoot(carrier, 1e6f);
        Play(7);

        const auto troops = AttackableObjectManager::GetActiveObjectsWithID(squad);
        ASSERT_EQ(troops.size(), shotFirst ? 0u : 3u);
        for (const AttackableObject* soldier : troops) {
            EXPECT_NEAR(soldier->GetPosition().y, 0, 0.3);
            EXPECT_GT(soldier->GetPosition().z, 68);
        }
        EXPECT_TRUE(shotFirst || carrier.GetPosition().z < 55) << "it walks on";
    }
}

TEST_F(LargeEnemyTest, AGunOnABodyPartCanBeShotOffOnceTheLevelAllowsIt) {
    world.AddFile("templates/test/Turreted.template", R"(<template src="Templates/Spawnables/UlvekWalker">
        <BehaviourHandlerDestructibleWeapon WeaponType="Secondary" m_bodyPart="Pod" m_genericWeapon=".:BehaviourHandlerNPCKnightGun"/>
        <object name="Pod"><AttackableDestructibleBodyPart m_destructibleGenericWeapon=".."/></object>
        </template>)");
    for (int life = 0; life < 2; ++life) {
        AttackableLargeEnemy& unit = Spawn("test/Turreted");
        auto& pod = *unit.Object().FindChild("Pod")->Get<AttackableDestructibleBodyPart>();
        const int& shots = CountShots(unit, "Gun");
        Order(unit, "SecondaryWeapon -1");
        for (const int part : {2, 1}) {
            WaypointCommand expose(EWPCommand::ToggleDestructibleBodyPart, part);
            expose.bCommandObjParam = true;
            unit.ProcessCommand(expose);
            Play(2);
            Shoot(pod, 100);
            EXPECT_EQ(pod.IsDestroyed(), part == 1);
        }
        Play(1);
        const int before = shots;
        Play(5);
        EXPECT_GT(before, 0);
        EXPECT_EQ(shots, before);
        unit.DespawnNow();
    }
}

class LauncherTest : public LargeEnemyTest {
protected:
    LauncherTest() {
        world.AddFile("templates/test/Hunter.template", R"(<template src="Templates/Spawnables/UlvekGunwalker">
            <change path="Hips/Torso/Rack"><NPCMissileLauncher m_unitIDLock="Convoy" m_maxCharges="6" m_burstCoolDownTime="0.1"/></change>
            </template>)");
    }
    AttackableLargeEnemy& SpawnHunter() { return Spawn("test/Hunter", {0, 0, 70}); }
    Dummy& AddFriend(Vec3 position, float hitPoints, std::string id = "Convoy") {
        Dummy& unit = AddDummy(position, hitPoints);
        unit.Object().SetLayer(*Layers::Find("Hitbox - FriendlyVehicle"));
        unit.Friendly = true, unit.Faction = FactionType::Duskwarden, unit.UnitID = std::move(id);
        return unit;
    }
};

TEST_F(LauncherTest, ItSharesItsMissilesAmongTheUnitsOfItsIDThatAreOnScreen) {
    AttackableLargeEnemy& hunter = SpawnHunter();
    const Dummy &weak = AddFriend({-14, 0, 40}, 30), &strong = AddFriend({14, 0, 40}, 1000),
                &other = AddFriend({30, 0, 70}, 1000, "Other"), &unseen = AddFriend({0, 0, -200}, 1000);
    Order(hunter, "SecondaryWeapon 1");
    Play(8);
    EXPECT_EQ(weak.hits.size(), 2u) << "as many as kill it";
    EXPECT_EQ(strong.hits.size(), 3u) << "at most half of all, though both have the same name";
    EXPECT_EQ(other.hits.size() + unseen.hits.size(), 0u);
}

TEST_F(LauncherTest, ItFallsSilentWithItsPartOrItsOwnerAndInADuel) {
    const Dummy& target = AddFriend({14, 0, 40}, 1e6f);
    for (const std::string_view end : {"part", "owner", "duel", "part"}) {
        AttackableLargeEnemy& hunter = SpawnHunter();
        const SceneObject& rack = *hunter.Object().FindDescendant("Rack");
        const size_t before = target.hits.size();
        Order(hunter, "SecondaryWeapon -1");
        ASSERT_TRUE(PlayUntil([&] { return target.hits.size() > before + 3; }));
        if (end == "duel") {
            Begin(hunter);
        } else {
            Shoot(end == "part" ? *rack.Get<AttackableObject>() : hunter, 1e6f);
        }
        if (end == "part") Order(hunter, "SecondaryWeapon -1");
        for (int frame = 0; frame < 60; ++frame) {
            Step();
            ASSERT_EQ(rack.Get<NPCMissileLauncher>()->GetState(), NPCMissileLauncher::State::Recentering) << end;
        }
        hunter.DespawnNow();
        Play(3);
    }
}

}  // namespace large_enemy_test
