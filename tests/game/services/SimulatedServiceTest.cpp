/*
 * Tests of a service that answers with a delay and of the page that such services can put on
 * screen. `Oracle` writes its answers into a vector, so a test sees in which frame an answer came
 * and which outcome it had. The page tests play scripted taps and keys, and collect what the
 * buttons' callbacks report.
 */
#include "game/services/simulated/SimulatedService.h"

#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "game/services/simulated/SimulatedPage.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

using testing::ElementsAre;

namespace {

struct Oracle final : SimulatedService {
    // With nothing ordered the first outcome of the list is used, here "yes"; `Order` refuses a
    // word that is not in the list.
    Oracle() : SimulatedService("oracle", {"yes", "no"}) {}
    void Ask(std::string question) {
        // The question is copied because the answer runs after `Ask` has returned. The outcome is
        // looked up only then, not when the question is put.
        AnswerLater([=, this] { answers.push_back(question + (ShallBe("yes") ? " yes" : " no")); });
    }
    std::vector<std::string> answers;
};

}  // namespace

TEST(SimulatedService, AnswersInALaterFrameInTurnAlsoWhileTimeStandsStill) {
    TestWorld world;
    Time::SetScale(0);
    auto oracle = std::make_unique<Oracle>();
    oracle->Ask("War?"), oracle->Ask("Peace?");
    EXPECT_TRUE(oracle->answers.empty());
    world.Step();
    EXPECT_THAT(oracle->answers, ElementsAre("War? yes", "Peace? yes"));

    EXPECT_FALSE(oracle->Order("perhaps", 0));
    // The order also sets the delay: after 0.45 seconds there are still two answers, after 0.55
    // the third has come.
    EXPECT_TRUE(oracle->Order("no", 0.5f));
    oracle->Ask("Rain?");
    world.Play(0.45f);
    EXPECT_EQ(oracle->answers.size(), 2);
    world.Play(0.1f);
    EXPECT_EQ(oracle->answers.back(), "Rain? no");

    oracle->Ask("Too late?");
    // The waiting answer holds a bare pointer to the service, so it has to vanish with it. Playing
    // on for a second would bring out a call that came too late.
    oracle.reset();
    world.Play(1);
}

TEST(SimulatedPage, TakesAllInputAndTheBackKeyLeavesIt) {
    TestWorld world;
    std::vector<std::string> heard;
    const auto hear = [&](std::string word) { return [&heard, word] { heard.push_back(word); }; };
    const auto open = [&] {
        SimulatedPage::Open({.title = "Wargear for sale",
                             .message = "A crate of walker oil, barely used.",
                             .main = {"Buy", hear("bought")},
                             .back = {"Cancel", hear("left")}});
        world.Step();
    };
    world.Load(R"(<object><Canvas/><object name="Under" rect="fill"><Image/><Button/></object></object>)");
    open();
    PlayLines("expect text simulated \n expect no reachable Under \n tap Buy \n wait reachable Under");
    open();
    PlayLines("key Escape \n wait reachable Under");
    open();
    PlayLines("key Down \n wait selected Back \n key Return \n wait reachable Under");  // keys begin on the way back
    EXPECT_THAT(heard, ElementsAre("bought", "left", "left"));
}

TEST(SimulatedPage, ItsListScrollsByKeysToo) {
    TestWorld world;
    SimulatedPage& page = SimulatedPage::Open({.title = "Deeds", .back = {"Back", {}}});
    for (const char* title : {"First", "Second", "Third", "Fourth", "Fifth", "Last"}) page.AddRow({.title = title});
    PlayLines("wait 0.2 \n expect no text Last \n key Down \n wait selected Back");
    // Up leads from the button to the list's bar, and only from there do the Down keys move the
    // rows.
    PlayLines("key Up \n expect selected List/Bar \n key Down 3 \n expect text Last");
}
