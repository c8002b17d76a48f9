#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/runtime/animation/AnimationEvents.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/frontend/UIScreen_GameServices.h"
#include "game/shell/frontend/UIScreen_Home.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FakeCloud.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
#include "tests/support/TestGame.h"

namespace {

struct Hangar : TestGame {
    static void Open(std::string_view screen = "Home") {
        PlayLines(fmt::format("set player past \n scene FrontEnd \n wait screen {} \n wait 1", screen));
    }
    static std::shared_ptr<const PeriodicChallengeData> RunningEvent(const std::string& id) {
        const auto data = std::make_shared<PeriodicChallengeData>();
        data->m_challengeID = id;
        if (id == "Multiplayer") data->m_ChallengeDef.SpecialType = id;
        data->m_ChallengeDef.RetryCosts = {0};
        data->m_ChallengeState.Active = true;
        data->m_ChallengeState.StartDate = DateTime::UtcNow().AddHours(-1);
        data->m_ChallengeState.EndDate = DateTime::UtcNow().AddHours(1);
        return data;
    }
    // Whether a gift was offered. One that is accepted is unpacked at once.
    bool AnswerGift(bool accept) {
        world.Play(1);
        UIDialog_GenericRewardsPending& dialog = *UIDialog_GenericRewardsPending::FindListed();
        if (!dialog.IsOpen()) return false;
        accept ? dialog.OnPressedAcceptReward() : dialog.Close();
        for (const RewardPtr& reward : RewardList(Hub().GetRewardSystem().GetPendingRewards())) {
            unpackedSeeds.insert(reward->RandomSeed());
            Hub().GetRewardSystem().OpenPendingReward(reward);
        }
        return true;
    }
    std::set<int> unpackedSeeds;
    static FrontEnd& Host() { return *FrontEnd::GetInstance(); }
    static Vec3 Eye() { return Host().Get3DCamera()->Object().Position(); }
    static bool IsAt(std::string_view position) {
        return glm::distance(Eye(), Host().GetCameraPositionObject(position)->Position()) < 0.01f;
    }
};

TEST_F(Hangar, OpensOnHomeWhenTheWishedScreenIsUnknown) {
    FrontEnd::SetReturnToFEScreen("Nowhere");
    Open();
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
    EXPECT_GT(Profile().GetGearScore(), 0);

    FrontEnd::SetReturnToFEScreen("Settings");
    Open("Settings");
}

TEST_F(Hangar, TheNewsOfAnUpdateWaitForTheNamingAndAreShownOnce) {
    const int older = ZRVersionNumber::GetCurrentVersionNumber().ToInt() - 1000;
    ZRFile::Save(GameData::c_filename, fmt::format("SaveVersion=I:15\nFeaturesVersion=I:{}", older));
    Hub().LoadGame();
    PlayLines(
        "scene FrontEnd \n wait screen EnterName \n hear out UJ00Welcome \n tap Done \n wait screen Customise \n "
        "tap Finish \n wait screen Home \n hear out UJ01Campaign_01");
    Global::ReturnToFrontEnd();
    PlayLines("wait scene LoadingScreen \n wait scene FrontEnd \n step 2");
    const float lens = Host().Get3DCamera()->fieldOfView;
    PlayLines("wait screen UpdateInfo \n wait 1");
    EXPECT_EQ(Host().Get3DCamera()->fieldOfView, lens) << "the first view stands still";
    PlayLines("key Escape \n wait screen Home");
    Global::ReturnToFrontEnd();
    PlayLines("wait scene LoadingScreen \n wait screen Home");
}

TEST_F(Hangar, AfterAnEventItOpensOnThatEventWhileItLasts) {
    FakeBackEnd server;
    PeriodicChallengeCollection& events = Hub().GetPeriodicChallengeCollection();
    events.Apply({RunningEvent("DailyChallenge")});
    const auto event = events.GetChallengeByID("DailyChallenge");
    PlayLines("set player past HB02");
    GameDataUnlocking::UnlockAllMissions();
    ASSERT_TRUE(Hub().BeginPeriodicChallenge(event));
    Hub().EndLoadoutSwapState();

    Open("EventDetails");
    EXPECT_TRUE(IsAt("FEScreen_EventDetails"));
    PlayLines("key Escape \n wait screen EventsOverview \n key Escape \n wait screen Home \n skip 2 hours");
    Global::ReturnToFrontEnd();
    PlayLines("wait scene LoadingScreen \n wait screen Home");
}

TEST_F(Hangar, ASpecialLiveryOutlastsTheHomeScreen) {
    PlayLines("set livery LP50");
    Open();
    EXPECT_TRUE(Hub().GetMainKnightState()->IsFullyLiveried());
}

TEST_F(Hangar, TheKnightTurnsForARivalWithoutAJump) {
    Open();
    const SceneObject& knight = *Host().GetActivePlayerKnight();
    const Vec3 ahead = knight.Forward();
    Vec3 last = ahead;
    Host().SetupKnight(FEKnightLocation::Multiplayer, nullptr, false);
    for (int frame = 0; frame < 30; ++frame) {
        world.Step();
        ASSERT_GT(glm::dot(last, knight.Forward()), std::cos(glm::radians(3.f)));
        last = knight.Forward();
    }
    EXPECT_LT(glm::dot(ahead, knight.Forward()), std::cos(glm::radians(30.f)));
}

TEST_F(Hangar, TheLiftTellsWhenItHidesItsGuestAndWhenItIsOpen) {
    Open();
    Animator& lift = *Host().GetNPCKnightLiftAnimator();
    const SceneObject& shutter = *lift.Object().FindChild("Shutter");
    std::string heard;
    lift.Object().Get<ZRAnimationFinishedEvent>()->SetFinishedCallback(
        [&](int event) { heard += fmt::format("{}@{:.1f} ", event, shutter.LocalScale().y); }, false);
    for (const char* trigger : {"IntroKnight", "SwitchKnight"}) {
        lift.SetTrigger(trigger);
        world.Play(3);
    }
    EXPECT_EQ(heard, "2@0.0 1@1.0 2@0.0 ");
}

TEST_F(Hangar, PhotoModeZoomsPansAndRollsAndLeavesNoTrace) {
    Open();
    const SceneObject& camera = Host().Get3DCamera()->Object();
    const SceneObject& close = *Host().GetCameraPositionObject("FEScreen_NameKnight");
    const Vec3 home = Eye();
    Host().EnablePhotoModeCamera(true, close.Name(), "Nowhere");
    Host().SetPhotoModeCameraParams(0.5f, 0, {});
    world.Step();
    EXPECT_LT(glm::distance(Eye(), (home + close.Position()) / 2.f), 0.01f);
    EXPECT_FLOAT_EQ(camera.Get<OffCenterProjection>()->YOfs, -0.04f);

    const auto degreesOff = [&](Vec3 axis) {
        return glm::degrees(std::acos(std::min(1.f, glm::dot(camera.Rotation() * axis, close.Rotation() * axis))));
    };
    Host().SetPhotoModeCameraParams(1, 1, {});
    world.Step();
    EXPECT_NEAR(degreesOff(Math::kUp), 20, 0.1f);
    Host().SetPhotoModeCameraParams(1, 0, {10, 0});
    world.Step();
    EXPECT_NEAR(degreesOff(Math::kUp), 0, 0.1f);
    EXPECT_NEAR(degreesOff(Math::kRight), 10, 0.1f);

    Host().EnablePhotoModeCamera(false, "", "");
    world.Step();
    EXPECT_TRUE(IsAt("FEScreen_Home"));
    EXPECT_EQ(camera.Get<OffCenterProjection>()->YOfs, 0);
}

TEST_F(Hangar, OneGlideLeadsToThePhotosAndOneBack) {
    Open();
    PlayLines("size 1024 768 \n step 2");  // where the photo mode's lens is another
    const Camera& camera = *Host().Get3DCamera();
    for (const char* way : {"go to screen KnightPhoto", "key Escape"}) {
        const Vec3 start = Eye();
        const float lens = camera.fieldOfView;
        PlayLines(way);
        ASSERT_TRUE(world.PlayUntil([&] { return Eye() != start; }));
        world.Play(0.25f);
        const float lensHalfWay = camera.fieldOfView;
        world.Play(0.3f);
        const Vec3 end = Eye();
        EXPECT_NEAR(lensHalfWay, (lens + camera.fieldOfView) / 2, 1) << way;
        world.Play(1);
        EXPECT_LT(glm::distance(Eye(), end), 0.001f) << way;
    }

    PlayLines("go to screen KnightPhoto");
    const Vec3 home = Eye();
    ASSERT_TRUE(world.PlayUntil([&] { return Eye() != home; }));
    PlayLines("go to screen Shop \n wait screen Shop \n wait 1");  // it overtakes the photos
    EXPECT_TRUE(IsAt("FEScreen_Shop"));
}

TEST_F(Hangar, TheCameraGlidesOrJumpsAndTakesTheNarrowViewOnANarrowScreen) {
    Open();
    ASSERT_TRUE(IsAt("FEScreen_Home"));
    Host().ChangeCamera("Nowhere", true);
    world.Play(1);
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    Host().ChangeCamera("FEScreen_ViewKnight", false);
    world.Play(0.25f);
    EXPECT_FALSE(IsAt("FEScreen_Home") || IsAt("FEScreen_ViewKnight"));
    world.Play(0.3f);
    EXPECT_TRUE(IsAt("FEScreen_ViewKnight"));

    PlayLines("size 1024 768 \n step 2");
    EXPECT_TRUE(IsAt("FEScreen_ViewKnight_43"));
    PlayLines("size 2340 1080 \n step 2");
    EXPECT_TRUE(IsAt("FEScreen_ViewKnight"));
    EXPECT_LT(FrontEnd::GetAspectModifier(), 0);
}

TEST_F(Hangar, ASquareWindowShowsAsMuchFromLeftToRightAsAFourToThreeOne) {
    Open();
    const Camera& camera = *Host().Get3DCamera();
    const auto width = [&] { return std::tan(glm::radians(camera.fieldOfView / 2)) * camera.Aspect(); };
    PlayLines("size 1024 768 \n step 2");
    const float expected = width();
    PlayLines("size 768 768 \n step 2");
    EXPECT_NEAR(width(), expected, 0.001f);
}

TEST_F(Hangar, BetweenTwoPlacesTheCameraCutsWhenTheScreenChanges) {
    Open();
    Host().GetCameraPositionObject("FEScreen_Shop")->SetTag("Elsewhere");
    Host().ChangeCamera("FEScreen_Shop", false);
    world.Play(2);
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    Host().ChangeCamera("FEScreen_Shop", true);  // an instant change waits for nothing
    world.Step();
    EXPECT_TRUE(IsAt("FEScreen_Shop"));

    ZRUIScreenManager::ActivateScreen("Settings");
    for (int frame = 0; frame < 60; ++frame) {
        world.Step();
        ASSERT_TRUE(IsAt("FEScreen_Shop") || IsAt("FEScreen_Crafting")) << frame;
    }
    EXPECT_TRUE(IsAt("FEScreen_Crafting"));
}

TEST_F(Hangar, TheSupplyRunsGlobeIsLitFromWhereItIsSeen) {
    Open();
    PlayLines("go to screen SupplyRun \n wait 1");
    const auto shine = [](const Light* light) {
        return light->kind == Light::Kind::Directional ? light->intensity : 0;
    };
    const Light& sun = **std::ranges::max_element(Light::All(), {}, shine);
    EXPECT_GT(glm::dot(sun.Object().Forward(), Host().Get3DCamera()->Object().Forward()), 0.5f);
}

TEST_F(Hangar, ADragCirclesTheKnightUnlessItBeginsOnAButton) {
    Open();
    PlayLines("drag ToSettings 300 300 \n wait 0.5");
    EXPECT_TRUE(IsAt("FEScreen_Home"));

    const Vec3 chest = Host().GetActivePlayerKnight()->Position() + Math::kUp * 5.f;
    const float distance = glm::distance(Eye(), chest);
    PlayLines("drag 640 300 900 300 \n wait 1 \n expect screen Home");  // it is no tap on the knight
    EXPECT_GT(glm::distance(Eye(), Host().GetCameraPositionObject("FEScreen_Home")->Position()), 5);
    EXPECT_NEAR(glm::distance(Eye(), chest), distance, 0.01f);

    for (int swipe = 0; swipe < 5; ++swipe) PlayLines("swipe 640 500 640 150");
    EXPECT_GT(Eye().y, 0.5f) << "under the floor";
}

TEST_F(Hangar, TheCloudsGameBringsItsKnightAndOpensItsButtons) {
    PlayLines("set player past HB02");
    Profile().SetKnightName("Wayfarer");
    Hub().GetMainKnightState()->ApplySpecialLivery("LP47");
    PlayLines("scene Preloader \n wait screen Home \n wait 1");
    world.Restart();
    PlayLines(
        "set new device Tablet \n set player past \n scene Preloader \n wait dialog UIDialog_SaveConflict \n wait 0.5");
    const auto ostrevan = [] {
        return Host().GetKnightObject(KnightModel::MeshType::OstrevanKnight, {}, NPCType::PlayerKnight);
    };
    EXPECT_NE(Host().GetActivePlayerKnight(), ostrevan());
    PlayLines("tap Cloud/Choose \n wait dialog DialogDef_ConfirmCloudSave \n wait 0.5 \n tap ButtonA \n wait 2");
    EXPECT_EQ(Host().GetActivePlayerKnight(), ostrevan());
    AnswerGift(false);
    world.Play(1);
    PlayLines("expect text Wayfarer \n tap ToQuests \n wait screen Quests");
}

TEST_F(Hangar, LeavingSavesAndMinimisesOrQuits) {
    Open();
    Profile().SetKnightName("Kept");
    PlayLines("key Escape \n wait dialog DialogDef_ConfirmExitGame \n wait 0.5 \n tap ButtonA \n step 2");
    EXPECT_TRUE(world.GetEngine().IsPaused());
    PlayLines(
        "expect saved Player.KnightName Kept \n expect no quit \n resume \n wait 1 \n key Escape \n wait dialog \n"
        "wait 0.5 \n tap ButtonC \n expect quit");
}

TEST_F(Hangar, AnEscapeThatANoticeOvertakesDoesNotAskToLeaveLater) {
    Open();
    PlayLines(
        "key down Escape \n open dialog DialogDef_InventoryLimits \n step \n key up Escape \n wait 1 \n tap ButtonB \n"
        "wait 1 \n expect no dialog");
}

TEST_F(Hangar, TheDevelopersScreensExistOnlyWithTheirOption) {
    Open();
    PlayLines("expect object ToDevMenu inactive");
    for (const char* screen : {"DevMenu", "DevMissions", "DevLoot", "ScreenIndex"}) {
        ZRUIScreenManager::ActivateScreen(screen);
        PlayLines(fmt::format("wait 1 \n expect no screen {}", screen));
    }
    world.TakeErrors();
    world.Restart();
    PlayLines("set option developer");
    Open();
    PlayLines("tap ToDevMenu \n wait screen DevMenu");
}

TEST_F(Hangar, TheNewsAreLeafedThroughAndTheReadMarkNeverFalls) {
    const auto news = std::make_shared<NewsData>();
    for (const auto& [index, text] : {std::pair{3, "STR_OPENING_1"}, {7, "STR_OPENING_2"}}) {
        NewsScene& page = news->NewsSceneList.emplace_back();
        page.Index = index;
        page.CustomScene = {.Layout = "Dispatch", .StringsBlock = "TextBlock_Main", .Strings = {"STR_OK", text}};
    }
    Open();
    ZRXmlResources::Instance().Remove("NewsData");
    ZRXmlResources::Instance().Add("NewsData", news);
    PlayLines(
        "go to screen News \n wait screen News \n expect text \"For a thousand years\" \n expect no reachable Action");
    EXPECT_EQ(Hub().GetSettings().NewsIndexRead, 3);
    EXPECT_FALSE(world.Get<Button>("News/Previous").IsInteractable());
    PlayLines("tap News/Next \n wait text \"Then the Zovov\" within 1 \n wait 0.5");
    EXPECT_FALSE(world.Get<Button>("News/Next").IsInteractable());
    PlayLines("tap News/Previous \n wait text \"For a thousand years\" within 1");
    EXPECT_EQ(Hub().GetSettings().NewsIndexRead, 7);
    world.Get<Button>("News/Next").Select();
    PlayLines("key Return \n wait 0.2 \n expect selected News/Previous");
}

TEST_F(Hangar, EachQuestSlotHasAPanelAndTheLastNoRule) {
    Open();
    PlayLines("go to screen Quests \n wait screen Quests");
    std::string rules;
    for (const UIQuestPanel* panel : Scenes::FindAll<UIQuestPanel>())
        rules += panel->Object().FindChild("Rule")->IsActive() ? "-" : ".";
    EXPECT_EQ(rules, "---.");
}

TEST_F(Hangar, AScreensToolTipsGoWithATapOnceTheyAreFullyShown) {
    world.Load(R"(<object name="Page"><UIFrontEndScreen m_interventionToolTips="Tips"/>
        <object name="Tips" active="false"><CanvasGroup/><ZRUITweener duration="0.5" AlphaTween="Linear"/></object></object>)");
    auto& screen = world.Get<UIFrontEndScreen>("Page");
    const auto shownAfterATap = [&] {
        PlayLines("mouse down Left");
        for (int frame = 0; frame < 60; ++frame) screen.Process(0), world.Step();
        PlayLines("mouse up Left");
        return world.Find("Tips").IsActive();
    };
    for (int time = 0; time < 2; ++time) {
        screen.TriggerInterventionToolTips();
        EXPECT_TRUE(shownAfterATap());
        EXPECT_FALSE(shownAfterATap());
    }
}

// What waits for the player at home

TEST_F(Hangar, TheSuppliesButtonCountsWhatIsFreeOrTellsWhenSomethingWillBe) {
    PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n step 2");
    const auto shown = [&](std::string_view badge) {
        return world.Find(fmt::format("ToLootScreen/{}", badge)).GetBelow<TextLabel>();
    };
    ASSERT_TRUE(shown("Notifier"));
    EXPECT_EQ(shown("Notifier")->Text(), "1");
    EXPECT_FALSE(shown("Timer"));

    SupplyRun::SetNextFreeSalvage();
    world.Step(2);
    EXPECT_FALSE(shown("Notifier"));
    EXPECT_TRUE(shown("Timer"));
    TimeSpan due;
    EXPECT_EQ(UIScreen_Home::GetNumSuppliesScreenClaimableItemsOrNextDue(due), 0);
    EXPECT_TRUE(due > TimeSpan::Zero() && due <= SupplyRun::GetLeftTime());
}

TEST_F(Hangar, TheCloudIsAskedEveryFiveMinutesAndAfterAResume) {
    FakeCloud cloud;
    PlayLines("set player past \n scene Preloader \n wait screen Home \n wait 1");
    for (const auto& [lines, reads] :
         {std::pair{"skip 0.08 hours", 0}, {"skip 0.005 hours", 1}, {"pause \n step 1 \n resume", 1}}) {
        cloud.requests.clear();
        PlayLines(fmt::format("{} \n wait 1", lines));
        EXPECT_EQ(std::ranges::count(cloud.requests, "read"), reads) << lines;
    }
}

TEST_F(Hangar, AScreenAskedForBeforeTheFrontEndWasThereFollowsHome) {
    UIActions::GoToScreen("Settings");
    Open("Settings");
    PlayLines("key Escape \n wait screen Home \n wait 2 \n expect screen Home");
}

TEST_F(Hangar, WhatTheServerAndTheOfferwallOweWaitsForDialogsAndAConflict) {
    struct Server final : FakeBackEnd {
        void RequestPendingRewards(RewardsCallback) override { ++asked; }
        int asked = 0;
    };
    const auto rewards = [] { return ServerRewardManager::GetInstance().GetPendingRewardDataCount(); };
    PlayLines("set player past HB02 \n scene Preloader \n wait screen Home \n wait 1");
    world.Restart();
    PlayLines("set new device Tablet \n set player past");
    SignInToGamesService();
    Server server;
    server.signedIn = false;
    ServerRewardManager::GetInstance().OnNRewardsPendingAvailable({{.ServerRewardUID = "1"}, {.ServerRewardUID = "2"}});
    const auto owesGold = [] { return Profile().GetOfferwallPendingGold() > 0; };
    Profile().IncrementOfferwallPendingGold(70);
    PlayLines("scene Preloader \n wait dialog UIDialog_SaveConflict \n wait 1");
    EXPECT_TRUE(rewards() == 2 && owesGold());
    PlayLines("tap Cloud/Choose \n wait dialog DialogDef_ConfirmCloudSave \n wait 0.5");
    EXPECT_TRUE(rewards() == 2 && owesGold());
    PlayLines("tap ButtonA");
    for (int left = 2; left > 0; --left) {
        PlayLines("wait dialog UIDialog_ServerRewardsPending \n wait 0.6");
        Profile().IncrementOfferwallPendingGold(70);  // the chosen game had none
        EXPECT_TRUE(rewards() == left && owesGold());
        PlayLines("tap Accept");
    }
    AnswerGift(false);
    world.Play(1);
    EXPECT_TRUE(rewards() == 0 && !owesGold());
    PlayLines("wait dialog UIDialog_AdReward \n wait 0.6 \n tap Close \n wait crates open within 30 \n tap Continue");
    PlayLines("wait screen Home \n wait 1");

    EXPECT_EQ(server.asked, 0);
    server.signedIn = true;
    world.Play(1);
    EXPECT_EQ(server.asked, 1);
}

TEST_F(Hangar, WhatTheServerTheOfferwallAndThePassOweWaitsForTheCloudsAnswer) {
    FakeVideos adverts;
    FakeCloud cloud;
    cloud.slow = true;
    FakeBackEnd server;
    SignInToGamesService();
    ServerRewardManager::GetInstance().OnNRewardsPendingAvailable({{.ServerRewardUID = "1"}});
    ZRStoreManager::GetInstance().PendingLocalRewards() = {"LevelUpGold"};
    Open();
    PlayLines("wait 2 \n expect no dialog");
    ASSERT_EQ(cloud.requests, std::vector<std::string>{"read"});
    EXPECT_EQ(adverts.creditRequests, 0);
    cloud.AnswerNext();
    PlayLines("wait dialog UIDialog_ServerRewardsPending within 1");
    EXPECT_EQ(adverts.creditRequests, 1);
}

TEST_F(Hangar, OneAdvertFollowsAStoryMissionIfTheServerWantsIt) {
    FakeVideos adverts;
    Open();
    const struct {
        bool wanted, played;
        int shown;
    } visits[] = {{false, true, 0}, {true, false, 0}, {true, true, 1}, {true, false, 1}};
    for (const auto& [wanted, played, shown] : visits) {
        PlayLines("tap ToSettings \n wait screen Settings");
        NakamaSalesManager::GetInstance()
            .GetServerVariable(NakamaSalesManager::ServerVarTypes::showHomeInterstitial)
            ->SetValueFromObject(wanted);
        if (played) Hub().SetJustPlayedStory();
        PlayLines("key Escape \n wait screen Home \n wait 0.5");
        EXPECT_EQ(adverts.interstitialsShown, shown);
    }
}

TEST_F(Hangar, TheLiveryGiftWaitsForDuelsToOpenAndComesOnce) {
    Open();
    EXPECT_FALSE(AnswerGift(false));
    GameDataUnlocking::UnlockAllMissions();
    EXPECT_TRUE(AnswerGift(false));
    EXPECT_FALSE(AnswerGift(false));
}

TEST_F(Hangar, TheEmblemGiftNeedsItsEventAndTheServerAndIsNotGivenTwice) {
    const struct {
        bool event, server, accept, offered;
    } visits[] = {{true, false, false, false},
                  {false, true, false, false},
                  {true, true, false, true},
                  {true, true, true, true},
                  {true, true, false, false}};
    for (const auto& [event, server, accept, offered] : visits) {
        Hub();
        NakamaSalesManager::GetInstance()
            .GetTimedEvent(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR)
            ->SetEndTimeUTC(event ? DateTime::UtcNow().AddDays(1) : DateTime());
        if (server) NManager::SetActivationStatus(NakamaActivationStatus::Active);
        Open();
        ASSERT_EQ(AnswerGift(accept), offered);
        ASSERT_FALSE(AnswerGift(accept));
        SaveAndRestart();
    }
}

TEST_F(Hangar, TheButtonsOfEventsAndDuelsSayWhyTheyAreLockedAndOpenWithTheServer) {
    const auto padlocks = [&] {
        world.Step(2);
        return world.Get<Image>("ToEventsOverview/Padlock").IsEnabled() +
               world.Get<Image>("ToMultiplayer/Padlock").IsEnabled();
    };
    SignInToGamesService();
    Open();
    EXPECT_EQ(padlocks(), 2);
    PlayLines(
        "tap ToMultiplayer \n wait text \"more story missions to open the duels\" within 1 \n expect screen Home");
    GameDataUnlocking::UnlockAllMissions();
    AnswerGift(false);
    PlayLines("pause \n step 1 \n resume \n tap 420 130 \n wait 1");
    EXPECT_EQ(padlocks(), 2);
    PlayLines("tap ToMultiplayer \n wait text \"no connection\" within 1 \n tap 420 130 \n wait 1");

    Profile().SetLastSocialLoginType("None");
    EXPECT_EQ(padlocks(), 0);
    for (const char* button : {"ToEventsOverview", "ToMultiplayer"})
        PlayLines(fmt::format("tap {} \n wait screen SocialLogin within 2 \n key Escape \n wait screen Home", button));
    Profile().SetLastSocialLoginType("GPGS");
    EXPECT_EQ(padlocks(), 2);

    FakeBackEnd server;
    PlayLines("tap ToMultiplayer \n wait text \"No season of duels\" within 1 \n tap 420 130 \n wait 1");
    PeriodicChallengeCollection& events = Hub().GetPeriodicChallengeCollection();
    events.Apply({RunningEvent("DailyChallenge"), RunningEvent("Multiplayer")});
    EXPECT_EQ(padlocks(), 0);
    PlayLines("tap ToEventsOverview \n wait screen EventsOverview within 2 \n key Escape \n wait screen Home");
    PlayLines("tap ToMultiplayer \n wait screen EventDetails within 2");
    EXPECT_EQ(Hub().GetActivePeriodicChallenge(), events.GetChallengeByID("Multiplayer").get());
}

TEST_F(Hangar, CratesAndLooseRewardsOpenTheCrateScreenOnceNoDialogIsUp) {
    const std::function<void()> gains[] = {
        [] { Hub().GetInventory().AddItem(MakeCrate(ItemSlot::Shield, 1)); },
        [] {
            RewardSystem& rewards = Hub().GetRewardSystem();
            rewards.AddPendingReward(rewards.CreateRewardInstance("Mission_RepeatableReward", "Story", 1));
        },
    };
    for (const auto& gain : gains) {
        Open();
        PlayLines("open dialog UIDialog_ScoringAdvice \n wait dialog");
        gain();
        PlayLines("wait 1 \n expect screen Home \n key Escape \n wait screen OpenSalvage");
        world.Restart();
    }
}

TEST_F(Hangar, ANewVersionIsAnnouncedOnceAfterAnIdleMoment) {
    Open();
    PlayLines("tap ToSettings \n wait screen Settings");
    ServerSettingsInterface::Set("LatestVersion", "99.0.0.0");
    PlayLines(
        "wait 1 \n key Escape \n wait screen Home \n wait 0.3 \n expect no dialog \n"
        "wait dialog DialogDef_NewVersion within 1 \n wait 0.5 \n key Escape \n wait 3 \n expect no dialog");
}

TEST_F(Hangar, ThePassesRewardsComeOneAtATimeAndAreNotAlwaysTheSame) {
    Open();
    for (size_t gifts = 1; gifts <= 3; ++gifts) {
        ZRStoreManager::GetInstance().PendingLocalRewards() = {"LevelUpGold"};
        ASSERT_TRUE(AnswerGift(false)) << "it waits until it is accepted";
        ASSERT_TRUE(AnswerGift(true));
        PlayLines("wait screen Home");
        ASSERT_FALSE(AnswerGift(true));
        EXPECT_EQ(unpackedSeeds.size(), gifts);
    }
}

// With keys, one press too many must never be the answer that cannot be taken back.
TEST_F(Hangar, AQuestionBeginsOnItsOwnAnswerWhateverWasPressedInTheLast) {
    Open();
    PlayLines(
        "open dialog DialogDef_InventoryLimits \n wait dialog \n wait 0.5 \n key Return \n wait selected ButtonA");
    PlayLines("key Return \n wait no dialog \n open dialog DialogDef_ConfirmLocalSave \n wait dialog \n wait 0.5");
    PlayLines("expect selected ButtonB");
}

TEST_F(Hangar, LoggingInPaysOnceOnSuccessAndTheServerStillHearsOfIt) {
    int heard = 0;
    auto& callback = ZRFacebookInterface::GetInstance().m_facebookLoginCallback;
    callback = [&](bool, bool) { ++heard; };
    auto& screen = SceneObject::Create("GameServices").Add<UIScreen_GameServices>();
    const auto goldFrom = [&](bool success) {
        const int before = Profile().GetCurrency(ECurrencyType::Hard);
        callback(success, true);
        return Profile().GetCurrency(ECurrencyType::Hard) - before;
    };
    screen.Enter();
    EXPECT_EQ(goldFrom(false), 0);
    screen.Exit();
    EXPECT_EQ(goldFrom(true), 0);
    screen.Enter();
    EXPECT_GT(goldFrom(true), 0);
    EXPECT_EQ(goldFrom(true), 0);
    EXPECT_EQ(heard, 4);
}

}  // namespace
