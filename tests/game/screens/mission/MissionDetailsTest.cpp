#include <fmt/format.h>

#include "engine/app/BuildInfo.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Files.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"
#include "tests/support/TextFit.h"

namespace {

struct Briefing : TestGame {
    static void Open(std::string_view level, std::string_view progress = "RS04") {
        PlayLines(fmt::format("set player past {} \n scene FrontEnd \n wait screen Home", progress));
        Brief(level);
    }
    static void Brief(std::string_view level) {
        UIScreen_CampaignMap::GoToMissionDetails(Hub().GetLevelIndexByID(level));
        PlayLines("wait screen MissionDetails \n step 2");
    }
    void Alter(const std::string& file, std::string_view from, std::string_view to) {
        std::string text = Files::Read(fmt::format("{}/assets/{}", BuildInfo::kSourceFolder, file)).value();
        text.replace(text.find(from), from.size(), to);
        world.AddFile(file, text);
    }
    // For a mission, and for an objective of it.
    void AddQuestsForRS03() {
        Alter("data/QuestsData.xml", "<QuestDefs>", R"(<QuestDefs>
            <QuestTypeMission Type="QuestTypeMission" RewardID="Ore" MissionID="RS03"><Settings ID="story" Weight="1" SlotProgress="true"/></QuestTypeMission>
            <QuestTypeMission Type="QuestTypeMission" RewardID="Ore" QuestEvent="MissionChallenge" MissionID="RS03" ChallengeID="Protect"><Settings ID="bulwark" Weight="1" SlotProgress="true"/></QuestTypeMission>)");
    }
    static int Picked() { return UIActions_Missions::GetSelectedChallengeIndex(); }
    bool IsShown(std::string_view path) const { return world.Find(path).IsActiveInHierarchy(); }
    std::string Text(std::string_view path) const { return world.Get<TextLabel>(path).ShownText(); }
};

TEST_F(Briefing, PicksTheFirstUnplayedChallengeFromTheMapAndKeepsTheChoiceElsewhere) {
    Open("RS01");
    EXPECT_EQ(Picked(), 1);
    PlayLines("tap Story");
    EXPECT_EQ(Picked(), 0);
    PlayLines("go to screen ViewKnight \n wait screen ViewKnight");
    UIActions::GoBackToScreen("MissionDetails");
    PlayLines("wait screen MissionDetails");
    EXPECT_EQ(Picked(), 0);
    PlayLines("key Escape \n wait screen CampaignMap");
    Brief("RS01");
    EXPECT_EQ(Picked(), 1);
}

TEST_F(Briefing, TheDescriptionNamesItsSpeakerAndTakesAnyKnightsName) {
    Alter("text/TextBlock_Main_en_GB.xml", "Three centuries under the peat", "$p$, three centuries under the peat");
    PlayLines("set player past RS01");
    Profile().SetKnightName("{0}<b>");
    PlayLines("scene FrontEnd \n wait screen Home");
    Brief("RS01");
    PlayLines("tap Story");
    EXPECT_TRUE(Text("Briefing/Text").starts_with("Chief Engineer Corwen:\n{0}<b>, three")) << Text("Briefing/Text");
}

TEST_F(Briefing, EveryMissionsTextFitsInEveryLanguage) {
    PlayLines("size 1024 768 \n set player past HB02 \n scene FrontEnd \n wait screen Home");
    const SceneObject& page = world.Find("Canvas/MissionDetails");
    for (int chapter = 1; chapter < Hub().GetNumChapters(); ++chapter)
        for (const GameDataLevel* level : Hub().GetLevelsOf(Hub().GetChapter(chapter))) {
            Brief(level->GetID());
            for (const ZRLanguage language : GameText::s_supportedLanguages) {
                GameText::SetLanguage(language);
                for (const char* challenge : {"ObjectiveButton0", "ObjectiveButton1"}) {  // each pick writes anew
                    PlayLines(fmt::format("tap {} \n step 2", challenge));
                    ExpectTextsToFit(page);
                    EXPECT_LE(world.Get<UIRect>("Briefing/Text").Height(), world.Get<UIRect>("Panel/Briefing").Height())
                        << level->GetID() << " " << EnumName(language) << ": its end is out of sight";
                }
            }
        }
}

TEST_F(Briefing, TheBestScoresSayThatASignInIsMissing) {
    Open("RS01", "HB02");
    FakeBackEnd server;
    server.signedIn = false;
    PlayLines("tap Scores/Toggle \n wait text \"Sign in\" within 1");
}

TEST_F(Briefing, ATooWeakKnightIsToldWhatItLacks) {
    const struct {
        const char *conditions, *verdict;
    } cases[] = {{"", "Your knight is fit"},
                 {R"(<Conditions ArmourTotal="10"/>)", "/ 10  Your knight is fit"},
                 {R"(<Conditions ArmourTotal="9000"/>)", "/ 9000  Your knight needs"},
                 {R"(<Conditions Brennet="10"/>)", "Too weak for this: Gun"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.conditions);
        world.Restart();
        Alter("data/GameData.xml", R"(ShortDesc="STRL_RS01_GOAL">)",
              fmt::format(R"(ShortDesc="STRL_RS01_GOAL">{})", c.conditions));
        Open("RS01");
        PlayLines("tap Story");
        EXPECT_NE(Text("Fitness/Text").find(c.verdict), std::string::npos) << Text("Fitness/Text");
    }
}

TEST_F(Briefing, AStrongWeaponOfAKindThatIsNotAskedForIsNamedAsWhatKeepsTheKnightOut) {
    Alter("data/GameData.xml", R"(Rendblade="6" PowerFist="6")", R"(Rendblade="6")");
    PlayLines("set player past RS02 \n scene FrontEnd \n wait screen Home");
    const ItemPtr fist = MakeItem(ItemSubType::PowerFist, 30);
    Hub().GetInventory().AddItem(fist);
    Hub().GetInventory().EquipItem(fist);
    Brief("RS03");
    PlayLines("tap Story");
    EXPECT_EQ(Text("Fitness/Text"), "Too weak for this: Melee Weapon");
}

TEST_F(Briefing, TheOreForStarsIsShownWithTheBonusOfTheVIPLevel) {
    PlayLines("set player past RS02 \n scene FrontEnd \n wait screen Home");
    Tuning().VIPBens.front().CuRe = 3;
    Brief("RS02");
    PlayLines("tap Story");
    const int bare = Level("RS02").GetChallenge(0)->GetAvailableCurrencyReward();
    EXPECT_EQ(Text("Stars/Reward/Currency/Text"), fmt::format("Ore\n{}", 3 * bare));
}

TEST_F(Briefing, AKnightThatCannotWalkIsSentToItsRepairs) {
    PlayLines("set player past RS01 \n scene FrontEnd \n wait screen Home \n wear knight to 0.05");
    Brief("RS01");
    EXPECT_EQ(Text("Fitness/Text"), GameText::Get("STR_MISSION_UNFIT_WORN"));
    PlayLines("wear knight to 1 \n step 2");
    EXPECT_NE(Text("Fitness/Text"), GameText::Get("STR_MISSION_UNFIT_WORN"));
}

TEST_F(Briefing, APatrolWarnsOfAStrongerEnemyButKeepsNobodyAway) {
    for (const auto& [threat, verdict] : {std::pair{"400", "STR_MISSION_RISKY"}, {"4", "STR_MISSION_FIT"}}) {
        SCOPED_TRACE(verdict);
        world.Restart();
        Alter("data/CoreValues.xml", R"(ThreatMultiplier="40")", fmt::format(R"(ThreatMultiplier="{}")", threat));
        Open("PL01");
        EXPECT_EQ(Text("Fitness/Text"), GameText::Get(verdict));
        EXPECT_TRUE(world.Get<UINavButton>("Bar/Deploy").IsInteractable());
    }
}

TEST_F(Briefing, NewStarsFlashInOneAfterAnother) {
    PlayLines("set player past RS02 \n scene FrontEnd \n wait screen Home");
    Level("RS01").GetChallenge(0)->UpdateHighScore(99999, 3);
    Hub().SaveGameNow();
    Brief("RS01");
    const auto glows = [&] {
        std::string shown;
        for (const char* medal : {"First", "Second", "Third"})
            shown += world.Find(fmt::format("ObjectiveButton0/Challenge/Medals/{}/Glow", medal)).IsActive() ? '*' : '-';
        return shown;
    };
    EXPECT_EQ(glows(), "---");
    PlayLines("wait 0.6");
    EXPECT_EQ(glows(), "-*-");
    PlayLines("wait 0.7");
    EXPECT_EQ(glows(), "-**");
    world.Restart();
    PlayLines("scene FrontEnd \n wait screen Home");
    Brief("RS01");
    PlayLines("wait 1");
    EXPECT_EQ(glows(), "---");
}

TEST_F(Briefing, AFreshPatrolCannotBeScoutedAnew) {
    Open("PL01");
    EXPECT_EQ(Text("Spoils/Stars/Caption"), GameText::Get("STR_REWARD_FOR_COMPLETION"));
    EXPECT_FALSE(world.Get<UINavButton>("Bar/Rescan").IsInteractable());
    EXPECT_FALSE(IsShown("Bar/Scores"));
    GameDataPatrol& patrol = *Level("PL01").GetPatrol();
    patrol.IncreaseAttemptCount();
    PlayLines("key Escape \n wait screen CampaignMap");
    Brief("PL01");
    PlayLines("tap Rescan \n wait dialog \n tap ButtonA \n wait screen CampaignMap");
    EXPECT_FALSE(patrol.HasRecharged());
}

TEST_F(Briefing, AQuestForALockedMissionOnlyLeadsToTheMap) {
    AddQuestsForRS03();
    const struct { const char *past, *screen; } cases[] = {{"RS01", "CampaignMap"}, {"RS02", "MissionDetails"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.past);
        PlayLines(
            fmt::format("set player past {} \n set quest story \n scene FrontEnd \n wait screen Home \n"
                        "go to screen Quests \n wait screen Quests \n tap GoTo \n wait screen {} \n"
                        "wait 1 \n expect screen {}",
                        c.past, c.screen, c.screen));
    }
}

TEST_F(Briefing, ItOpensOnWhatATaskAsksFor) {
    AddQuestsForRS03();
    PlayLines("set player past HB01 \n scene FrontEnd \n wait screen Home");
    Profile().SetCurrentLevel(5);
    for (const int objective : {1, 2}) {
        Level("RS03").GetChallenge(objective)->SetUnlocked();
        Level("RS03").GetChallenge(objective)->UpdateHighScore(3000, 1);
    }
    Level("HB02").GetChallenge(0)->UpdateHighScore(3000, 1);
    const struct {
        const char* quest;
        int slot;
        const char* level;
        int challenge;
    } cases[] = {{"story", 0, "RS03", 0},
                 {"bulwark", 0, "RS03", 2},
                 {"daily_challenges", 1, "RS01", 1},
                 {"daily_duels", 1, "RS04", 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.quest);
        PlayLines(fmt::format("set quest {} \n go to screen Quests \n wait screen Quests \n wait 1", c.quest));
        Scenes::FindAll<UIQuestPanel>().at(c.slot)->GoToScreen();
        PlayLines("wait screen MissionDetails \n wait 1");
        EXPECT_EQ(UIActions_Missions::GetSelectedMissionIndex(), Hub().GetLevelIndexByID(c.level));
        EXPECT_EQ(Picked(), c.challenge);
    }
}

TEST_F(Briefing, ATaskForObjectivesLeadsToOneAlsoWhenAllStarsAreWon) {
    PlayLines("set player past HB01 \n scene FrontEnd \n wait screen Home");
    Profile().SetCurrentLevel(5);
    for (const char* id : {"RS01", "RS02", "RS03", "RS04", "HB01", "HB02"})
        for (const auto& challenge : Level(id).GetChallenges()) challenge->UpdateHighScore(4000, 3);
    PlayLines("set quest daily_challenges \n go to screen Quests \n wait screen Quests \n wait 1");
    Scenes::FindAll<UIQuestPanel>().at(1)->GoToScreen();
    PlayLines("wait screen MissionDetails \n wait 1");
    EXPECT_EQ(Picked(), 1);
}

TEST_F(Briefing, ATaskForPatrolsLeadsToTheirPageWhileTheyRecharge) {
    PlayLines("set player past RS02 \n scene FrontEnd \n wait screen Home \n set quest progress_patrols");
    for (const GameDataLevel* slot : Hub().GetLevelsOf(Hub().GetPatrols()))
        if (slot->GetUnlocked()) slot->GetPatrol()->UpdatePatrolResult(true);
    PlayLines("go to screen Quests \n wait screen Quests \n tap GoTo \n wait screen CampaignMap");
    EXPECT_TRUE(UIScreen_CampaignMap::GetInstance()->DisplayedChapterIsPatrols());
}

}  // namespace
