#include <gtest/gtest.h>

#include <fmt/format.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Selectable.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/InventoryItem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/MissionResults.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/knight/status/KnightRepairButton.h"
#include "game/screens/mission/LostLootDisplay.h"
#include "game/screens/mission/ResultsTweeners.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/screens/mission/UIScreen_ResultsScreen.h"
#include "game/services/platform/AchievementManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/RandomTaps.h"
#include "tests/support/SessionLines.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace {

// The figures

struct ResultsFigures : testing::Test {
    ResultsFigures() {
        world.Load(R"(<template src="audio/Audio"/>)");
        world.Step(2);
    }
    template <class T>
    T& Place(std::string_view name) {
        world.Load(fmt::format(
            R"(<object name="Page" rect="fill"><Canvas/><template src="mission/results/{}"/></object>)", name));
        return *world.Find(name).Get<T>();
    }
    static bool Hears(std::string_view sound) { return Session().Run(fmt::format("expect sound {}", sound)).empty(); }

    TestWorld world;
};

TEST_F(ResultsFigures, ATotalCountsUpRingsOnceAndIsSilentThen) {
    auto& total = Place<ScoreTotalTweener>("Total");
    const TextLabel& value = world.Get<TextLabel>("Total/Value");
    total.Init(1000);
    total.Play(true);
    world.Play(total.duration * 0.375f);
    EXPECT_NEAR(std::stoi(value.Text()), 500, 50);
    EXPECT_TRUE(Hears("InGameUI_Popup_Total_Loop"));
    world.Play(total.duration);
    EXPECT_EQ(value.Text(), "1,000");
    EXPECT_TRUE(Hears("InGameUI_Popup_Total") && !Hears("InGameUI_Popup_Total_Loop"));
}

TEST_F(ResultsFigures, NoLongFrameAndNoSkipLeavesATotalCounting) {
    auto& total = Place<ScoreTotalTweener>("Total");
    for (const bool skip : {false, true}) {
        total.Reset();
        total.Init(7);
        total.Play(true);
        world.Step();
        skip ? total.Skip() : total.InternalUpdate(5);
        EXPECT_FALSE(Hears("InGameUI_Popup_Total_Loop"));
        EXPECT_EQ(world.Get<TextLabel>("Total/Value").Text(), "7");
    }
}

TEST_F(ResultsFigures, AStarThatWasMissedByAHairDoesNotLookWon) {
    world.Load(
        R"(<object name="Page" rect="fill"><Canvas/><object name="Medals"><ResultsScreenMedalTweener duration="1" m_medals="A B C"/>
        <template src="mission/results/Medal" name="A"/><template src="mission/results/Medal" name="B"/>
        <template src="mission/results/Medal" name="C"/></object></object>)");
    auto& medals = world.Get<ResultsScreenMedalTweener>("Medals");
    const auto won = [&] {
        int count = 0;
        for (const char* medal : {"A", "B", "C"}) count += world.Find(fmt::format("{}/Star", medal)).IsActive();
        return count;
    };
    medals.Init(2.95f);
    medals.Play(true);
    world.Play(1.1f);
    EXPECT_EQ(won(), 2);
    EXPECT_LT(world.Get<Image>("C/Fill").FillAmount(), 0.85f);
    medals.Init(0.4f);
    EXPECT_EQ(won(), 0);
    medals.Skip();
    EXPECT_EQ(won(), 0);
    EXPECT_TRUE(world.Get<Image>("A/Fill").IsEnabled() && !world.Get<Image>("B/Fill").IsEnabled());
}

TEST_F(ResultsFigures, ABoostThatWasNotOnStaysHiddenAndSilent) {
    auto& boost = Place<ResultsBoosterTweener>("Boost");
    boost.Init(false);
    boost.Play(true);
    EXPECT_FALSE(boost.IsTweening() || Hears("InGameUI_Boost"));
    boost.Init(true);
    boost.Play(true);
    EXPECT_TRUE(boost.IsTweening() && Hears("InGameUI_Boost"));
}

// The screens

struct MissionEnd : testing::Test {
    static ScoreDataResults& Results() { return ScoreData::GetResults(); }
    void Open(std::string_view screen) {
        ZRUIScreenManager::ActivateScreen(screen, ZRUIScreenActivate::SkipFadeIn);
        mission.Do(fmt::format("wait screen {}", screen));
    }
    bool CanPress(std::string_view button) { return mission.Get<Selectable>(button).InteractableFlag(); }
    static ItemList Crates(int count) {
        ItemList crates;
        for (int i = 0; i < count; ++i)
            crates.push_back(std::make_shared<InventoryItem>(ItemSlot::Helm, static_cast<ItemQuality>(i % 5), 1));
        return crates;
    }

    static constexpr auto kCheckpoint =
        R"(<point at="0 0 0"/><point at="0 0 3"><LevelAction_Checkpoint/></point><point at="0 0 90"/>)";

    MissionWorld mission;
};

TEST_F(MissionEnd, OneTapShowsAllResultsAndTheyAreNotPlayedTwice) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    GameDataConsumables& blessings = GameData::GetInstance().GetConsumables();
    blessings.AddConsumables(EConsumable::BoostXP, 1);
    blessings.OnMissionStart();
    for (const char* tap : {"tap 300 400", "key Return", "pad A"}) {
        SCOPED_TRACE(tap);
        Results() = {.m_totalScore = 4321, .m_starsWithFraction = 2.6f, .m_firstTimeIntoResultsScreen = true};
        Open("ResultsScreen");
        mission.Play(0.5f);
        EXPECT_FALSE(CanPress("ResultsScreen/Buttons/Onward"));
        mission.Do(fmt::format("expect no text 4,321 \n {} \n step 2 \n expect text 4,321", tap));
        EXPECT_TRUE(CanPress("ResultsScreen/Buttons/Onward") && CanPress("ResultsScreen/Buttons/Restart"));
        EXPECT_GT(mission.Get<Image>("ResultsScreen/Page/XP/Lines/Total/Caption/Boost/Icon").GetColor().a, 0.99f);
        Open("PauseMenu");
    }
    Open("ResultsScreen");
    mission.Do("step 2 \n expect text 4,321");
    EXPECT_TRUE(CanPress("ResultsScreen/Buttons/Onward"));
}

TEST_F(MissionEnd, APatrolsTimeIsColouredByItsLimits) {
    const std::vector<Color> colors{{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}};
    const std::vector<float>& limits = CoreValues::Get().Patrols.BonusTimeDiffPercentage;
    const auto color = [&](float percentage) {
        return UIScreen_ResultsScreen::GetPatrolTimeBonusColor(percentage, colors);
    };
    EXPECT_EQ(color(limits[3] - 1), colors[2]);
    EXPECT_EQ(color(limits[2] - 1), colors[1]);
    EXPECT_EQ(color(limits[2] + 1), colors[0]);
}

TEST_F(MissionEnd, APatrolsSalvageGrowsByOneFactorAfterAnother) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    const auto open = [&](PatrolRank rank, float boost) {
        Results() = {.m_softCurrencySalvaged = 333,
                     .m_softCurrencySalvagedBaseAmount = 100,
                     .m_softCurrencySalvagedVIPAndConsumableMultiplier = boost,
                     .m_softCurrencySalvagedRankMultiplier = 2,
                     .m_patrolRank = rank};
        Open("PatrolResultsScreen");
    };
    const auto shows = [&](int amount) {
        return mission.Get<TextLabel>("Figures/Salvage/Value").Text() ==
               GameText::GetCurrencyString(ECurrencyType::Soft, amount);
    };
    open(PatrolRank::Rank2, 1);
    EXPECT_TRUE(shows(200)) << "at once";
    mission.Play(2);
    EXPECT_TRUE(shows(200) && !mission.Find("Salvage/Badge").IsActive());

    Open("PauseMenu");
    open(PatrolRank::Rank5, 1.5f);
    mission.Play(1);
    EXPECT_TRUE(shows(150)) << "the boost";
    mission.Play(2);
    EXPECT_TRUE(shows(333) && mission.Find("Salvage/Badge").IsActive()) << "the rank";
    mission.Play(2);
    EXPECT_FALSE(mission.Find("Salvage/Badge").IsActive());
}

TEST_F(MissionEnd, ANewLevelsGoldIsPaidOnceAndOnlyOnLeaving) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    GameDataPlayer& profile = GameData::GetInstance().GetPlayerData();
    profile.SetCurrentLevel(5);
    Results() = {.m_levelBefore = 4, .m_levelledUp = true};
    UIScreen_LevelUp::GetInstance()->SetNextScreen("ResultsScreen");
    const int before = profile.GetCurrency(ECurrencyType::Hard);
    Open("LevelUp");
    mission.Play(1);
    EXPECT_FALSE(CanPress("LevelUp/Onward"));
    mission.Do("wait text \"withstands more\" \n wait 2");
    EXPECT_EQ(profile.GetCurrency(ECurrencyType::Hard), before);
    mission.Do("tap LevelUp/Onward \n tap LevelUp/Onward \n wait screen ResultsScreen");
    EXPECT_EQ(profile.GetCurrency(ECurrencyType::Hard), before + 25);
}

TEST_F(MissionEnd, ThePurseShowsWhatThePlayerHasOnceTheFiguresAreLeft) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    GameDataPlayer& profile = GameData::GetInstance().GetPlayerData();
    profile.SetCurrentLevel(5);
    profile.AddCurrency(752 - profile.GetCurrency(ECurrencyType::Hard), ECurrencyType::Hard);
    Results() = {.m_levelBefore = 4, .m_levelledUp = true};
    UIScreen_LevelUp::GetInstance()->SetNextScreen("FailureScreen");
    Open("LevelUp");
    mission.Do("wait text \"withstands more\" \n wait 2 \n tap LevelUp/Onward \n wait screen FailureScreen");
    mission.Do("wait text 777 within 2");  // with the new level's 25

    Results() = {.m_starsWithFraction = 1, .m_firstTimeIntoResultsScreen = true};
    Open("ResultsScreen");
    mission.Step(2);
    profile.AddCurrency(111, ECurrencyType::Hard);
    mission.Do("go to screen VIP \n wait screen VIP \n wait text 888 within 2");
}

TEST_F(MissionEnd, ANewLevelsGoldAndAchievementWaitInTheHangarIfTheGameIsClosedBefore) {
    mission.Start({});
    GameData& data = GameData::GetInstance();
    MissionResults::Settle({.m_xp = 10000}, *data.GetSelectedChallenge(), /*completed*/ true, 1);
    ASSERT_GE(data.GetPlayerData().GetCurrentLevel(), 5);
    data.SaveGameNow();
    mission.Restart();
    mission.Do("set player past");

    const auto gold = [] { return GameData::GetInstance().GetPlayerData().GetCurrency(ECurrencyType::Hard); };
    const int before = gold();
    mission.Do("scene FrontEnd");
    EXPECT_TRUE(mission.PlayUntil([&] { return gold() > before; }));
    EXPECT_TRUE(AchievementManager::GetInstance().GetAchievement("Achievement_Level1")->IsUnlocked());
    const int after = gold();
    mission.Do("scene FrontEnd \n wait 2");
    EXPECT_EQ(gold(), after);
}

TEST_F(MissionEnd, APauseDoesNotBringTheMusicBackToAFallenKnight) {
    mission.Start({});
    ZRMusic::GetInstance()->PlayMusic("Fight");
    mission.Do("wait music Fight \n fell the knight \n step 2 \n key Escape \n wait music CM_Briefing \n tap Resume");
    mission.Do("wait mission Active \n wait 1.5");
    EXPECT_FALSE(ZRMusic::GetInstance()->IsMusicPlaying());
}

TEST_F(MissionEnd, WhoeverPausesWhileTheMusicChangesComesBackToTheNewTrack) {
    mission.Start({});
    ZRMusic::GetInstance()->PlayMusic("Fight");
    mission.Do("wait music Fight");
    ZRMusic::GetInstance()->PlayMusic("Duel");
    mission.Do("step 5 \n key Escape \n wait screen PauseMenu \n wait music CM_Briefing \n tap Resume");
    mission.Do("wait mission Active \n wait 1.5 \n expect music Duel");
}

TEST_F(MissionEnd, PausingAgainAtOnceDoesNotMakeThePauseMusicTheMissions) {
    mission.Start({});
    ZRMusic::GetInstance()->PlayMusic("Fight");
    mission.Do("wait music Fight \n key Escape \n wait screen PauseMenu \n wait music CM_Briefing");
    mission.Do("tap Resume \n wait mission Active \n key Escape \n wait screen PauseMenu \n wait 2");
    mission.Do("tap Resume \n wait mission Active \n wait music Fight \n wait 2 \n expect music Fight");
}

TEST_F(MissionEnd, TheFightIsNotHeardOnTheWayHomeFromAFailure) {
    mission.Start({});
    ZRMusic::GetInstance()->PlayMusic("Fight");
    mission.Do("wait music Fight");
    mission.Level().ObjectiveFailed("STR_FAILURE_DEATH");
    mission.Do("wait screen FailureScreen \n wait 0.5 \n tap FailureScreen/Buttons/Leave");
    mission.Do("wait mission None \n wait 0.6 \n expect no music Fight");
}

TEST_F(MissionEnd, TheDefeatsLinesAndButtonsGoTogether) {
    mission.Start({.points = kCheckpoint});
    mission.Do("wait point 1 \n fell the knight \n wait screen FailureScreen \n go to screen Shop \n wait 0.2");
    const SceneObject& page = mission.Find("FailureScreen");
    ASSERT_TRUE(page.IsActive());
    for (const TextLabel* line : page.GetAllBelow<TextLabel>())
        EXPECT_LT(CanvasGroup::AlphaOf(line->Object()), 0.5f) << line->Object().Path();
    mission.Do("wait 0.2");
    EXPECT_FALSE(page.IsActive());
}

TEST_F(MissionEnd, WhoeverHasNoReviveIsNotHeldByTheFirstDefeat) {
    mission.Start({.points = kCheckpoint});
    mission.Do("wait point 1 \n fell the knight \n wait screen FailureScreen");
    EXPECT_FALSE(CanPress("FailureScreen/Buttons/Leave") || CanPress("FailureScreen/Buttons/Restart"));
    mission.Do("expect text \"From the next fall on\"");
    GameData::GetInstance().GetConsumables().Get(EConsumable::Revive)->Consume(1);
    Open("PauseMenu");
    Open("FailureScreen");
    EXPECT_TRUE(CanPress("FailureScreen/Buttons/Leave") && CanPress("FailureScreen/Buttons/Restart"));
    mission.Do("expect no text \"From the next fall on\"");
}

TEST_F(MissionEnd, ARevivePaidForByAVideoOutlastsTheGame) {
    FakeVideos videos;
    ServerSettingsInterface::Set("Gameplay.IsVideoAdFreeRevive", "true");
    mission.Start({.points = kCheckpoint});
    const auto revives = []() -> GameDataConsumable& {
        return *GameData::GetInstance().GetConsumables().Get(EConsumable::Revive);
    };
    revives().Consume(revives().GetCount());
    mission.Do("wait point 1 \n fell the knight \n wait screen FailureScreen \n wait 1");
    GameData::GetInstance().SaveGameNow();
    mission.Do("tap Advert \n wait dialog UIDialog_AdReward");
    mission.Restart();
    EXPECT_EQ(revives().GetCount(), 1);
}

TEST_F(MissionEnd, ARevivePackThatIsBoughtOnDefeatRevivesAtOnce) {
    mission.Start({.points = kCheckpoint});
    AS_IAPItem pack = PackForGold("revives", 10);
    pack.Revives = 3;
    Stock({pack});
    GameData& data = GameData::GetInstance();
    data.GetPlayerData().AddCurrency(10, ECurrencyType::Hard);
    GameDataConsumable& revives = *data.GetConsumables().Get(EConsumable::Revive);
    revives.Consume(revives.GetCount());
    mission.Do(
        "wait point 1 \n fell the knight \n wait screen FailureScreen \n wait 1 \n tap Revive \n wait dialog \n wait 1 "
        "\n tap Buy \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 1 \n tap ButtonA");
    const GameDataPlayer& player = data.GetPlayerData();
    const int gold = player.GetCurrency(ECurrencyType::Hard);
    int framesBefore = 0;
    for (; revives.GetCount() == 0 && framesBefore < 100; ++framesBefore) {
        EXPECT_EQ(player.GetCurrency(ECurrencyType::Hard), gold)
            << "paid for what would be lost if the game was closed";
        mission.Do("step 1");
    }
    EXPECT_GT(framesBefore, 1);
    EXPECT_EQ(player.GetCurrency(ECurrencyType::Hard), gold - 10);
    mission.Do("wait dialog Purchasing \n wait 1 \n tap ButtonB");
    EXPECT_EQ(revives.GetCount(), 2);
    mission.Deploy();
    mission.Do("expect no dialog");
}

TEST_F(MissionEnd, ARevivePackThatWasGivenUpForWantOfGoldIsNotChargedLater) {
    mission.Start({.points = kCheckpoint});
    GameData& data = GameData::GetInstance();
    const auto gold = [&] { return data.GetPlayerData().GetCurrency(ECurrencyType::Hard); };
    data.GetPlayerData().SubtractCurrency(gold(), ECurrencyType::Hard);
    GameDataConsumable& revives = *data.GetConsumables().Get(EConsumable::Revive);
    revives.Consume(revives.GetCount());
    const std::string acknowledge =
        "\n wait dialog Purchasing \n wait reachable DefaultDialog/Panel/Buttons/ButtonB \n wait 0.5 \n tap ButtonB";
    mission.Do("wait point 1 \n fell the knight \n wait screen FailureScreen \n wait 2 \n service store cancel");
    mission.Do("tap Revive \n wait dialog \n wait 1 \n tap Buy");
    mission.Do("wait dialog DialogDef_ConfirmSpendDialogDef \n wait 1 \n tap ButtonA");
    mission.Do("wait dialog UIDialog_InsufficientCurrency \n wait 1 \n tap Packs/Enough/Buy" + acknowledge);
    mission.Do("wait 1 \n service store succeed");
    UIActions::ShopPurchase("gold_small");
    mission.Do(acknowledge);
    EXPECT_EQ(gold(), 250);
}

TEST_F(MissionEnd, WhoeverResumesDoesNotLeaveWithTheNextFinger) {
    mission.Start({});
    mission.Do("find crate Superior");
    for (const bool byKey : {false, true}) {
        mission.Do("key Escape \n wait screen PauseMenu \n wait 0.5 \n finger 1 at Buttons/Resume");
        mission.Do("finger 2 at Buttons/Leave \n step 2");
        if (byKey) {
            InputFeed::Set(Key::Escape, true);
            mission.Step();
            InputFeed::Set(Key::Escape, false);
        } else {
            InputFeed::LiftFinger(1);
        }
        InputFeed::LiftFinger(2);
        mission.Do("wait mission Active within 2 \n wait 1 \n expect no dialog \n finger 1 up");
    }
}

TEST_F(MissionEnd, WhoeverLeavesIsNotHeldUpByAnOfferOfRepairs) {
    mission.Start({});
    mission.Do("key Escape \n wait screen PauseMenu");
    UIActions::ReturnToHomeScreenFromInGame();
    for (mission.Step(); Game::GetInstance(); mission.Step()) {
        KnightRepairButton::RepairKnight();  // its button is there to the end
        ASSERT_FALSE(ZRUIDialogManager::IsDialogActiveOrQueued());
    }
}

TEST_F(MissionEnd, WhoeverLeavesAtOnceIsNotHeldUpByTheWishForAReview) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    Results() = {.m_showReviewGameDialog = true};
    Open("ResultsScreen");
    mission.Do("wait reachable ResultsScreen/Buttons/Onward \n wait 0.2 \n tap ResultsScreen/Buttons/Onward");
    for (mission.Step(); Game::GetInstance(); mission.Step()) ASSERT_FALSE(ZRUIDialogManager::IsDialogActiveOrQueued());
}

TEST_F(MissionEnd, WhoeverLeavesAtOnceIsToldOfTheFullArmouryAfterTheNextCrates) {
    mission.Start({});
    mission.Do("fell the knight \n wait screen FailureScreen");
    Results() = {};
    Open("ResultsScreen");
    mission.Do("wait reachable ResultsScreen/Buttons/Onward");
    TestGame::Tuning().InventoryLimits.Low = 0;
    UIActions::ThrowInventoryCapDialogIfStatusWorsened();
    ASSERT_TRUE(ZRUIDialogManager::IsDialogQueued());
    mission.Do("wait 0.2 \n tap ResultsScreen/Buttons/Onward");
    for (mission.Step(); Game::GetInstance(); mission.Step()) ASSERT_FALSE(ZRUIDialogManager::IsDialogActiveOrQueued());
    UIActions::ThrowInventoryCapDialogIfStatusWorsened();
    EXPECT_TRUE(ZRUIDialogManager::IsDialogQueued());
}

TEST(MissionScreens, NoWayBackLeadsIntoTheHangar) {
    TestWorld world;
    PlayLines("set player past RS03 \n rate 30 \n mission RS01 \n key Escape \n wait screen PauseMenu \n wait 1");
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();  // with what visits to its pages have left there
    screens.SetBackScreen("PauseMenu", "OpenSalvage");
    screens.SetBackScreen("OpenSalvage", "VIP");
    screens.SetBackScreen("VIP", "Home");
    PlayLines("go to screen VIP \n wait screen VIP \n wait 1 \n key Escape \n wait screen PauseMenu");
}

TEST(MissionScreens, AShopThatARestartOvertakesDoesNotLeadBackIntoThePauseMenu) {
    TestWorld world;
    PlayLines(
        "set player past RS03 \n rate 30 \n mission RS01 \n key Escape \n wait screen PauseMenu \n wait 1 \n "
        "go to screen Shop \n wait screen Shop \n wait 1 \n key Escape \n wait screen PauseMenu \n wait 1");
    Game::GetInstance()->ExitUI(EExitUIType::Restart);
    PlayLines(
        "go to screen Shop \n wait screen PreMission \n wait 1 \n go to screen Shop \n wait screen Shop \n wait 1 \n "
        "key Escape \n wait screen PreMission");
}

TEST(MissionScreens, RandomTapsNeverLeaveThePlayerStuck) {
    constexpr int kRounds = 4, kTaps = 900, kMostInVain = 600;
    TestWorld world;
    const auto isFighting = [] { return Game::GetInstance() && Game::GetInstance()->IsInActiveState(); };
    PlayLines("set player past RS03 \n rate 30 \n set fitting gear");
    for (int round = 0; round < kRounds; ++round)
        for (const char* scene : {"key Escape \n wait screen PauseMenu",
                                  "find crate Superior 3 \n wait point 1 within 60 \n wait 2 \n "
                                  "fell the knight \n wait screen FailureScreen",
                                  "finish skilled"}) {
            SCOPED_TRACE(fmt::format("round {}: {}", round, scene));
            PlayLines(fmt::format("mission RS01 \n {}", scene));
            std::string screen;
            int inVain = 0;
            for (int tap = 0; tap < kTaps && Game::GetInstance(); ++tap) {
                PlayLines(fmt::format("{} \n step {}", tap % 9 == 8 ? "key Escape" : RandomTap(tap % 4 != 0),
                                      SharedRandom::Range(1, 30)));
                const std::string now = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
                inVain = isFighting() || now != screen ? 0 : inVain + 1;
                screen = now;
                ASSERT_LT(inVain, kMostInVain) << screen;
            }
            ASSERT_TRUE(world.PlayUntil([] {
                return Game::GetInstance() || ZRUIScreenManager::GetInstance().IsActive();  // in the hangar again
            }));
        }
}

TEST_F(MissionEnd, ARowOfCratesShowsFiveAndTheyShareItsWidth) {
    mission.Load(R"(<object name="Page" rect="fill"><Canvas/><template src="mission/CrateRow"/></object>)");
    for (const int count : {7, 2, 0}) {
        ItemList crates = Crates(count);
        mission.Get<LostLootDisplay>("CrateRow").Show(crates);
        const auto shown = mission.Find("CrateRow/Row").GetAllBelow<LostLootItem>();
        EXPECT_EQ(std::ssize(shown), std::min(count, 5));
        if (count != 7) continue;
        mission.Step(2);
        EXPECT_EQ(UIRect::Of(shown.front()->Object()).Width(), 71);  // 500 / 7
    }
}

}  // namespace
