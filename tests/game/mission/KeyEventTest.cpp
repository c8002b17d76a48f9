/*
 * Checks how a listener box in the scene tells its subscribers about key events while the knight
 * walks in and out of it, and how a list of subscriptions is stored. The fixture builds two boxes
 * and one soldier, and each subscription writes its calls into one shared list. A test subscribes,
 * changes the soldier or the knight's place, and lets CallsWithKnightAt step the world and hand
 * over the calls made since the last time. The last test needs no mission: it sends a list through
 * reading, sorting and writing.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/data/FieldReader.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventObject.h"
#include "game/mission/scripting/KeyEventSub.h"
#include "tests/support/MissionWorld.h"

namespace key_event_test {
namespace {

using Calls = std::vector<std::string>;

// Two boxes ahead of the knight, which both wait for the end of one soldier.
struct KeyEvents : testing::Test {
    static std::string Box(const std::string& name, const std::string& z) {
        return R"(<object name=")" + name + R"(" position="0 0 )" + z + R"("><KeyEventListener size="20">
            <KeyEvent_UnitDestroyed m_RefID="Dead" m_UnitID="UlvekGrunt"/>
            <KeyEvent_UnitHealthUnder m_RefID="Hurt" m_UnitID="UlvekGrunt" m_healthPercentage="0.5"/></KeyEventListener></object>)";
    }

    KeyEvents() {
        mission.Start({.objects = Box("Near", "30") + Box("Far", "60")});
        soldier = &mission.Spawn("UlvekGrunt", {0, 0, 120});
    }

    void Subscribe(const std::string& box, const std::string& event, std::string refID = {}) {
        KeyEventSub_Cue sub;
        sub.SetEventID(event);
        const auto note = [this](std::string call) {
            // The inner lambda keeps its own copy of the text, because the listener calls it long
            // after Subscribe has returned. The two notes differ in their text alone, so a test
            // can tell an event ("Near.Hurt") from the default answer ("Near default").
            return KeyEventListener::OnNotify(
                [this, call](SceneObject*, const std::string&) { calls.push_back(call); });
        };
        Listener(box).Subscribe(sub, note(box + "." + event), note(box + " default"), refID);
    }

    // Must be given the ID of a living listener, since the pointer is followed unchecked. A test
    // that expects none asks the manager itself.
    KeyEventListener& Listener(const std::string& box) { return *KeyEventManager::GetInstance().GetListenerByID(box); }

    Calls CallsWithKnightAt(float z) {
        mission.MoveKnight({0, 0, z});
        mission.Step(2);
        // Handing the list over also empties it, so a call that came twice would show up in the
        // next expectation.
        return std::exchange(calls, {});
    }

    // Declared before the mission and so destroyed after it: a note that fires while the mission
    // is taken down still finds its list.
    Calls calls;
    MissionWorld mission;
    AttackableObject* soldier;
};

TEST_F(KeyEvents, EachSubscriberIsCalledOnceAndOnlyInsideTheBox) {
    Subscribe("Near", "Hurt");
    Subscribe("Near", "Dead");
    // 0.4 of the initial health lies under the 0.5 that "Hurt" asks for, while "Dead" stays unmet
    // because the soldier lives.
    soldier->m_fCurrentHP = soldier->GetInitialHP() * 0.4f;
    EXPECT_EQ(CallsWithKnightAt(10), Calls());
    EXPECT_EQ(CallsWithKnightAt(30), Calls{"Near.Hurt"});

    Subscribe("Near", "Hurt");
    EXPECT_EQ(CallsWithKnightAt(30), Calls{"Near default"}) << "it came after its event";
    // The subscription to "Dead" is still open here. Leaving the box answers it with the default,
    // once.
    EXPECT_EQ(CallsWithKnightAt(60), Calls{"Near default"}) << "the knight left before the soldier fell";

    Subscribe("Near", "Dead");
    EXPECT_EQ(CallsWithKnightAt(60), Calls{"Near default"}) << "the visit is over";
    // The default has already used up the last subscription, so the death itself has nobody left
    // to tell.
    mission.Kill("UlvekGrunt");
    EXPECT_EQ(CallsWithKnightAt(30), Calls());
}

TEST_F(KeyEvents, AQueuedRemovalWaitsForTheNextNotice) {
    Subscribe("Near", "Hurt", "One");
    Subscribe("Near", "Dead", "One");
    // Both removals are queued before anything is met. The notice of "Hurt" still reaches its
    // subscriber, and by the time of "Dead" the queue has taken effect.
    Listener("Near").MarkUnsubscribe("Hurt", "One", "Near");
    Listener("Near").MarkUnsubscribe("Dead", "One", "Near");
    soldier->m_fCurrentHP = soldier->GetInitialHP() * 0.4f;
    EXPECT_EQ(CallsWithKnightAt(30), Calls{"Near.Hurt"});
    mission.Kill("UlvekGrunt");
    EXPECT_EQ(CallsWithKnightAt(30), Calls());
}

TEST_F(KeyEvents, ADestroyedListenerCallsNobodyAndLeavesItsIDToASuccessor) {
    Subscribe("Near", "Dead");
    CallsWithKnightAt(30);
    // The knight stands in the box with "Dead" still open. Destroying the listener must drop that
    // subscription without even a default call, also when the knight moves on.
    Listener("Near").Object().DestroyNow();
    const KeyEventManager& manager = KeyEventManager::GetInstance();
    EXPECT_FALSE(manager.GetActiveListener() || manager.GetListenerByID("Near"));
    EXPECT_EQ(CallsWithKnightAt(60), Calls());

    KeyEventListener& old = Listener("Far");
    // For a moment two listeners bear the ID "Far". The end of the older one must not take the
    // entry of the newer with it.
    const SceneObject& successor = mission.Load(Box("Far", "90"));
    old.Object().DestroyNow();
    EXPECT_EQ(manager.GetListenerByID("Far"), successor.Get<KeyEventListener>());
}

TEST_F(KeyEvents, SceneryKillsAfterItsDelayAndReportsATextThatDoesNotParse) {
    auto& trap = *mission
                      .Load(R"(<object name="Trap"><KeyEventObject listener="Near">
        <KeyEventSub_Cue m_EventID="Hurt" m_FunctionName="KillUnit" m_Data="UlvekGrunt,2,0.5"/></KeyEventObject></object>)")
                      .Get<KeyEventObject>();
    // Each text fails in another way: a second part that is no number, one that is refused, and a
    // delay that cannot be read.
    for (const char* text : {"UlvekGrunt,x", "UlvekGrunt,99", "UlvekGrunt,2,soon"}) {
        trap.KillUnit(text);
        EXPECT_EQ(mission.TakeErrors().size(), 1) << text;
    }
    soldier->m_fCurrentHP = soldier->GetInitialHP() * 0.4f;
    CallsWithKnightAt(30);
    // The delay is 0.5 seconds: after 0.3 the soldier must still live, and after 0.6 it must be
    // gone.
    mission.Play(0.3f);
    EXPECT_FALSE(soldier->IsDead());
    mission.Play(0.3f);
    EXPECT_TRUE(mission.Units("UlvekGrunt").empty());
}

TEST_F(KeyEvents, WhatSomebodyWaitsForButIsNotThereIsReported) {
    // The first address misspells the listener, the second the event, and the third names no
    // event.
    for (const char* address : {"Nera.Dead", "Near.Ded", "Near."}) {
        mission.Load(fmt::format(R"(<object name="Lamp"><LevelActionSequencer on="{}"/></object>)", address));
        mission.Step();
        EXPECT_EQ(mission.TakeErrors().size(), 1) << address;
    }
}

TEST_F(KeyEvents, SceneryReportsAHandlerThatItDoesNotHave) {
    const SceneObject& gate = mission.Load(R"(<object name="Gate"><KeyEventObject listener="Near">
        <KeyEventSub_Cue m_EventID="Dead" m_FunctionName="Dance"/>
        <KeyEventSub_Cue m_EventID="Dead" m_FunctionName="SwitchOff"/></KeyEventObject></object>)");
    // The unknown "Dance" costs one error, and "SwitchOff" on the same event must still be
    // subscribed, as the end of the test shows.
    CallsWithKnightAt(30);
    EXPECT_EQ(mission.TakeErrors().size(), 1);
    EXPECT_TRUE(gate.IsActive());
    mission.Kill("UlvekGrunt");
    CallsWithKnightAt(30);
    EXPECT_FALSE(gate.IsActive());
}

TEST(KeyEventSubList, KeepsAKindApartFromItsBaseInTheStoredForm) {
    TestWorld world;
    KeyEventSubList subs;
    const auto file = XmlFile::Parse("list", R"(<list><KeyEventSub_Player m_EventID="A"/>
        <KeyEventSub_Command m_EventID="B"/><KeyEventSub_Player m_EventID="C"/></list>)");
    FieldReader(*file).Read(file->Root(), subs);
    // Sorts the entries into one list for each kind, which is what WriteFields then stores. A and
    // C go to one list and B to the other, yet the order ABC must survive in the list itself.
    subs.OnBeforeSerialize();
    pugi::xml_document stored;
    WriteFields(stored.append_child("list"), &subs, ClassOf<KeyEventSubList>());
    EXPECT_EQ(stored.select_nodes("list/m_KeyEventSubs_Player/*").size(), 2);
    EXPECT_EQ(stored.select_nodes("list/m_KeyEventSubs_Command/*").size(), 1);

    std::string order;
    for (const auto& sub : subs.GetKeyEventSubs()) order += sub->GetEventID();
    EXPECT_EQ(order, "ABC");
}

}  // namespace
}  // namespace key_event_test
