/*
 * Checks which cards the recommendation carousel picks, in what order it shows them, how they
 * slide and which card gets a tap. CarouselWorld builds a carousel from one string of fields for
 * each card and opens the level that the feature needs. The tests then change a card's `wanted`,
 * the game data or a dialog, and ask for a refresh or let time pass. Shown tells what is on show
 * at this moment, and Round what a full turn brings.
 */
#include <fmt/format.h>

#include "engine/data/ClassRegistry.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/widgets/ZRRecommendedActivityBase.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"
#include "tests/support/CanvasWorld.h"
#include "tests/support/Guide.h"
#include "tests/support/Shop.h"

namespace {

// A card whose wish to be shown is set by the test, and which counts the taps that reach it.
struct PlainCard : ZRRecommendedActivityBase {
    static void Describe(Fields<PlainCard>& f) { f.Base<ZRRecommendedActivityBase>(); }

    bool CheckWantsToBeShown() override { return wanted; }
    void ActivitySelected() override { ++taps; }

    bool wanted = true;
    int taps = 0;
};

// The cards are named A, B, C and so on, and have these fields.
class CarouselWorld : public CanvasWorld {
public:
    // The base class has already loaded the carousel and run a frame when the level is unlocked,
    // so the carousel has to be refreshed to pick its cards with the feature open.
    CarouselWorld(const std::vector<std::string>& cards, std::string_view fields = {})
        : CanvasWorld(Objects(cards, fields)) {
        GameDataUnlocking::UnlockLevel(GameData::GetInstance().GetFeatureUnlockAt(FeatureAccess::RecommendedUpper),
                                       false);
        Carousel().Refresh(false);
    }

    ZRRecommendedActivityHolder& Carousel() const { return Get<ZRRecommendedActivityHolder>("Carousel"); }
    PlainCard& Card(std::string_view name) const { return Get<PlainCard>(name); }
    float X(std::string_view name) const { return Find(name).LocalPosition().x; }
    // During a slide both cards are below the carousel, the outgoing one first, so "AB" means that
    // A is giving way to B.
    std::string Shown() const {
        std::string names;
        for (const auto* card : Find("Carousel").GetAllBelow<PlainCard>()) names += card->Object().Name();
        return names;
    }
    // Not a mere reading: it moves the carousel on once for each selected card. After a full turn
    // the first card is on show again, and a test can go on from there.
    std::string Round() const {
        std::string names;
        for (int i = 0; i < Carousel().SelectedActivityCount(); ++i) {
            names += Shown();
            Carousel().ChangeActivityImmediately();
        }
        return names;
    }
    void OpenDialog() {
        ZRUIDialogManager::QueueDialog(&Get<ZRUIDialogBase>("Dialog"), ZRUIDialogManager::BackgroundMode::None, 0);
    }

private:
    // Runs before the base class is built, so it has to be static, and it registers the card class
    // before the XML that names it is loaded.
    static std::string Objects(const std::vector<std::string>& cards, std::string_view fields) {
        ClassRegistry::Add<PlainCard>("PlainCard");
        std::string text;
        // The first card is named A and each further one takes the next letter, so the names
        // follow the order of the list.
        for (char name = 'A'; const std::string& card : cards)
            text +=
                fmt::format(R"(<template src="ui/ActivityCard" name="{}"><PlainCard {}/></template>)", name++, card);
        return fmt::format(R"(
            <template src="ui/ActivityCarousel" name="Carousel">
              <ZRRecommendedActivityHolder m_TimePerActivity="3" m_TransitionCurve="0 0, 1 1" {}/>
              <change path="Window">{}</change>
            </template>
            <object name="Dialogs"><ZRUIDialogManager/></object>
            <object name="Dialog" active="false"><ZRUIDialogBase/></object>)",
                           fields, text);
    }
};

// Low numbers go first. C leads in spite of its 99 because it must be shown, then come D with 1, B
// with 3 and E with 5, and A with 9 finds no room. By default C comes on top of three others,
// while the other setting counts it among the three and drops E.
TEST(CarouselTest, PicksByPriorityWithMustShowCardsFirst) {
    const std::vector<std::string> cards = {"m_StandardPriority='9'", "m_StandardPriority='3'",
                                            "m_StandardPriority='99' m_MustShow='true'", "m_StandardPriority='1'",
                                            "m_StandardPriority='5'"};
    EXPECT_EQ(CarouselWorld(cards).Round(), "CDBE");
    EXPECT_EQ(CarouselWorld(cards, "m_MustShowBehaviour='FIT_WITHIN_MAX_ACTIVITIES'").Round(), "CDB");
}

// A shows that an unknown mission locks nothing, and B that None in the list doesn't count as a
// condition that is met. C stays locked behind its mission throughout.
TEST(CarouselTest, ProgressHidesCardsAndTheWholeCarousel) {
    CarouselWorld world({"m_unlockWithMission='nowhere'", "m_hideIfConditionIsMet='None, MonthlyPassSubscribed'",
                         "m_unlockWithMission='hb02'"});
    EXPECT_EQ(world.Round(), "AB");
    HoldMonthlyPass();
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Round(), "A");

    // This takes back the level that the constructor unlocked. The carousel must then stay empty
    // for longer than a card's turn, and a press must reach no card.
    GameData::GetInstance().ResetToDefaults();
    world.Carousel().Refresh(false);
    world.Play(5);
    world.Carousel().ActivityPressed();
    EXPECT_EQ(world.Shown(), "");
    EXPECT_EQ(world.Card("A").taps, 0);
}

// At first neither 7 nor 8 exists, so nothing waits. Once a step has the ID 7, B is held back
// until that step is done, while C goes on showing because 8 still doesn't exist.
TEST(CarouselTest, ACardWaitsOnlyForAnInterventionThatExistsAndIsNotCompleted) {
    CarouselWorld world({"", "m_unlockAfterIntervention='7'", "m_unlockAfterIntervention='8'"});
    EXPECT_EQ(world.Round(), "ABC");

    Guide guide;
    guide.steps[1].saveID = 7;
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Round(), "AC");
    guide.steps[1].done = true;
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Round(), "ABC");
}

TEST(CarouselTest, AFeatureIsNewsFromTheOpeningOfItsLevelUntilThatIsEntered) {
    TestWorld world;
    const auto isNews = [] { return ZRRecommendedActivityBase::FeatureWasJustUnlocked(FeatureAccess::Crafting); };
    const int level = GameData::GetInstance().GetFeatureUnlockAt(FeatureAccess::Crafting);
    EXPECT_FALSE(isNews());
    GameDataUnlocking::UnlockLevel(level, false);
    EXPECT_TRUE(isNews());
    // The mark is cleared on the level's first challenge, and that alone ends the news.
    GameData::GetInstance().GetLevel(level)->GetChallenge(0)->ClearNewlyUnlocked();
    EXPECT_FALSE(isNews());
}

TEST(CarouselTest, SetUpCanGoOnFromTheCardThatWasShownLast) {
    CarouselWorld world({"", "", ""}, "m_OnEnableBehaviour='ATTEMPT_TO_CONTINUE_FROM_LAST_INDEX'");
    world.Carousel().ChangeActivityImmediately();
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Shown(), "B");
    // Only C is left, so the place of B no longer exists in the new list and the carousel has to
    // settle for a card that does.
    world.Card("A").wanted = world.Card("B").wanted = false;
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Shown(), "C");
}

TEST(CarouselTest, CardsSlideInTheirTimeAndTheirWay) {
    const struct {
        const char* type;
        float outgoing, incoming;  // a quarter of the way through
    } cases[] = {
        {"MASKED_SLIDE_TO_RIGHT", 160, -480}, {"MASKED_SLIDE_TO_LEFT", -160, 480}, {"OFFSCREEN_SLIDE_RIGHT", 355, 710}};
    // The masked slides move both cards together over 640: after a quarter the outgoing card is at
    // 160 and the incoming one at 160 - 640 = -480. In the offscreen slide 355 is half of 710, so
    // the outgoing card is halfway to the place where the incoming one is.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        CarouselWorld world({"", ""}, fmt::format("m_TransitionType='{}'", c.type));
        world.Play(4);
        EXPECT_EQ(world.Shown(), "A");
        // Stops in the first frame of the slide, so that the six frames below are counted from its
        // beginning. Without a slide the positions would mean nothing, hence the ASSERT.
        ASSERT_TRUE(world.PlayUntil([&] { return world.Shown() == "AB"; }, 0.2f));
        world.Step(6);
        EXPECT_NEAR(world.X("A"), c.outgoing, 1);
        EXPECT_NEAR(world.X("B"), c.incoming, 1);
        // The turn of B counts from the start of its slide: six frames and 2.8 seconds later it is
        // alone and at rest, and within another 0.3 seconds it gives way to A.
        world.Play(2.8f);
        EXPECT_EQ(world.Shown(), "B");
        EXPECT_EQ(world.X("B"), 0);
        world.Play(0.3f);
        EXPECT_EQ(world.Shown(), "BA");
    }
}

TEST(CarouselTest, StaysOnALoneCardOnABlockerAndWhilePaused) {
    for (const auto& [cards, paused] : {std::pair<std::vector<std::string>, bool>{{""}, false},
                                        {{"m_CarouselBlocker='true'", ""}, false},
                                        {{"", ""}, true}}) {
        CarouselWorld world(cards);
        world.Carousel().Pause(paused);
        // Eight seconds are more than two turns of 3, so a carousel that was free to move would
        // have changed by now.
        EXPECT_FALSE(world.PlayUntil([&] { return world.Shown() != "A"; }, 8));
        world.Do("tap Carousel");
        EXPECT_EQ(world.Card("A").taps, paused ? 0 : 1);
    }
}

TEST(CarouselTest, TapDuringASlideMeansTheCardThatTheSettingSays) {
    const struct {
        const char* behaviour;
        int incomingTaps;  // of one in the middle and one at the very end
    } cases[] = {{"USE_PREVIOUS_ACTIVITY", 0}, {"USE_UPCOMING_ACTIVITY", 2}, {"USE_PERCENTAGE", 1}};
    for (const auto& c : cases) {
        CarouselWorld world(
            {"", ""},
            fmt::format("m_InputReceivedDuringTransitionBehaviour='{}' m_InputReceivedPercentage='90'", c.behaviour));
        world.PlayUntil([&] { return world.Shown() == "AB"; });
        // A slide takes 24 frames, as six are a quarter of it. The presses come after 12 frames,
        // at 50 percent, and after 23, at about 96. With the limit at 90 the first goes to A and
        // the second to B.
        for (int frames : {12, 11}) {
            world.Step(frames);
            world.Carousel().ActivityPressed();
        }
        EXPECT_EQ(world.Card("B").taps, c.incomingTaps) << c.behaviour;
        EXPECT_EQ(world.Card("A").taps, 2 - c.incomingTaps) << c.behaviour;
    }
}

// The request is made while the dialog is open and has to wait for it, so A is still there a
// second later. After the closing A slides out long before its usual time is up.
TEST(CarouselTest, UsedCardSlidesOutOnceTheDialogHasClosedAndIsDropped) {
    CarouselWorld world({"", "", ""});
    world.Card("A").wanted = false;
    world.OpenDialog();
    world.Carousel().ReEvaluateAndTransitionOnDialogClose();
    world.Play(1);
    EXPECT_EQ(world.Shown(), "A");
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    world.Play(0.2f);
    EXPECT_EQ(world.Shown(), "AB");
    // A is on its way out and no longer wanted, so the press must not count for it.
    world.Carousel().ActivityPressed();
    EXPECT_EQ(world.Card("A").taps, 0);
    world.Play(0.3f);
    EXPECT_EQ(world.Round(), "BC");
}

TEST(CarouselTest, LoneCardIsEvaluatedAgainAndTheLastOneLeavesNothing) {
    CarouselWorld world({"", ""});
    world.Card("B").wanted = false;
    world.Carousel().Refresh(false);
    EXPECT_EQ(world.Round(), "A");
    EXPECT_EQ(world.Shown(), "A");

    world.Card("A").wanted = false;
    world.Card("B").wanted = true;
    // A lone card normally stays where it is. This request makes the carousel choose again when
    // the turn of A is over, and so it finds B.
    ZRRecommendedActivityHolder::ReEvaluateActivitiesOnTransition();
    world.Play(3.2f);
    EXPECT_EQ(world.Round(), "B");

    world.Card("B").wanted = false;
    world.Carousel().ReEvaluateActivitiesAndTransitionNow();
    world.Play(5);
    EXPECT_EQ(world.Shown(), "");
    EXPECT_EQ(world.Carousel().GetState(), ZRRecommendedActivityHolder::eState::SETUP);
    EXPECT_TRUE(world.Find("Carousel").IsActive());
}

// One card that also blocks the carousel rules out any slide, so only the dialog can change the
// highlight. Each reading tells whether the tween runs at the end of the time played.
TEST(CarouselTest, HighlightRestsWhileADialogIsOpen) {
    CarouselWorld world({"m_ShowHighlight='true' m_CarouselBlocker='true'"});
    const auto highlightsAfter = [&](float seconds) {
        world.Play(seconds);
        return world.Get<ZRTweenerExtended>("Highlight").IsTweening();
    };
    EXPECT_TRUE(highlightsAfter(3));
    world.OpenDialog();
    EXPECT_FALSE(highlightsAfter(2));
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    EXPECT_TRUE(highlightsAfter(2));
}

}  // namespace
