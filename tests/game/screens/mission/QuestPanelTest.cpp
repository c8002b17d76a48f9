#include "engine/platform/Device.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct QuestPanels : TestGame {
    QuestPanels() {
        Reach("RS04");
        Profile().SetCurrentLevel(5);
        world.Load(R"(<template src="briefing/QuestPanel"/>)");
    }
    static std::shared_ptr<QuestSlot> Daily() { return Hub().GetQuestSystem().GetQuestSlots().at(1); }
    static void Finish(QuestSlot& slot) {
        slot.CheatSkip();
        slot.CheckForCompletion();
    }
    void Show() {
        world.Get<UIQuestPanel>("Quest").Init(Daily());
        world.Step();
    }
    bool IsShown(std::string_view path) const { return world.Find(path).IsActiveInHierarchy(); }
};

TEST_F(QuestPanels, ALockedOrEmptySlotSaysWhenThereWillBeAQuest) {
    Profile().SetCurrentLevel(1);
    Show();
    EXPECT_EQ(world.Get<TextLabel>("Empty/Info").Text(), "Opens at level 5.");
    Profile().SetCurrentLevel(5);
    Daily()->CreateQuest();
    Finish(*Daily());
    Daily()->CollectReward();
    Show();
    EXPECT_TRUE(world.Get<TextLabel>("Empty/Info").Text().starts_with("The next quest comes in "));
    EXPECT_FALSE(IsShown("Task"));
    EXPECT_FALSE(IsShown("Collect"));
}

TEST_F(QuestPanels, ACompletedQuestStopsItsClockAndIsCollectedOnce) {
    Daily()->CreateQuest();
    Show();
    EXPECT_TRUE(IsShown("Task/Timer"));
    EXPECT_FALSE(IsShown("Collect"));
    Finish(*Daily());
    Show();
    EXPECT_FALSE(IsShown("Task/Timer"));
    EXPECT_TRUE(IsShown("Collect"));

    const auto received = [] {
        return Hub().GetRewardSystem().GetNumPendingRewards() + Hub().GetInventory().GetNumCrates();
    };
    const int before = received();
    world.Get<UIQuestPanel>("Quest").CollectReward();
    world.Get<UIQuestPanel>("Quest").CollectReward();
    EXPECT_EQ(received(), before + 1);
    world.Step();
    EXPECT_TRUE(IsShown("Empty"));
}

TEST_F(QuestPanels, TheWayToAnEventFollowsTheConnection) {
    const auto leadsOn = [&](bool connected) {
        Device::Facts().networkReachable = connected;
        world.Play(2);
        return world.Get<UINavButton>("GoTo").IsInteractable();
    };
    for (const char* quest : {"weekly_events", "weekly_event_prize"}) {
        SCOPED_TRACE(quest);
        PlayLines(std::string("set quest ") + quest);
        world.Get<UIQuestPanel>("Quest").Init(Hub().GetQuestSystem().GetQuestSlots().at(2));
        EXPECT_TRUE(leadsOn(true));
        EXPECT_FALSE(leadsOn(false));
        PointerEvent press;
        world.Get<UINavButton>("GoTo").OnPointerDown(press);
        EXPECT_TRUE(world.Find("GoTo/Tip").IsActive()) << "which says why";
        world.Find("GoTo/Tip").SetActive(false);
        EXPECT_TRUE(leadsOn(true));
    }
}

TEST_F(QuestPanels, TheBadgeCountsWhatCanBeCollectedOrElseWhatIsToDo) {
    world.Load(
        R"(<template src="ui/Button" name="Quests"><template src="ui/Notifier"><UINavButtonNotifier m_button=".."/></template>
                    <UIQuestButtonCounter m_notifier="Notifier"/></template>)");
    const auto badge = [&]() -> std::string {
        Hub().GetQuestSystem().Process();
        world.Step(2);
        return IsShown("Notifier/Badge") ? world.Get<TextLabel>("Notifier/Badge/Count").Text() : "none";
    };
    const auto& slots = Hub().GetQuestSystem().GetQuestSlots();
    EXPECT_EQ(badge(), "2") << "the progress quest and today's";
    slots[0]->CheatSkip();
    EXPECT_EQ(badge(), "1");
    slots[1]->CheatSkip();
    EXPECT_EQ(badge(), "2");
    slots[1]->CollectReward();
    EXPECT_EQ(badge(), "1");
}

}  // namespace
