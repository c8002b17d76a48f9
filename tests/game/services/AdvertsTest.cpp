#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/OfferwallProvider.h"
#include "game/services/adverts/ThirdPartyGamePause.h"
#include "game/services/adverts/ZRAdvertisingInterstitial.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/simulated/SimulatedAdverts.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Adverts : TestGame {
    void Watch(std::string name = "") {
        ZRAdvertisingRewardedVideo::DisplayVideoAdvert(
            [this, name](bool allowed) { heard.push_back(name + (allowed ? "reward" : "nothing")); },
            [this, name] { heard.push_back(name + "closed"); });
    }
    std::vector<std::string> TakeHeard() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
};

}  // namespace

TEST_F(Adverts, AVideoPaysOnceWhenItWasSeenAndClosedInEitherOrder) {
    SimulatedAdverts service;
    EXPECT_FALSE(ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable());
    ZRAdvertising::Init("");
    ZRAdvertising::Init("");
    world.Step();
    EXPECT_TRUE(ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable());
    const std::vector<std::string> paid{"reward", "closed"}, nothing;
    for (const auto& [outcome, told] :
         {std::pair{"pay", paid}, {"paylate", paid}, {"close", nothing}, {"fail", nothing}}) {
        SCOPED_TRACE(outcome);
        service.Order(outcome, 0);
        Watch();
        EXPECT_TRUE(ZRAdvertisingRewardedVideo::IsVideoPlaying());
        EXPECT_THAT(TakeHeard(), IsEmpty()) << "never inside the call";
        world.Step();
        EXPECT_EQ(TakeHeard(), told);
        EXPECT_FALSE(ZRAdvertisingRewardedVideo::IsVideoPlaying());
        service.videoRewarded.Emit("");
        EXPECT_EQ(TakeHeard(), outcome == std::string("close") ? paid : nothing)
            << "a late word still counts for that video";
    }
}

TEST_F(Adverts, AnalyticsHearsOfEveryVideoOnceHoweverItEnded) {
    RecordedEvents events;
    SimulatedAdverts service;
    ZRAdvertising::Init("");
    constexpr AdvertPoint kPoint{.name = "Here"};
    for (const auto& [outcome, told] : {std::pair{"close", "supersonicAdClosed False"},
                                        {"pay", "supersonicAdClosed True"},
                                        {"paylate", "supersonicAdClosed True"},
                                        {"close", "supersonicAdClosed False"}}) {
        service.Order(outcome, 0);
        kPoint.ShowVideo([&](bool allowed) { kPoint.RecordFinished(allowed); }, [&] { kPoint.RecordClosed(); });
        world.Step();
        EXPECT_THAT(events.Take("supersonicAdRewarded"), ElementsAre(told)) << outcome;
    }
}

TEST_F(Adverts, ANewRequestTakesThePlaceOfTheLast) {
    FakeVideos service;
    service.pays = false;
    Watch("first ");
    service.pays = true;
    Watch("second ");
    EXPECT_THAT(TakeHeard(), ElementsAre("second reward", "second closed"));
}

TEST_F(Adverts, ARequestDuringAVideoIsPaidByThatVideo) {
    SimulatedAdverts service;
    ZRAdvertising::Init("");
    Watch("first ");
    world.Step(2);
    Watch("second ");
    world.Step(2);
    EXPECT_THAT(world.TakeWarnings(), ElementsAre(HasSubstr("another advert is being shown")));
    EXPECT_TRUE(ZRAdvertisingRewardedVideo::IsVideoPlaying());
    PlayLines("wait text \"Reward earned\" \n tap AdvertPage/Frame/Close \n step 2");
    EXPECT_THAT(TakeHeard(), ElementsAre("second reward", "second closed"));
    EXPECT_FALSE(ZRAdvertisingRewardedVideo::IsVideoPlaying());
}

TEST_F(Adverts, OneMorePressOfTheKeyThatBeganAVideoDoesNotEndIt) {
    SimulatedAdverts service;
    ZRAdvertising::Init("");
    Watch();
    world.Step(2);
    PlayLines("key Return \n step 2 \n key Return \n step 2 \n expect object AdvertPage active");
    PlayLines("wait text \"Reward earned\" \n step 2 \n key Return \n step 2");
    EXPECT_THAT(TakeHeard(), ElementsAre("reward", "closed"));
}

TEST_F(Adverts, AnAdvertBetweenScreensFreezesTheGameAndTheNextIsLoadedAtItsEnd) {
    world.Load("<object><ThirdPartyGamePause/></object>");
    SimulatedAdverts service;
    ZRAdvertising::Init("");
    EXPECT_FALSE(ZRAdvertisingInterstitial::IsInterstitialAdvertAvailable());
    world.Step();
    EXPECT_TRUE(ZRAdvertisingInterstitial::IsInterstitialAdvertAvailable());

    ZRAdvertisingInterstitial::DisplayInterstitialAdvert();
    EXPECT_EQ(Time::Scale(), 1);
    world.Step();
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FALSE(ZRAdvertisingInterstitial::IsInterstitialAdvertAvailable());
    service.Order("fail", 0);
    PlayLines("wait reachable AdvertPage/Frame/Close \n tap AdvertPage/Frame/Close \n step 2");
    EXPECT_EQ(Time::Scale(), 1);
    ZRAdvertisingInterstitial::DisplayInterstitialAdvert();
    world.Step(3);
    EXPECT_EQ(Time::Scale(), 1) << "none could be loaded";

    service.Order("pay", 0);
    ZRAdvertisingInterstitial::DisplayInterstitialAdvert();  // loads it first
    world.Step(2);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(ZRAdvertisingInterstitial::IsInterstitialAdvertAvailable());
}

TEST_F(Adverts, EveryProviderHasItsKeyAndEachUnitStartsOnce) {
    FakeVideos service;
    ZRAdvertising::Init("Vungle");
    ZRAdvertising::Init("Nobody");
    ASSERT_EQ(service.keys.size(), 3u);
    EXPECT_NE(service.keys[1], service.keys[0]);
    EXPECT_EQ(service.keys[2], service.keys[0]);
    EXPECT_EQ(service.units.size(), 3u);
}

TEST_F(Adverts, TheGameGoesOnAsItWasAndNeverLosesItsCameras) {
    world.Load(R"(<object name="On"><Camera/></object><object name="Off"><Camera enabled="false"/></object>
                  <object><ThirdPartyGamePause/></object>)");
    ThirdPartyGamePause& game = *ThirdPartyGamePause::GetInstance();
    Camera& camera = world.Get<Camera>("On");
    const auto seen = [&] { return std::pair(camera.IsEnabled(), Time::Scale()); };
    for (const float scale : {1.f, 0.f, 0.3f}) {
        Time::SetScale(scale);
        game.PauseGameContext();
        game.PauseGameContext();
        EXPECT_EQ(seen(), std::pair(false, 0.f));
        game.ResumeGameContext();
        EXPECT_EQ(seen(), std::pair(true, scale));
    }
    game.PauseGameContext();
    Time::SetScale(0.5f);  // somebody means it
    game.ResumeGameContext();
    EXPECT_EQ(seen(), std::pair(true, 0.5f));
    camera.SetEnabled(false);
    game.ResumeGameContext();
    EXPECT_FALSE(camera.IsEnabled()) << "nothing had been frozen";
    EXPECT_FALSE(world.Get<Camera>("Off").IsEnabled());
}

TEST_F(Adverts, WhatTheOffersEarnIsPendingUntilItCanBeGiven) {
    FakeVideos service;
    OfferwallProvider& offers = OfferwallProvider::GetInstance();
    const auto credit = [&](const char* credits) { service.offerwallCredited.Emit(*JsonValue::Parse(credits)); };
    credit(R"({"credits": "250", "totalCredits": 900})");
    credit(R"({"credits": 50})");
    for (const char* odd : {R"({"credits": 0})", R"({"credits": -7})", R"({"credits": "a lot"})", "{}"}) credit(odd);
    EXPECT_EQ(world.TakeWarnings().size(), 2u);
    EXPECT_EQ(Profile().GetOfferwallPendingGold(), 300);
    EXPECT_EQ(Hub().GetAdvertisingData().GetOfferwallSuccessCount(), 2);

    PlayLines("set player past RS01 \n scene FrontEnd \n wait dialog UIDialog_AdReward \n wait text 300");
    EXPECT_EQ(Profile().GetOfferwallPendingGold(), 0);
    EXPECT_FALSE(offers.AnyPendingAwards());
}

TEST_F(Adverts, OffersWithoutARewardSetKeepTheGold) {
    world.AddFile("data/RewardSystem.xml", R"(<RewardSystem><RewardSet ID="OfferwallRewards"/></RewardSystem>)");
    Profile().IncrementOfferwallPendingGold(70);
    OfferwallProvider::GetInstance().RewardPendingGold();
    EXPECT_EQ(Profile().GetOfferwallPendingGold(), 70);
    world.TakeWarnings(), world.TakeErrors();
}
