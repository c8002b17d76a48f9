#include <gmock/gmock.h>

#include <algorithm>

#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace everyone_hears_test {

// What the player does is told to several parts of the game, each of which keeps a count of its own.
struct EveryoneHears : TestGame {
    EveryoneHears() {
        PlayLines(
            "set player past HB02 \n scene Preloader \n wait screen Home within 60 \n promote player to 20 \n rate 30");
    }

    static Achievement& Earned(std::string_view id) { return *AchievementManager::GetInstance().GetAchievement(id); }
    static int Count(std::string_view achievement) {
        return dynamic_cast<Achievement_Counter&>(Earned(achievement)).Counter();
    }
    static std::string Saved(std::string_view key) {
        Hub().SaveGameNow();
        return Store().GetString(key);
    }
};

TEST_F(EveryoneHears, HowManyUnitsAMissionCostTheEnemy) {
    PlayLines("set quest daily_ulveks");
    RecordedEvents events;
    PlayLines("mission RS03 \n finish skilled");
    const int kills = ScoreData::GetResults().m_numKills;
    EXPECT_GT(kills, 50);
    const auto ended =
        std::ranges::find(events.All(), "missionCompleted", [](const auto& event) { return event.first; });
    ASSERT_NE(ended, events.All().end());
    const int byThePlayer = std::stoi(ended->second.Find("killCount")->ToText());
    EXPECT_LE(byThePlayer, kills + 1) << "some fall to their own side, and the giant's missiles count by themselves";
    EXPECT_GT(byThePlayer, kills * 3 / 4);
    EXPECT_EQ(Hub().GetStatTracker().GetTotalCountContaining("kill", "ulvek"), kills);
    Hub().SaveGameNow();
    const int wanted = Store().GetInt("Quests.Daily.target");
    EXPECT_EQ(Store().GetInt("Quests.Daily.count"), std::min(kills, wanted));

    SaveAndRestart();
    EXPECT_EQ(Count("Achievement_KillUlvek3"), kills);
    EXPECT_EQ(Hub().GetStatTracker().GetTotalCountContaining("kill", "ulvek"), kills);
}

TEST_F(EveryoneHears, WhatIsDoneInTheHangar) {
    RecordedEvents events;
    const struct {
        std::string quest, slot, lines, event;
        std::string achievement, savedKey;  // either may be empty
    } cases[] = {
        {"progress_first_craft", "Progress",
         R"lines(earn Soft 5000
            earn Hard 500
            give item Legs Masterwork 10 4
            go to screen Crafting
            wait screen Crafting
            tap "Template (Helm)"
            wait text "Add two items or more"
            wait 0.5
            tap AutoFill
            wait 0.3
            tap Preparing/Forge
            wait text "Ready in"
            tap InProgress/Hurry
            wait dialog DialogDef_ConfirmSpendDialogDef
            wait 0.5
            tap Confirm
            wait reachable Completed/Equip
            tap Completed/Equip
            wait crates open
            tap Continue
            wait screen Crafting)lines",
         "transaction", "Achievement_Crafting1", ""},
        {"progress_paint", "Progress",
         "go to screen Customise \n wait screen Customise \n tap furnace_black \n tap Finish \n wait screen Crafting",
         "customisation", "", ""},
        {"progress_codex", "Progress",
         R"lines(go to screen Codex
            wait screen Codex
            tap "The Ulveks"
            wait 0.5
            tap "The Tithe"
            wait 0.5)lines",
         "", "", "Codex.Seen.Flags0"},
        {"weekly_connect", "Weekly",
         R"lines(service social accept
            go to screen Quests
            wait screen Quests
            tap "Friends"
            wait 2)lines",
         "socialConnect", "", "Player.HasRecievedFacebookIncentive"},
        {"weekly_invite", "Weekly",
         R"lines(service social ask
            go to screen ViewKnight
            wait screen ViewKnight
            tap "ShowFriends"
            wait reachable "Friends/Invite"
            tap "Friends/Invite"
            wait 1
            tap "Row/Act"
            key Escape
            wait 1)lines",
         "social", "", "Settings.RewardedInvitedFBFriendID"},
        {"weekly_event_prize", "Weekly",
         R"lines(go to screen Home
            wait screen Home
            send reward PeriodicChallenge Quest_Daily
            wait dialog UIDialog_ServerRewardsPending within 20)lines",
         "challengeEnded", "", ""},
    };
    int done = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.quest);
        const std::string before = c.savedKey.empty() ? "" : Saved(c.savedKey);
        PlayLines("set quest " + c.quest);
        events.Take("");  // what was before
        PlayLines(c.lines);
        PlayLines("wait quest done " + c.slot + " within 3");
        ++done;
        std::vector<std::string> heard;
        for (const auto& [name, values] : events.All()) heard.push_back(name);
        EXPECT_THAT(heard, testing::Contains("questCompleted"));
        EXPECT_TRUE(c.event.empty() || std::ranges::count(heard, c.event) > 0) << c.event;
        EXPECT_TRUE(c.achievement.empty() || Earned(c.achievement).IsUnlocked());
        EXPECT_TRUE(c.savedKey.empty() || Saved(c.savedKey) != before) << c.savedKey;
    }
    EXPECT_EQ(Count("Achievement_Quests1"), done);
    SaveAndRestart();
    EXPECT_EQ(Count("Achievement_Quests1"), done);
}

}  // namespace everyone_hears_test
