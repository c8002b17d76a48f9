#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/core/SharedRandom.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/liveops/guidance/HackyInterventionHelper.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/Guide.h"
#include "tests/support/RandomTaps.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SmallCampaign.h"
#include "tests/support/TestGame.h"

namespace guidance_test {

using Runner = ZRInterventionSystem;
using Type = InterventionTriggerType;
using Point = ZRUIInterventionTriggerPoint;

struct Guidance : TestGame {
    Guidance() { Hub(); }

    static InterventionData& Shipped() {
        return *ZRXmlResources::Instance().Find<InterventionData>("InterventionData");
    }
    static GuideStep Step(Point starts, Point ends, const char* screen = "Any") {
        GuideStep step;
        step.starts = starts, step.ends = ends, step.screen = screen;
        return step;
    }

    // Whether a step with such conditions would start.
    static bool Passes(std::vector<InterventionTrigger> triggers, const char* anyOrAll = "All",
                       const char* disabledOn = "") {
        Intervention step;
        step.TriggerConditions.Triggers = InterventionTriggerList{std::move(triggers)};
        step.TriggerConditions.AnyOrAll = anyOrAll;
        step.TriggerConditions.DisableOnPlatforms = disabledOn;
        return step.CheckTriggerConditions();
    }
};

// ---- The runner

TEST_F(Guidance, OneStepRunsAtATimeAndAnEmptyNameStartsNone) {
    Guide guide({Step(Point::Immediate, Point::Never), Step(Point::ScreenEntry, Point::Never),
                 Step(Point::Never, Point::Immediate), Step(Point::Never, Point::ScreenExit, "Shop")});
    bool interrupts = true;
    Runner::CheckTriggers("", Point::ScreenActivation, interrupts);
    EXPECT_FALSE(interrupts || Runner::GetCurrentIntervention()) << "the way into a mission must stay free";
    EXPECT_TRUE(Runner::CheckCompletion("", Point::ScreenActivation, "Home"));
    EXPECT_TRUE(guide.steps[2].done);

    Runner::CheckTriggers("Shop", Point::ScreenEntry);
    EXPECT_EQ(Runner::GetTriggeringScreen(), "Shop");
    Runner::CheckTriggers("Shop", Point::ScreenEntry);
    EXPECT_TRUE(guide.steps[0].started == 1 && guide.steps[1].started == 0);
    EXPECT_FALSE(Runner::CheckCompletion("Home", Point::ScreenActivation, "Shop"));
    Runner::EndIntervention();
    EXPECT_FALSE(Runner::CheckCompletion("Shop", Point::ScreenActivation, "Home")) << "it is entered, not left";
    EXPECT_TRUE(Runner::CheckCompletion("Home", Point::ScreenActivation, "Shop"));
}

TEST_F(Guidance, AJumpVetoesTheSwitchAndLeadsElsewhere) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n wait 1");
    InterventionData data;
    Intervention& jump = data.InterventionList.emplace_back();
    jump.ActionType = InterventionActionType::JumpToScreen;
    jump.ActionData = "Settings";
    jump.OnlyShowOnce = jump.Repeats = true;
    jump.TriggerConditions = {.Screen = "Credits", .Triggers = InterventionTriggerList{{{Type::Always}}}};
    jump.CompletionConditions.When = Point::Never;
    ZRUIIInterventionData* before = Runner::GetInterventionData();
    Runner::Init(&data);
    PlayLines("go to screen Credits \n wait screen Settings \n key Escape \n wait screen Home");
    Runner::Init(before);
}

TEST_F(Guidance, AScreenThatIsLeftAsSoonAsItOpensStartsNothing) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n go to screen Settings \n wait screen Settings");
    Guide guide({Step(Point::ScreenEntered, Point::Never, "Home")});
    PlayLines("wait 0.5 \n give crate Superior \n key Escape \n wait screen OpenSalvage");
    EXPECT_EQ(guide.steps[0].started, 0);
    PlayLines("wait crates open \n tap OpenSalvage/Continue \n wait screen Home");
    EXPECT_EQ(guide.steps[0].started, 1);
}

TEST_F(Guidance, WhatIsMissingEndsItsStep) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n wait 1");
    using enum InterventionActionType;
    for (const InterventionActionType action : {InterventionPopup, DialogByDefinition, Dialog}) {
        Intervention step;
        step.ActionType = action;
        step.ActionData = "Nowhere";
        Runner::BeginIntervention(step);
        EXPECT_FALSE(Runner::GetCurrentIntervention()) << EnumName(action);
    }
}

TEST_F(Guidance, AStepEndsForGoodUnlessItRepeats) {
    InterventionData data;
    data.InterventionList.resize(4);
    const auto step = [&](int i) -> Intervention& { return data.InterventionList[i]; };
    step(1).CompletionConditions.AsAbove = step(2).CompletionConditions.AsAbove = true;
    step(3).CompletionConditions.AsBelow = true;  // there is none
    data.PostLoad();
    step(2).Repeats = true;
    step(0).ClearFlagOnComplete = "crafting_tutorial";
    step(0).CompletionConditions.When = Point::Immediate;
    step(0).SetFlagOnDisplay = "crafting_tutorial";
    EXPECT_TRUE(step(0).TriggerActionNow(data));
    EXPECT_TRUE(step(0).Done && step(1).Done);
    EXPECT_FALSE(step(2).Done || step(3).Done || WargearTutorialsChecker::IsCraftingTutorialActive());

    step(2).OnlyShowOnce = true;
    EXPECT_TRUE(step(2).TriggerActionNow(data));
    EXPECT_FALSE(step(2).TriggerActionNow(data)) << "in one run";
}

TEST_F(Guidance, WhatIsDoneIsSavedByItsNumber) {
    Shipped().GetInterventionBySaveID(57)->Done = true;
    InterventionData::ExtraSavedFlags().NewCarapaceWeaponCalloutSeen = true;
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetInt("Intervention.Flags1"), 1 << 25);
    EXPECT_TRUE(Store().GetBool("Intervention.Extra.WGCarapCall"));
    SaveAndRestart();
    EXPECT_TRUE(Shipped().GetInterventionBySaveID(57)->Done);
    EXPECT_FALSE(Shipped().GetInterventionBySaveID(48)->Done);
    Hub().ResetToDefaults();
    EXPECT_FALSE(Shipped().GetInterventionBySaveID(57)->Done);
}

// ---- Conditions

TEST_F(Guidance, ConditionsAreJoinedByAllOrAny) {
    const InterventionTrigger yes{Type::Always}, no{Type::HoldLCtrl};
    const std::tuple<std::vector<InterventionTrigger>, const char*, bool> cases[] = {
        {{yes, no}, "All", false}, {{yes, no}, "ANY", true}, {{no}, "any", false},
        {{}, "all", true},         {{}, "Any", false},       {{yes}, "either", false}};
    for (const auto& [triggers, anyOrAll, passes] : cases)
        EXPECT_EQ(Passes(triggers, anyOrAll), passes) << anyOrAll << triggers.size();
    EXPECT_FALSE(Intervention().CheckTriggerConditions()) << "without a list";

    EXPECT_FALSE(Passes({yes}, "All", "iOS,Android"));
    EXPECT_TRUE(Passes({yes}, "All", "iOS, Android")) << "no blank belongs to the name";
    Hub().InterventionsDisabled = true;
    EXPECT_FALSE(Passes({yes}));
}

TEST_F(Guidance, AConditionWhoseDataNameNothingFails) {
    const std::pair<Type, const char*> cases[] = {
        {Type::MissionCompleted, "XX99"},        {Type::MissionUnlocked, "XX99"},
        {Type::MissionSelected, "XX99"},         {Type::ChapterCompleted, "Chapter99"},
        {Type::ChapterUnlocked, "Chapter99"},    {Type::ChapterSelected, "Chapter99"},
        {Type::ChapterNotSelected, "Chapter99"}, {Type::ItemSlotSelected, "Tail"},
        {Type::ItemSlotNotSelected, "Tail"},     {Type::ItemNotSelected, "Tail"},
        {Type::IsInterventionDone, "Nowhere"},   {Type::IsInterventionNotDone, "Nowhere"},
        {Type::InventoryNotFull, "Bursting"},    {Type::CraftedItemNotReady, "7"},
        {Type::CraftPipelineNotInProgress, "x"}, {Type::LevelTooLow, "x"},
        {Type::MultiplayerBattlesWon, "two"},    {Type::CraftingLevelBelowThreshold, "x"},
        {Type::IAPUnlocked, "nothing"},          {Type::DealActive, "nothing"}};
    UIActions_Missions::SetCurrentMission(-1);
    for (const auto& [type, data] : cases) EXPECT_FALSE(Passes({{type, data}})) << EnumName(type);
}

TEST_F(Guidance, ConditionsReadTheGame) {
    Win("FD01"), Win("RS01");
    UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID("RS02"));
    Hub().GetStatTracker().Increment("MultiplayerBattlesWon", 2);
    const std::tuple<Type, const char*, bool> cases[] = {{Type::MissionCompleted, "RS01", true},
                                                         {Type::MissionCompleted, "RS02", false},
                                                         {Type::MissionUnlocked, "RS02", true},
                                                         {Type::MissionSelected, "RS02", true},
                                                         {Type::ChapterCompleted, "Prologue", true},
                                                         {Type::ChapterUnlocked, "Chapter02", false},
                                                         {Type::LevelTooLow, "2", true},
                                                         {Type::LevelTooLow, "1", false},
                                                         {Type::MultiplayerBattlesWon, "2", true},
                                                         {Type::MultiplayerBattlesWon, "3", false},
                                                         {Type::ItemSlotSelected, "None", true},
                                                         {Type::InventoryNotFull, "Soft", true},
                                                         {Type::CraftedItemNotReady, "0", true},
                                                         {Type::CraftPipelineInProgress, "0", false}};
    for (const auto& [type, data, passes] : cases) EXPECT_EQ(Passes({{type, data}}), passes) << EnumName(type) << data;

    Intervention::SetWargearItemEquipped();
    EXPECT_TRUE(Passes({{Type::ItemEquipped}}));
    EXPECT_FALSE(Passes({{Type::ItemEquipped}})) << "it is told once";
}

TEST_F(Guidance, HowToCompareIsToldWhereThereIsSomethingToCompare) {
    for (const char* level : {"FD01", "RS01", "RS02"}) Win(level);
    Intervention& talk = *Shipped().GetIntervention("UJ02AEquipGatling_03");
    Intervention::SetWargearSlotSelected(ItemSlot::Weapon_Melee);
    EXPECT_FALSE(talk.CheckTriggerConditions()) << "the knight wears the only blade";
    Intervention::SetWargearSlotSelected(ItemSlot::Weapon_Cannon);
    EXPECT_TRUE(talk.CheckTriggerConditions());
}

struct ChapterGates : TestGame {};

TEST_F(ChapterGates, NobodyIsHeldAtAGateThatIsNotThere) {
    UseSmallCampaign(world);
    EXPECT_FALSE(HackyInterventionHelper::PlayerIsBlockedAtChapterGate());
    for (const char* level : {"FD01", "RS01", "RS02", "RS03", "RS04"}) Win(level, 1);
    EXPECT_TRUE(HackyInterventionHelper::PlayerIsBlockedAtChapterGate()) << "too few stars";
    EXPECT_TRUE(HackyInterventionHelper::IsChapterGateInterventionPending());
    GameDataUnlocking::UnlockAllMissions();
    for (const auto& level : Hub().GetLevels()) Win(level->GetID());
    EXPECT_FALSE(HackyInterventionHelper::PlayerIsBlockedAtChapterGate());
}

// ---- What is shipped

bool IsScreen(const std::string& name) {
    return std::ranges::any_of(
               ZRUIScreenManager::GetScreenGroups(),
               [&](const ZRUIScreenGroupEntry& group) { return std::ranges::count(group.astrScreens, name) > 0; }) ||
           ZRUIScreenManager::GetInstance().FindScreenByName(name);
}

bool NamesSomething(const InterventionTrigger& trigger) {
    const GameData& game = GameData::GetInstance();
    const std::string_view kind = EnumName(trigger.TriggerType);
    if (kind.starts_with("Mission")) return game.GetLevelByID(trigger.Data);
    const bool isPage = kind == "ChapterSelected" || kind == "ChapterNotSelected";
    if (isPage && trigger.Data == game.GetPatrols().GetID()) return true;
    if (kind.starts_with("Chapter") && kind != "ChapterGateLocked") return game.GetChapterIndexByID(trigger.Data) >= 0;
    if (kind.starts_with("IsIntervention"))
        return ZRInterventionSystem::GetInterventionData()->GetIntervention(trigger.Data);
    if (kind.starts_with("ItemSlot")) return EnumFromName<ItemSlot>(trigger.Data).has_value();
    return true;
}

TEST_F(Guidance, AllThatTheStepsNameExists) {
    PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
    InterventionData& data = Shipped();
    std::set<int> saveIDs;
    for (Intervention& step : data.InterventionList) {
        SCOPED_TRACE(step.DebugName());
        EXPECT_TRUE(saveIDs.insert(step.SaveID).second);
        const auto& conditions = step.TriggerConditions.Triggers;
        const bool isUsedUp = conditions && std::ranges::count(conditions->m_triggers, Type::DealExpired,
                                                               &InterventionTrigger::TriggerType);
        EXPECT_TRUE(!step.InterruptsScreenTransition() || !step.Repeats || step.OnlyShowOnce || isUsedUp) << "a trap";
        const bool isTalk = step.ActionType == InterventionActionType::InterventionPopup;
        EXPECT_TRUE(!isTalk || data.GetPopup(step.ActionData));
        for (const ConditionsData* set : {&step.TriggerConditions, &step.CompletionConditions}) {
            EXPECT_TRUE(set->Screen.empty() || set->Screen == "Any" || IsScreen(set->Screen)) << set->Screen;
            if (!set->Triggers) continue;
            for (const InterventionTrigger& trigger : set->Triggers->m_triggers)
                EXPECT_TRUE(NamesSomething(trigger)) << EnumName(trigger.TriggerType) << " " << trigger.Data;
        }
    }
    for (const char* name : {"UJ02EquipShield_06", "UJ02AEquipGatling_03", "UJ03Crafting_05", "UJ03Crafting_05A",
                             "UJ06Patrols_01", "UJ06Patrols_02"})
        EXPECT_TRUE(data.GetIntervention(name)) << name;
    for (const int saveID : {48, 57, 60}) EXPECT_TRUE(data.GetInterventionBySaveID(saveID)) << saveID;

    for (const InterventionPopup& popup : data.PopupList) {
        SCOPED_TRACE(popup.CustomScene->Name);
        for (const std::string& speaker : popup.CustomScene->Images)
            EXPECT_TRUE(UICharacterPortraits::GetInstance().FindById(speaker)) << speaker;
        for (const std::string& text : popup.CustomScene->Strings)
            EXPECT_FALSE(ZRText::Get("TextBlock_Main", text).starts_with(ZRText::kMissing)) << text;
        EXPECT_EQ(popup.CustomScene->Images.size(), popup.CustomScene->Strings.size());
        constexpr std::string_view kMission = "MissionButton";
        EXPECT_TRUE(!popup.ButtonName.starts_with(kMission) ||
                    Hub().GetLevelByID(popup.ButtonName.substr(kMission.size())))
            << popup.ButtonName;
    }
}

TEST_F(Guidance, WhoeverLeavesThePatrolsForLaterStillHearsOfTheTasks) {
    PlayLines("set player past RS03 \n scene FrontEnd \n wait screen Home \n wait 1");
    for (const int step : {49, 57}) Shipped().GetInterventionBySaveID(step)->Done = false;
    PlayLines("tap ToCampaignMap \n wait screen CampaignMap \n hear out UJ07Objectives_01");
    EXPECT_FALSE(HackyInterventionHelper::IsObjectivesMapInterventionPending()) << "or Home's card leads to the map";
}

TEST_F(Guidance, WhoeverListensUntilTheFirstBladeIsDoneHearsOfItAndMayPutItOn) {
    PlayLines("set player past RS02 \n scene FrontEnd \n wait screen Home \n wait 1");
    for (const int step : {32, 33, 35, 36}) Shipped().GetInterventionBySaveID(step)->Done = false;
    PlayLines("earn Soft 500 \n give item Legs Common 1 2 \n tap ToCrafting \n wait screen Crafting \n hear out");
    PlayLines("wait reachable \"Template (Rendblade)\" \n tap \"Template (Rendblade)\"");
    PlayLines("wait reachable AutoFill \n tap AutoFill \n wait arrow Forge");
    PlayLines("tap Purse \n wait screen Shop \n wait 1 \n key Escape \n wait screen Crafting \n wait arrow Forge");
    PlayLines("tap Preparing/Forge");
    PlayLines("wait dialog UIDialog_StoryPopup");
    EXPECT_FALSE(Hub().IsSaveRequested()) << "killed now, the game would ask for a second blade";
    Pass(TimeSpan::FromHours(1));
    PlayLines("hear out UJ03Crafting_05A \n expect reachable Completed/Equip");
}

TEST_F(Guidance, TheTalkOnPatrolsWaitsUntilItsArrowLeadsThere) {
    PlayLines("set player past RS03 \n scene FrontEnd \n wait screen Home \n wait 1");
    for (const int step : {48, 49}) Shipped().GetInterventionBySaveID(step)->Done = false;
    UIScreen_CampaignMap::SelectPatrolsChapterBeforeEnter();  // as after a look at a patrol that a task asks for
    PlayLines("tap ToCampaignMap \n wait screen CampaignMap \n wait 6 \n expect no dialog");
    PlayLines("tap TogglePatrols \n hear out UJ06Patrols_01 \n expect arrow TogglePatrols");
    PlayLines("tap TogglePatrols \n hear out UJ06Patrols_02");
}

TEST_F(Guidance, TheEndOfTheStoryIsToldOnceOnHome) {
    PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n wait 1");
    Shipped().GetInterventionBySaveID(61)->Done = false;
    PlayLines("go to screen Codex \n wait screen Codex \n key Escape \n hear out UJ09StoryEnd_01");
    PlayLines(
        "go to screen Codex \n wait screen Codex \n key Escape \n wait screen Home \n wait 2 \n expect no dialog");
}

// ---- Whoever taps about

// Back as far as it goes. Where a lesson keeps that shut, its arrow leads on.
void FindTheWayHome() {
    constexpr int kLongestWay = 40;  // presses
    const auto holds = [](std::string_view line) { return Session().Run(line).empty(); };
    std::string shutIn;    // the screen that the back key has not left
    bool dressed = false;  // since the back key was last pressed
    std::string way;
    for (int press = 0; press < kLongestWay; ++press) {
        if (holds("expect dialog DialogDef_ConfirmExitGame"))
            return PlayLines("key Escape \n wait 1 \n expect screen Home");
        const std::string before = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
        way += before + " ";
        if (holds("expect dialog UIDialog_DailyRewards \n tap Claim")) {  // once claimed, the back key closes it
            holds("wait no dialog");
        } else if (before == "EnterName" && !ZRUIDialogManager::IsDialogActive()) {
            PlayLines("tap Done");
        } else if (before == "Customise" &&
                   (holds("expect no dialog \n tap Finish") || holds("expect no dialog \n tap Ways/Mode"))) {
            // Instead of "Finish", a paint that is not owned has what it takes. The other way of painting lays it off.
        } else if (before == "SupplyDrops" && holds("expect text \"Open Free\" \n tap Prices/One")) {
            holds("wait crates open within 60 \n tap OpenSalvage/Continue");  // until this gift no way leads back
        } else if (const std::string target = TutorialCallOut::TargetName(); shutIn == before && !target.empty()) {
            holds(fmt::format("tap \"{}\"", target));
        } else if (shutIn == "Wargear" && !dressed && holds("put on the strongest")) {
            dressed = true;  // one lesson has no arrow: it asks for the stronger piece to be put on
        } else {
            PlayLines("key Escape");
            dressed = false;
        }
        PlayLines("wait 1.2");
        shutIn = ZRUIScreenManager::GetInstance().GetCurrentScreenName() == before ? before : "";
    }
    ADD_FAILURE() << "no way home: " << way;
}

TEST_F(Guidance, RandomTapsOfANewPlayerNeverShutTheWayHome) {
    const char* const stages[] = {"", "win RS01 \n give item Shield Reinforced 1",
                                  "win RS02 \n earn Soft 300 \n give item Helm Common 1 3", "win RS03", "win RS04"};
    PlayLines("rate 30 \n win FD01 \n scene FrontEnd \n wait screen EnterName");
    Hub().FakeMissionsEnabled = true;  // whoever marches out has won
    for (const char* stage : stages) {
        PlayLines(stage);
        for (int tap = 0; tap < 120; ++tap) {
            const bool asked = Session().Run("expect dialog DialogDef_ConfirmExitGame").empty();
            const std::string act = asked ? "key Escape" : RandomTap(tap % 4 != 0);
            ASSERT_EQ(Session().Run(fmt::format("{} \n step {}", act, SharedRandom::Range(1, 30))), "");
            GameText::SetLanguage(ZRLanguage::en_GB);
        }
        SCOPED_TRACE(stage);
        FindTheWayHome();
    }
}

// ---- News

TEST_F(Guidance, TheNewsLeadOnAndTheirBadgeGoesOnceTheyAreRead) {
    PlayLines("set player past HB01 \n scene FrontEnd \n wait screen Home \n wait 1");
    PlayLines("expect object \"ToNews/Unread\" active");
    NewsScene{.Action = NewsAction::Purchase, .ActionData = "nothing"}.DoAction();
    Profile().SetLastSocialLoginType("None");
    PlayLines("tap ToNews \n wait screen News \n wait 0.5 \n tap \"Dispatch/Action\" \n wait screen SocialLogin");
    PlayLines("wait 0.5 \n key Escape \n wait screen News \n wait 0.5 \n tap News/Next \n wait 0.5");
    PlayLines("tap \"Dispatch/Action\"");
    PlayLines("wait screen Crafting \n key Escape \n wait screen News \n key Escape \n wait screen Home \n wait 0.5");
    PlayLines("expect object \"ToNews/Unread\" inactive");
    EXPECT_EQ(Hub().GetSettings().NewsIndexRead, 2);
}

}  // namespace guidance_test
