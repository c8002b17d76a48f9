#include <fmt/format.h>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/HeapUse.h"
#include "engine/core/SharedRandom.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/save/ZRFile.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/Preloader.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct Boot : TestGame {
    // The project's scene, with one piece of its text replaced.
    void EditScene(std::string_view scene, std::string_view from, std::string_view to) {
        const std::string file = fmt::format("scenes/{}.scene", scene);
        std::string text = Files::Read(fmt::format("{}/assets/{}", BuildInfo::kSourceFolder, file)).value();
        ASSERT_NE(text.find(from), std::string::npos);
        world.AddFile(file, text.replace(text.find(from), from.size(), to));
    }
    static void ReachTheSlides() {
        PlayLines("set preference GRDP_Accepted 1 \n scene Preloader \n wait reachable Skip");
    }
    static void ReachHome() { PlayLines("set player past \n scene Preloader \n wait screen Home"); }
    static void SelectFirstMission() {
        Hub().SetSelectedLevelByID("RS01");
        Hub().SetSelectedChallenge(Level("RS01").GetChallenge(0));
    }
};

TEST_F(Boot, TheTermsAreNotAskedOfThoseWhoAnsweredOrReadJapanese) {
    for (const char* preference : {"SA_Current_Language ja_JP", "GRDP_Accepted 0"}) {
        SCOPED_TRACE(preference);
        Preferences::DeleteAll();
        PlayLines(fmt::format("set preference {} \n scene Preloader \n wait scene LoadingScreen within 5", preference));
        world.Restart();
    }
}

TEST_F(Boot, TheFrontEndWaitsBehindTheTerms) {
    PlayLines("set player past");
    Preferences::DeleteAll();
    PlayLines("scene Preloader \n wait reachable Accept \n wait 5");
    EXPECT_FALSE(FrontEnd::GetInstance());
    PlayLines("tap Accept \n wait screen Home within 1.5 \n expect clear picture");
}

TEST_F(Boot, TheWatermarkShowsOnlyWhenThereIsOne) {
    PlayLines("scene BootScene \n wait 0.6 \n expect object BuildInfo inactive");
    ZRSettings::GetInstance().WatermarkText = "Preview";
    PlayLines("scene BootScene \n wait 0.6 \n expect text \"Preview\\nBuilt: \"");
}

TEST_F(Boot, EachOfItsScenesCanBeOpenedByItself) {
    for (const char* scene : {"Preloader", "BootScene", "Global", "LoadingScreen", "FrontEnd"}) {
        SCOPED_TRACE(scene);
        PlayLines(fmt::format("set player past \n scene {} \n wait screen Home within 4 \n wait clear picture", scene));
        for (const char* sound : {"Hangar_Air", "FrontEnd_Equip"})
            EXPECT_TRUE(ZRAudio::GetInstance()->GetLoadedSounds().contains(sound)) << sound;
        world.Restart();
    }
}

TEST_F(Boot, ASkipInTheLastMomentOfTheSlidesWins) {
    ReachTheSlides();
    EXPECT_EQ(Hub().GetSettings().VOVolume, 1);
    PlayLines("wait text \"One gate.\" \n wait 6.6 \n tap Skip \n wait 0.2");
    LoadingScreen::GetInstance()->SkipToFE();  // must not begin the fade anew
    PlayLines("wait 0.4");
    EXPECT_EQ(Global::GetNextScene(), Global::SCENE_FRONT_END);
    PlayLines("wait 2.5 \n expect text \"Three hundred years later\"");
    EXPECT_FALSE(world.PlayUntil([] { return Game::GetInstance() != nullptr; }, 4));
    PlayLines("expect screen EnterName \n expect clear picture");
    EXPECT_TRUE(Hub().IsPrologueDone());
    EXPECT_FALSE(Hub().IsLoadoutSwapActive());
}

TEST_F(Boot, SlidesStandStillUnderADialogAndInTheBackgroundAndOneWithoutDurationPasses) {
    EditScene("LoadingScreen", R"(textID="STR_OPENING_2" duration="6.86")", R"(textID="STR_OPENING_2" duration="0")");
    ReachTheSlides();
    PlayLines(
        "pause \n wait 10 \n resume \n expect text \"For a thousand years\" \n"
        "open dialog UIDialog_ScoringAdvice \n wait 10 \n expect text \"For a thousand years\" \n key Escape \n"
        "wait text \"The whole city ran\" within 7");
}

TEST_F(Boot, TheOpeningsMusicDoesNotSinkUnderAVoiceThatIsOff) {
    PlayLines("set preference SA_Current_Language de_DE");
    ReachTheSlides();
    PlayLines("wait music CM_Sorrow \n wait 8");
    EXPECT_EQ(Hub().GetSettings().VOVolume, 0);
    EXPECT_NEAR(ZRMusic::GetInstance()->GetCurrentVolume(), 0.6f * ZRMusic::GetMasterVolume(), 0.01f);
}

TEST_F(Boot, ATapOnASlideTurnsThePageButADoubleClickTurnsOnlyOne) {
    ReachTheSlides();
    PlayLines(
        "wait 1.5 \n tap 640 300 \n wait 0.2 \n tap 640 300 \n wait 0.5 \n expect text \"Then the Zovov\" \n"
        "wait 1 \n tap 640 300 \n wait 0.2 \n expect text \"The whole city ran\"");
}

TEST_F(Boot, AKeyTurnsTheOpeningsPagesToo) {
    ReachTheSlides();
    PlayLines("wait 1.5 \n key Return \n wait 0.2 \n expect text \"Then the Zovov\"");
}

TEST_F(Boot, AWeakMachineIsWarnedOverTheFirstSlide) {
    Device::Facts().memoryMegabytes = 1000;
    PlayLines(
        "set preference GRDP_Accepted 1 \n scene Preloader \n wait dialog SlowDevice \n wait 0.5 \n"
        "expect text \"This computer\" \n tap ButtonA \n wait no dialog \n expect text \"For a thousand years\" \n"
        "wait reachable Skip \n wait text \"Then the Zovov\"");
}

TEST_F(Boot, LoadingWaitsForADialog) {
    ReachHome();
    SelectFirstMission();
    Global::LoadSelectedLevel();
    world.Step(2);
    EXPECT_FALSE(Global::GetMainCamera());
    PlayLines("open dialog UIDialog_ScoringAdvice \n wait 5 \n expect no scene RS01 \n key Escape \n wait scene RS01");

    Global::ReturnToFrontEnd();
    PlayLines("step 2 \n open dialog UIDialog_ScoringAdvice \n wait 1 \n key Escape \n wait screen Home");
    EXPECT_FALSE(Game::IsLevelLoading());
}

TEST_F(Boot, ThePrologueEnteredAgainLeadsStraightBack) {
    ReachHome();
    Hub().BeginPrologue();
    FrontEnd::GetInstance()->ExitFE();
    PlayLines("wait scene LoadingScreen \n wait screen Home within 4");
    EXPECT_FALSE(Hub().IsLoadoutSwapActive());
}

TEST_F(Boot, WithoutALevelOrItsSceneTheFrontEndComesBack) {
    ReachHome();
    Hub().SetSelectedLevel(nullptr);
    FrontEnd::GetInstance()->ExitFE();
    PlayLines("wait scene LoadingScreen \n wait screen Home \n wait clear picture \n expect log \"no level\"");

    SelectFirstMission();
    Level("RS01").OverrideEnvironment("Nowhere");
    FrontEnd::GetInstance()->ExitFE();
    PlayLines("wait scene LoadingScreen \n wait screen Home \n wait clear picture \n expect log \"Nowhere cannot\"");
    EXPECT_FALSE(Game::IsLevelLoading());
    world.TakeErrors();
}

TEST_F(Boot, AnEventInAnUnknownPlaceGivesItsKnightBack) {
    ReachHome();
    const auto data = std::make_shared<PeriodicChallengeData>();
    data->m_challengeID = "DailyChallenge";
    data->m_ChallengeDef.RetryCosts = {0};
    data->m_ChallengeState.Environment = "[Nowhere]";
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(data);
    event->RefreshPeriodicChallengeData(data);
    ASSERT_TRUE(Hub().BeginPeriodicChallenge(event));
    ASSERT_TRUE(Hub().IsLoadoutSwapActive());
    FrontEnd::GetInstance()->ExitFE();
    PlayLines("wait scene LoadingScreen \n wait screen Home \n wait clear picture");
    EXPECT_FALSE(Hub().IsLoadoutSwapActive());
    EXPECT_EQ(Hub().GetActiveKnightState(), Hub().GetMainKnightState());
    world.TakeErrors();
}

TEST_F(Boot, AFrontEndThatGoesLeavesTheNextItsPlace) {
    ReachHome();
    const Ref<FrontEnd> old = FrontEnd::GetInstance();
    FrontEnd& next = SceneObject::Create("Next").Add<FrontEnd>();
    old->Object().Destroy();
    world.Step();
    EXPECT_FALSE(old);
    EXPECT_EQ(FrontEnd::GetInstance(), &next);
}

TEST_F(Boot, ThePreloadersTableFallsBackOnEnglishAndSaysWhatItLacks) {
    Device::Facts().SetLocale("fr_FR");
    const struct {
        std::string ids, language, id, text;
    } cases[] = {{"A, B", "fr_FR", "A", "one"},
                 {"A, B", "fr_FR", "B", "STRING LIST LENGTH MISMATCH!"},
                 {"A, B", "fr_FR", "C", "C"},
                 {"A, B", "en_GB", "A", "one"},
                 {"A, B", "ko_KR", "A", "LANGUAGE NOT FOUND"},
                 {"", "fr_FR", "A", "NO DATA"}};
    for (const auto& c : cases) {
        const std::string name = fmt::format("Table{}", &c - cases);
        world.AddFile("data/" + name + ".asset", fmt::format(R"(<PreloaderLocs m_stringIds="{}">
                          <m_languages><item m_lang="{}" m_strings="one"/></m_languages></PreloaderLocs>)",
                                                             c.ids, c.language));
        EXPECT_EQ(Assets::Load<PreloaderLocs>(name)->GetString(c.id), c.text);
    }
}

TEST_F(Boot, AWonMissionsOreFliesToTheBarAndIsCountedWhenItLands) {
    PlayLines("set player past \n set fitting gear \n mission RS01");
    const std::string before = GameText::GetCurrencyString(ECurrencyType::Soft, 0);
    PlayLines(
        "autoplay skilled \n wait screen OpenSalvage within 600 \n autoplay off \n wait crates open within 60 \n"
        "tap OpenSalvage/Continue \n wait screen LevelUp \n wait 4 \n"
        "tap LevelUp/Onward \n wait screen ResultsScreen \n wait sound UI_Spew_Soft within 10");
    const ScoreDataResults& results = ScoreData::GetResults();
    EXPECT_GT(results.m_xpFromMission, 0);
    EXPECT_GE(results.m_xpEarned, results.m_xpFromMission);
    const TextLabel& ore = *world.Find("Purse/Ore").GetBelow<TextLabel>();
    EXPECT_EQ(ore.Text(), before);
    world.Play(3);
    EXPECT_NE(ore.Text(), before);
    EXPECT_EQ(ore.Text(), GameText::GetCurrencyString(ECurrencyType::Soft, Profile().GetCurrency(ECurrencyType::Soft)));
}

TEST_F(Boot, NewsOfADamagedSaveWaitsUntilItCanBeSeen) {
    Files::Replace(ZRFile::GetSavePath(GameData::c_filename), "scribble");
    PlayLines(
        "scene Preloader \n wait 1.5 \n key Escape \n wait reachable Accept \n key Escape \n tap Accept \n"
        "wait dialog DialogDef_SaveKeptAside within 2 \n wait 0.5 \n tap OK \n wait reachable Skip");
}

TEST_F(Boot, ADamagedFileOfAnotherKindIsNotTakenForTheSavedGame) {
    Files::Replace(ZRFile::GetSavePath(ZRCrashLogger::LOCK_FILE), "scribble");
    ReachHome();
    PlayLines("wait 1 \n expect reachable ToSettings");
}

TEST_F(Boot, WithoutAFrontEndTheGameEnds) {
    for (const char* scene : {"BootScene", "LoadingScreen"}) {
        SCOPED_TRACE(scene);
        world.AddFile("scenes/FrontEnd.scene", "<scene");
        PlayLines(fmt::format("set player past \n scene {} \n wait quit \n expect log \"the game ends\"", scene));
        world.Restart();
        world.TakeErrors();
    }
}

TEST_F(Boot, ALoadingScreenThatIsStillLeavingDoesNotStrandTheNext) {
    ReachHome();
    Global::ReturnToFrontEnd();
    PlayLines("wait scene LoadingScreen \n wait scene FrontEnd \n step 6");
    ASSERT_TRUE(LoadingScreen::GetInstance());
    Global::ReturnToFrontEnd();
    PlayLines("wait scene LoadingScreen \n wait scene FrontEnd \n wait 2 \n expect reachable ToSettings");
    EXPECT_TRUE(Scenes::FindAll<LoadingScreen>(Hidden::Include).empty());
}

TEST_F(Boot, AMissionBegunWhileAScreensGroupLoadsStillStarts) {
    ReachHome();
    SelectFirstMission();
    ZRUIScreenManager::ActivateScreen("ViewKnight");
    ASSERT_TRUE(world.PlayUntil([] { return ZRUIScreenManager::GetInstance().IsLoadingNextScreen(); }));
    FrontEnd::GetInstance()->ExitFE();
    PlayLines("wait mission PreMission within 5 \n wait clear picture");
}

TEST_F(Boot, AMissionIsBegunAndLeftAHundredTimes) {
    constexpr int kRounds = 100, kRoundsToSettle = 10;
    constexpr double kMegabytesOfSlack = 0.26;
    // Hasty: again and again on the same button, while the picture fades.
    const auto tap = [](std::string_view target, bool hasty) {
        PlayLines(fmt::format("wait reachable \"{0}\" \n tap \"{0}\"", target));
        for (int again = 0; hasty && again < 4; ++again)
            std::ignore = Session().Run(fmt::format("step {} \n tap \"{}\"", SharedRandom::Range(1, 8), target));
    };
    ReachHome();
    double megabytes = 0;
    size_t components = 0;
    for (int round = 0; round < kRounds && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        const bool hasty = round % 2;
        tap("ToCampaignMap", hasty);
        PlayLines("wait screen CampaignMap");
        tap("MissionButtonRS01", hasty);
        PlayLines("wait screen MissionDetails");
        tap("Ready", hasty);
        PlayLines("wait mission PreMission \n deploy \n wait 1 \n key Escape \n wait screen PauseMenu");
        UICurrencyBar::GetInstance()->LockDisplay(true, true, true);
        tap("Return to Hangar", hasty);
        PlayLines("wait screen Home \n wait 1 \n expect clear picture \n expect log none warning");
        if (round != kRoundsToSettle - 1) continue;
        megabytes = HeapMegabytesInUse();
        components = Scenes::FindAll<Component>(Hidden::Include).size();
    }
    EXPECT_LT(HeapMegabytesInUse() - megabytes, kMegabytesOfSlack);
    EXPECT_EQ(Scenes::FindAll<Component>(Hidden::Include).size(), components);

    // The hangar has its sounds back, and its balances move.
    Profile().AddCurrency(777, ECurrencyType::Soft);
    PlayLines("wait text 777 within 2 \n tap ToSettings \n wait sound UI_Nav within 0.2");
}

}  // namespace
