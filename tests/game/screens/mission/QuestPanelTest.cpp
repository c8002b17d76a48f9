#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/QuestSystem.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct SampleQuest final : QuestTypeKill {
    std::string GetFormattedDescription() const override { return "Destroy a tank"; }
    std::string GetFormattedProgress() const override { return "2/5"; }
    float GetProgressBarValue() const override { return 0.4f; }
    bool IsRequiresInternetConnection() const override { return true; }
};

struct QuestPanels : TestGame {
    QuestPanels() {
        world.Load(R"(<template src="briefing/QuestPanel"/>)");
        slot->m_usesTimer = true;
        slot->m_expiryTime = DateTime::UtcNow().AddHours(3);
    }
    void Show() {
        world.Get<UIQuestPanel>("Quest").Init(slot);
        world.Step();
    }
    bool IsShown(std::string_view path) const { return world.Find(path).IsActiveInHierarchy(); }

    std::shared_ptr<QuestSlot> slot = std::make_shared<QuestSlot>();
};

TEST_F(QuestPanels, ALockedOrEmptySlotSaysWhenThereWillBeAQuest) {
    slot->m_unlockLevel = 30;
    Show();
    EXPECT_EQ(world.Get<TextLabel>("Empty/Info").Text(), "Opens at level 30.");
    slot->m_unlockLevel = 1;
    Show();
    EXPECT_TRUE(world.Get<TextLabel>("Empty/Info").Text().starts_with("The next task comes in "));
    EXPECT_FALSE(IsShown("Task"));
    EXPECT_FALSE(IsShown("Collect"));
}

TEST_F(QuestPanels, ACompletedQuestStopsItsClockAndIsCollectedOnce) {
    slot->m_activeQuest = std::make_shared<SampleQuest>();
    slot->m_reward = std::make_shared<RewardInstance>("Quest_Daily", 0, 1, 1);
    Show();
    EXPECT_TRUE(IsShown("Task/Timer"));
    EXPECT_FALSE(IsShown("Collect"));
    slot->m_completed = true;
    Show();
    EXPECT_FALSE(IsShown("Task/Timer"));
    EXPECT_TRUE(IsShown("Collect"));

    const int waiting = Hub().GetRewardSystem().GetNumPendingRewards();
    world.Get<UIQuestPanel>("Quest").CollectReward();
    world.Get<UIQuestPanel>("Quest").CollectReward();
    EXPECT_EQ(Hub().GetRewardSystem().GetNumPendingRewards(), waiting + 1);
    world.Step();
    EXPECT_TRUE(IsShown("Empty"));
}

TEST_F(QuestPanels, TheBadgeCountsWhatCanBeCollectedOrElseWhatIsToDo) {
    world.Load(
        R"(<template src="ui/Button" name="Quests"><template src="ui/Notifier"><UINavButtonNotifier m_button=".."/></template>
                    <UIQuestButtonCounter m_notifier="Notifier"/></template>)");
    const auto badge = [&](std::initializer_list<bool> completed) -> std::string {
        auto& slots = Hub().GetQuestSystem().GetSlots();
        slots.clear();
        for (bool done : completed) {
            slots.push_back(std::make_shared<QuestSlot>());
            slots.back()->m_activeQuest = std::make_shared<SampleQuest>();
            slots.back()->m_completed = done;
        }
        world.Step(2);
        return IsShown("Notifier/Badge") ? world.Get<TextLabel>("Notifier/Badge/Count").Text() : "none";
    };
    EXPECT_EQ(badge({}), "none");
    EXPECT_EQ(badge({true, false, true}), "2");
    EXPECT_EQ(badge({false}), "1");
    EXPECT_EQ(badge({}), "none");
}

}  // namespace
