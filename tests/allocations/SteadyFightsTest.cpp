#include "tests/support/SteadyFights.h"

#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "game/combat/FightSupplies.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/large/Wreckage.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsData.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/BusyMap.h"

// A program of its own, because it replaces `new`: the other tests keep the sanitizer's checks of it.
// To see who allocates, break on `operator new` once the fight is in full swing.

namespace steady_fights_test {
namespace {

template <class Fight>
long AllocationsInFullSwing(Fight&& fight, int frameRate) {
    constexpr int kSecondsCounted = 10;
    const auto play = [&](int seconds) {
        return Allocations::During([&] {
            for (int frames = seconds * frameRate; frames > 0; --frames) fight.Step();
        });
    };
    EXPECT_GT(Allocations::Count(), 0) << "nothing is being counted";
    play(kSecondsToFullSwing);
    return play(kSecondsCounted);
}

TEST(NothingIsAllocated, ByShotsAndHits) { EXPECT_EQ(AllocationsInFullSwing(Battlefield(60), 60), 0); }
TEST(NothingIsAllocated, ByMarchingSoldiers) { EXPECT_EQ(AllocationsInFullSwing(MarchingHost(), 30), 0); }
TEST(NothingIsAllocated, ByAWholeFight) { EXPECT_EQ(AllocationsInFullSwing(WholeFight(), 30), 0); }

TEST(NothingIsAllocated, ByAGiantThatFliesApart) {
    UnitField field(30);
    const AttackableObject& giant = field.Spawn("ZovovColossus", {.position = "0 0 60"});
    FightSupplies().MakeAll();
    field.Play(1);
    Physics::Raycast({giant.GetCentre(), -Math::kUp});  // the first ray of a run makes room for all others
    const SceneObject& source = *Template::Find("large/Wreckage");
    const long count = Allocations::During([&] {
        SceneObject& wreck = *Effects::Spawn(&source, giant.GetPosition());
        wreck.Get<Wreckage>()->TakeApart(giant.Object());
        for (int frame = 0; frame < 300 && wreck.IsActive(); ++frame) field.Step();
    });
    EXPECT_EQ(count, 0);
}

TEST(NothingIsAllocated, ByABusyHUD) {
    HUDInAFight hud(true);
    for (int round = 0; round < 5; ++round) {
        hud.Refill();
        const long count = Allocations::During([&] { hud.mission.Step(HUDInAFight::kFramesOfANumber); });
        EXPECT_TRUE(round == 0 || count == 0) << count << " in round " << round;
    }
}

TEST(NothingIsAllocated, ByTheCampaignMapAtRest) {
    BusyMap map;
    map.world.Play(15);  // through every flicker
    EXPECT_EQ(Allocations::During([&] { map.world.Play(0.9f); }), 0);
}

TEST(NothingIsAllocated, ByQuestsAtRest) {
    TestWorld world;
    GameData& data = GameData::GetInstance();
    GameDataUnlocking::UnlockMissionsInOrder(6, true);
    data.GetPlayerData().SetCurrentLevel(20);
    data.GetPlayerData().AddVIPTokens(1);
    QuestSystem& quests = data.GetQuestSystem();
    quests.Process();
    EXPECT_EQ(quests.GetNumActiveQuests(), 4);
    for (const auto& definition : QuestsData::Get().QuestDefs) {
        for (const auto& slot : quests.GetQuestSlots())
            if (definition->IsQuestValidForSlot(slot->GetQuestSlotType()))
                slot->TakeQuest(definition->Instantiate(slot->GetQuestSlotType()));
        quests.Process();  // one that is done already is announced
        EXPECT_EQ(Allocations::During([&] { quests.Process(); }), 0) << definition->GetQuestDefID();
    }
}

}  // namespace
}  // namespace steady_fights_test
