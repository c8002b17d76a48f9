#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Session.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Selectable.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/facade/BackEnd.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "game/screens/knight/wargear/WargearItemSlotButton.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dev/DisplayedEntries.h"
#include "game/shell/dev/ServiceTests.h"
#include "game/shell/dev/UIDebugEventFlash.h"
#include "game/shell/dev/UIDialog_DEVSeededPatrolTest.h"
#include "game/shell/dev/UIScreen_DevLoot.h"
#include "game/shell/dev/UIScreen_DevMenu.h"
#include "game/shell/dev/WargearCheatPanel.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/TestGame.h"

namespace {

struct DeveloperTools : TestGame {
    static void Play(const std::string& lines) { ASSERT_EQ(Session().Run(lines), "") << lines; }
    static void Open(const std::string& screen) {
        Play("set option developer \n set player past \n scene FrontEnd \n wait screen Home");
        Play("go to screen " + screen + " \n wait screen " + screen);
    }
    static UIScreen_DevMenu& Menu() { return *Scenes::Find<UIScreen_DevMenu>(); }
    static std::string LabelOf(std::string_view entry) {
        return Scenes::FindByName(entry)->FindChild("Label")->Get<TextLabel>()->Text();
    }
    static UIDialog_DEVSeededPatrolTest& OpenSeededPatrol(const std::string& seed) {
        Open("DevMenu");
        Play("tap OpenPatrolSeedTestDialogBtnPressed \n wait 1 \n tap Seed \n wait 0.5 \n type \"" + seed +
             "\" \n key Return \n wait 0.5");
        return *Scenes::Find<UIDialog_DEVSeededPatrolTest>();
    }
};

TEST_F(DeveloperTools, ThePictureButtonsGoRoundAndTheirChoiceHolds) {
    Open("DevMenu");
    PerformanceManager::SetOutputResolution(EUserResolutionLevels::Full);
    for (const char* expected : {"Resolution: Reduced\n", "Resolution: Lowest\n", "Resolution: Full\n"}) {
        Menu().ResolutionButtonPressed();
        EXPECT_EQ(LabelOf("ResolutionButtonPressed"), expected);
    }

    PerformanceManager::SetPerformanceLevel(EPerformanceLevel::Higher);
    for (const char* expected : {"Perf: Ultra", "Perf: Low"}) {
        Play("wait 0.3");
        Menu().QualityButtonPressed();
        Menu().QualityButtonPressed();  // too soon after the first
        EXPECT_EQ(LabelOf("QualityButtonPressed"), expected);
    }
}

TEST_F(DeveloperTools, FakeMedalsCountOnlyWhileSwitchedOn) {
    Open("DevMenu");
    const Selectable& more = *Scenes::FindByName("IncreaseFakePatrolMedalCount")->Get<Selectable>();
    EXPECT_FALSE(more.IsInteractable());
    Menu().ToggleFakeMedalCounts();
    Menu().IncreaseFakePatrolMedalCount();
    EXPECT_TRUE(more.IsInteractable());
    EXPECT_EQ(Profile().GetNumPatrolMedals(), 1);
    Menu().ToggleFakeMedalCounts();
    Menu().ToggleFakeMedalCounts();
    EXPECT_EQ(Profile().GetNumPatrolMedals(), 0);
}

TEST_F(DeveloperTools, WipingTheGameLeadsToTheNamingWithANewPlayer) {
    Open("DevMenu");
    const int ore = Profile().GetCurrency(ECurrencyType::Soft);
    Play("tap AddSoftCurrency");
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), ore + 100'000);
    Menu().ResetGameData_NoInterventions();
    Play("wait screen EnterName \n wait 1");
    EXPECT_LE(Profile().GetCurrency(ECurrencyType::Soft), ore);
    EXPECT_TRUE(Hub().InterventionsDisabled);
}

TEST_F(DeveloperTools, TheMissionListStartsAMissionThatIsNotOpenYet) {
    Open("DevMissions");
    ASSERT_FALSE(Level("RS02").GetUnlocked());
    Play("tap RS02/Next \n tap RS02/Play");
    EXPECT_EQ(Hub().GetSelectedChallenge(), Level("RS02").GetChallenge(1 % Level("RS02").GetNumChallenges()));
    EXPECT_TRUE(FrontEnd::GetInstance()->IsExitRequested());
}

TEST_F(DeveloperTools, TheLootListGrantsACrateThatHoldsTheNamedItem) {
    Open("DevLoot");
    const ItemDatabaseItem& item = Hub().GetItemGenerator().GetItemDatabase().GetItems().at(7);
    Play("tap " + item.m_id);
    const ItemList crates = Hub().GetInventory().GetAllCrates();
    ASSERT_EQ(crates.size(), 1);
    EXPECT_EQ(Hub().GetItemGenerator().GenerateItemFromCrate(crates[0], nullptr)->GetFullStrNameById(), item.m_name);
}

TEST_F(DeveloperTools, TheCheatPanelDressesTheKnightForItsLevelAndTier) {
    Open("Wargear");
    EXPECT_EQ(Scenes::Find<WargearCheatPanel>(), nullptr);  // the cheats are off
    Play("go to screen Home \n wait screen Home \n wait 1");
    Hub().WargearCheatButtonsEnabled = true;
    Play("go to screen Wargear \n wait screen Wargear");

    WargearCheatPanel* panel = Scenes::Find<WargearCheatPanel>();
    ASSERT_TRUE(panel);
    panel->AdjustLevel(19);
    panel->AdjustQuality(99);
    panel->AdjustTier(2);
    panel->GenerateEquipmentSet();
    for (ItemSlot slot : kWornSlots) {
        const ItemPtr item = Hub().GetInventory().GetEquippedItem(slot);
        EXPECT_GE(item->GetLevel(), 19);
        EXPECT_LE(item->GetLevel(), 20);
        EXPECT_GE(item->GetQuality(), ItemQuality::Reinforced);
        if (item->IsWeapon()) {
            EXPECT_EQ(item->GetSetID(), "WT2");
        }
        const SceneObject& button = UIScreen_Wargear::GetInstance()->GetSlotButton(slot)->Object();
        EXPECT_EQ(button.FindChild("GearScore")->Get<TextLabel>()->Text(),
                  GameText::GetGearScoreString(item->CalcGearScore()));
    }
}

TEST_F(DeveloperTools, ASeededPatrolNeedsANumberAndStartsInTheChosenLand) {
    UIDialog_DEVSeededPatrolTest& dialog = OpenSeededPatrol("twelve");
    Play("tap Start");
    EXPECT_TRUE(dialog.IsOpen());

    Play("tap Seed \n wait 0.5 \n type \"12\" \n key Return \n wait 0.5 \n tap Place \n tap Start");
    EXPECT_TRUE(FrontEnd::GetInstance()->IsExitRequested());
    EXPECT_EQ(Hub().GetSelectedLevel(), &Level("PL01"));
    EXPECT_EQ(Level("PL01").GetEnvScene(), "[HBPatrol]");
}

TEST_F(DeveloperTools, ASeededEventLeavesTheFrontEndOnlyOnceTheServerHasAnswered) {
    struct SlowServer : FakeBackEnd {
        void GetPCStateForSpecificDate(std::string_view, int, EventCallback callback) override { answer = callback; }
        EventCallback answer;
    } server;
    OpenSeededPatrol("12");
    Play("tap Mode \n tap Start");
    ASSERT_TRUE(server.answer);
    server.answer(nullptr);
    EXPECT_FALSE(FrontEnd::GetInstance()->IsExitRequested());

    const auto event = std::make_shared<PeriodicChallengeData>();
    event->m_ChallengeState.Seed = 12;
    server.answer(event);
    EXPECT_TRUE(FrontEnd::GetInstance()->IsExitRequested());
    EXPECT_EQ(Hub().GetPeriodicChallengeTestSeed(), 12);
}

TEST_F(DeveloperTools, ALoginTestKeepsItsNewest31Lines) {
    NakamaTest& test = SceneObject::Create("Test").Add<NakamaTest>();
    for (int line = 1; line <= 40; ++line) test.HandleLog(std::to_string(line));
    EXPECT_TRUE(test.GetLog().starts_with("40\n\n39\n\n"));
    EXPECT_TRUE(test.GetLog().ends_with("11\n\n10\n\n"));
}

TEST_F(DeveloperTools, AnAttachmentIsAtItsBoneInTheSameFrame) {
    Play("scene AttachmentTest \n step 2");
    const auto& animation = world.Get<ZRKeyframeAnim>("Soldier");
    const SceneObject& ball = world.Find("Ball");
    const Vec3 before = ball.LocalPosition();
    world.Step(7);
    EXPECT_NE(ball.LocalPosition(), before);
    EXPECT_EQ(ball.LocalPosition(), animation.GetTrackedBoneTransform(animation.FindTrackedBone("Muzzle")).vPos);
}

TEST_F(DeveloperTools, TheEventFlashGoesWhiteThenGreenThenOutButNeverShowsInAScene) {
    world.Load(R"(<object name="Flash" active="false"><Image/><UIDebugEventFlash m_image="."/></object>)");
    auto& flash = world.Get<UIDebugEventFlash>("Flash");
    const Image& image = world.Get<Image>("Flash");
    flash.TriggerNow_();
    std::string seen;
    for (const float seconds : {0.1f, 0.8f, 0.2f}) {
        world.Play(seconds);
        flash.OnFrame(0);
        seen += !image.IsEnabled() ? "out" : image.GetColor().r > 0 ? "white " : "green ";
    }
    EXPECT_EQ(seen, "white green out");
    flash.Object().SetActive(true);
    Play("step 1 \n expect no object Flash");
}

TEST_F(DeveloperTools, TrafficIsNamedAndSearched) {
    const std::vector<std::string> terms = {"absent", "gold"};
    const DisplayedMessage message(R"({"@class":".Reward","gold":3})", false);
    EXPECT_EQ(message.Message(), ".Reward MISSING");
    EXPECT_TRUE(message.MatchesSearch(terms));

    DisplayedRequestResponsePair pair;
    pair.m_requestJSON = "{}";
    EXPECT_TRUE(pair.InProgress());
    EXPECT_FALSE(pair.MatchesSearch(terms));
    pair.m_responseJSON = R"({"gold":3})";
    EXPECT_FALSE(pair.InProgress());
    EXPECT_TRUE(pair.MatchesSearch(terms));
}

}  // namespace
