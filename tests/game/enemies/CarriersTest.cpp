#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "tests/support/UnitField.h"

namespace carriers_test {
namespace {

std::string Squad(std::string_view name, int size) {
    return fmt::format(
        R"(<object name="{}" position="0 0 30"><Spawner units="{} UlvekGrunt" m_sUnitID="Squad" path="0 0 0, 0 0 20"/></object>)",
        name, size);
}

UnitRoute Delivering(std::string passengers = Squad("Load", 4)) {
    return {
        .waypoints =
            R"(<point at="0 0 0"/><point at="0 0 15"><command do="SpawnUnits" oCommandObjParam="Load"/></point><point at="0 0 300"/>)",
        .position = "30 0 90",
        .children = std::move(passengers)};
}

BehaviourHandlerSpawnUnits& HoldOf(AttackableObject& carrier) {
    return *carrier.Object().Get<BehaviourHandlerSpawnUnits>();
}
AttackableObjectManager::Units Passengers() { return AttackableObjectManager::GetActiveObjectsWithID("Squad"); }

TEST(Carriers, HaltLetTheirPassengersOutAndDriveOn) {
    for (const auto& [kind, seenOnTheWay] : {std::pair{"ZovovCarrier", 0}, {"UlvekHauler", 4}}) {
        SCOPED_TRACE(kind);
        UnitField field;
        auto& carrier = field.Spawn(kind, Delivering());
        const auto& engine = *carrier.Object().Get<BehaviourHandlerWaypointMovement>();
        EXPECT_EQ(HoldOf(carrier).GetFirstSpawnerUnitID(), "Squad");
        field.Play(1);
        EXPECT_GT(carrier.m_fActiveArmorBuffFactor, 1);
        EXPECT_EQ(Passengers().size(), seenOnTheWay);
        for (const AttackableObject* rider : Passengers()) {
            EXPECT_LT(glm::distance(rider->GetPosition(), carrier.GetPosition()), 6);
            EXPECT_EQ(rider->m_fActiveArmorBuffFactor, 4);
        }

        ASSERT_TRUE(field.PlayUntil([&] { return HoldOf(carrier).HasFinishedSpawning(); }));
        EXPECT_EQ(engine.CurrentSpeedMultiplier(), 0);
        field.Play(2.9f);
        EXPECT_EQ(engine.CurrentSpeedMultiplier(), 0);
        EXPECT_EQ(carrier.m_fActiveArmorBuffFactor, 1);
        ASSERT_EQ(Passengers().size(), 4);
        for (const AttackableObject* soldier : Passengers()) {
            EXPECT_NEAR(soldier->GetPosition().y, 0, 0.2f);
            EXPECT_EQ(soldier->m_fActiveArmorBuffFactor, 1);
        }
        field.Play(2);
        EXPECT_EQ(engine.CurrentSpeedMultiplier(), 1);
    }
}

TEST(Carriers, TakeOnlyThoseWithThemWhoAreStillOnBoard) {
    for (const bool unloaded : {false, true}) {
        UnitField field;
        auto& carrier = field.Spawn("ZovovCarrier", Delivering());
        ASSERT_TRUE(field.PlayUntil(
            [&] { return unloaded ? HoldOf(carrier).HasFinishedSpawning() : Passengers().size() == 4; }));
        field.Hit(carrier, AttackType::BattleCannon);  // its blast spares Ulveks
        EXPECT_EQ(Passengers().size(), unloaded ? 4 : 0);
    }
}

TEST(Carriers, AreWorthMoreOnlyWithPassengersOnBoard) {
    for (const auto& [way, unloaded, bonus] :
         {std::tuple{Delivering(), false, true}, {Delivering(), true, false}, {UnitRoute(), false, false}}) {
        UnitField field;
        auto& carrier = field.Spawn("ZovovCarrier", way);
        if (unloaded) {
            ASSERT_TRUE(field.PlayUntil([&] { return HoldOf(carrier).HasFinishedSpawning(); }));
        }
        carrier.SetTimeAlive(100);  // or a swift death would be announced too
        field.Hit(carrier, AttackType::BattleCannon);
        EXPECT_EQ(ScoreData::GetInstance().GetCurrentScoreEventPopup() != nullptr, bonus);
    }
}

TEST(Carriers, OneThatLeavesTheFieldTakesItsRidersAlong) {
    UnitField field;
    auto& carrier = field.Spawn("UlvekHauler", Delivering());
    ASSERT_TRUE(field.PlayUntil([&] { return Passengers().size() == 4; }));
    carrier.DespawnNow();
    field.Step();
    EXPECT_TRUE(Passengers().empty());
}

TEST(Carriers, ThoseAboutToJumpOffAWreckDoNotRideInItsNextLife) {
    UnitField field;
    auto& carrier = field.Spawn("UlvekHauler", Delivering());
    ASSERT_TRUE(field.PlayUntil([&] { return HoldOf(carrier).HasFinishedSpawning(); }));
    const Vec3 wreck = carrier.GetPosition();
    field.Hit(carrier, AttackType::BattleCannon);
    field.Step();
    ASSERT_EQ(&field.Spawn("UlvekHauler", {.position = "-100 0 90"}), &carrier);
    field.Play(2);
    ASSERT_EQ(Passengers().size(), 4);
    for (const AttackableObject* soldier : Passengers()) EXPECT_LT(glm::distance(soldier->GetPosition(), wreck), 20);
}

TEST(Carriers, GiveTheirPlacesToTheSpawnersOfASequenceInTurn) {
    const std::string sequence = fmt::format(R"(<object name="Load">
        <SpawnSequencer><event Spawner="A"/><event/><event Spawner="Inner"/></SpawnSequencer>
        <object name="Inner"><SpawnSequencer><event Spawner="../B"/><event Spawner="../C"/></SpawnSequencer></object>{}{}{}</object>)",
                                             Squad("A", 1), Squad("B", 1), Squad("C", 1));
    UnitField field;
    auto& carrier = field.Spawn("UlvekHauler", Delivering(sequence));
    field.Play(0.5f);
    EXPECT_EQ(Passengers().size(), 3);
    for (const auto& [name, place] : {std::pair{"Load/A", 0}, {"Load/B", 1}, {"Load/C", 0}})
        EXPECT_EQ(
            field.LastSpawner().Object().FindChild(name)->Get<Spawner>()->m_cCustomSpawnLocation,
            BehaviourHandlerSpawnUnits::GetCustomSpawnLocationDataByID(HoldOf(carrier).m_aCustomSpawnLocData, place));
    field.Hit(carrier, AttackType::BattleCannon);
    EXPECT_TRUE(Passengers().empty());
}

TEST(Carriers, BearHavingNoEngineNoPlacesAndNoPassengers) {
    UnitField field;
    auto& box =
        field.SpawnRig(R"(<BehaviourHandlerSpawnUnits CloseAudioID="Vehicles_Slam" CloseTimer="1"/>)", Delivering());
    box.ProcessCommand(field.LastSpawner().GetWayPoint(1)->lWaypointCommand.front());
    field.Play(0.9f);
    EXPECT_EQ(Passengers().size(), 4);
    EXPECT_EQ(field.CountSounds("Slam"), 0);
    field.Play(0.4f);
    EXPECT_EQ(field.CountSounds("Slam"), 1);

    auto& empty = field.Spawn("UlvekHauler");
    EXPECT_EQ(empty.m_fActiveArmorBuffFactor, 1);
    EXPECT_EQ(HoldOf(empty).GetFirstSpawnerUnitID(), "");
    field.Hit(empty, AttackType::BattleCannon);
}

}  // namespace
}  // namespace carriers_test
