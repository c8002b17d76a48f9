/*
 * Runs session scripts, which tap, type, wait and check line by line, against small worlds, and
 * compares the text that Run returns: empty on success, otherwise the file, the line number, the
 * line and the reason. The first tests use a screen built to hold one obstacle for each kind of
 * failing tap. The others cover included files, actions and checks added through SessionTable, and
 * the moment at which the first scene is loaded.
 */
#include "engine/session/Session.h"

#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/session/SessionTable.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "tests/support/CanvasWorld.h"

namespace {

// Deploy stands both on a plain heading and on a button, where it is wrapped in bold tags. Sheet
// is listed after Shop and lies over it, Away starts at 2000 on a screen 1280 wide, Faded has no
// opacity and Prize is inactive.
constexpr std::string_view kSessionScreen = R"(
    <object name="Heading" rect="top-left 600 0 300 50"><TextLabel text="Deploy"/></object>
    <object name="Play" rect="top-left 0 0 200 100"><Image/><Button/>
      <object name="Caption" rect="fill"><TextLabel text="&lt;b>Deploy&lt;/b>"/></object>
    </object>
    <object name="Shop" rect="top-left 0 -200 200 100"><Image/><Button/>
      <object name="Caption" rect="fill"><TextLabel text="Buy"/></object>
    </object>
    <object name="Sheet" rect="top-left 0 -200 400 100"><HitArea/></object>
    <object name="Away" rect="top-left 2000 0 200 100"><Image/><Button/></object>
    <object name="Faded" rect="fill"><CanvasGroup alpha="0"/><TextLabel text="Ghost"/></object>
    <object name="Prize" rect="center 0 0 400 100" active="false"><TextLabel text="You &quot;won&quot; #1"/></object>)";

}  // namespace

TEST(Session, TapsTheButtonThatShowsATextAndWaitsForWhatFollows) {
    CanvasWorld world(kSessionScreen);
    world.Get<Button>("Play").onClick.Listen(world.Find("Play"), [&] { world.Find("Prize").SetActive(true); });
    // Outside quotes a # begins a comment, while the quoted "#1" is part of the text. The tap has
    // to pass over the heading, which comes first, and find the button by its caption without the
    // tags.
    world.Do(R"(
        expect object Prize inactive   # a comment
        expect no text "won"
        tap "Deploy"
        wait text "\"won\" #1" within 1
        expect object "Canvas/Prize" active
        expect log none error)");
}

TEST(Session, AFailingLineGivesItsNumberAndWhatWasThere) {
    const std::pair<const char*, const char*> cases[] = {
        {"wait 1\n\ntap Shop", "session:3: tap Shop: /Canvas/Shop is covered by /Canvas/Sheet"},
        {"tap Buy", "/Canvas/Shop/Caption is covered by /Canvas/Sheet"},
        {"tap Away", "/Canvas/Away is off screen"},
        {"tap 1300 20", "off the screen of 1280 x 720"},
        {"size 400 300\ntap Heading", "is off screen"},
        {"tap Prize", "no active object has that name or text"},
        {"expect text Ghost", R"(the screen shows "Deploy", "Deploy", "Buy")"},
        {"wait no text Buy within 2", "after 2 s, the screen shows"},
        {"expect object Prize active", "/Canvas/Prize is hidden"},
        {"expect object Priz inactive", "there is no such object"},
        {"expect object vas/Prize", "there is no such object"},
        {"scene Nowhere", "there is no scene named Nowhere"},
        {"key Escap", "there is no Escap, only"},
        {"type Ash", "nothing is waiting for text"},
        {"tap Shop\nhold Play long", "session:2: hold Play long: no such line; there are:\n    hold @TARGET #SECONDS"},
        {"tap 640", "no such line"},
        {"text Deploy", "this is a check: put \"expect\" or \"wait\" before it"},
        {"tap \"Play", "a quote is not closed"},
    };
    for (const auto& [lines, failure] : cases) {
        // A new world for each case, so that a changed screen size or a tap does not reach the
        // next one.
        CanvasWorld world(kSessionScreen);
        EXPECT_THAT(Session().Run(lines), testing::HasSubstr(failure));
    }
}

TEST(Session, AFileGoesOnWithOthersThatLieBesideIt) {
    TestWorld world;
    const TemporaryFolder folder;
    // The second file is named relative to the folder of the first, not to that of the session.
    Files::Replace(folder.Path() + "/parts/first.session", "set preference Seen 1\ninclude more/second.session");
    Files::Replace(folder.Path() + "/parts/more/second.session", "\nexpect preference Seen 2");
    // Includes itself, which has to end in a failure instead of going on forever.
    Files::Replace(folder.Path() + "/round.session", "include round.session");

    // No file of this name is written: the name only gives the folder for includes and the label
    // in failures.
    Session session({.name = folder.Path() + "/all.session"});
    EXPECT_EQ(session.Run("include parts/first.session\nset preference Seen 2"),
              folder.Path() + "/parts/more/second.session:2: expect preference Seen 2: it is 1");
    EXPECT_THAT(session.Run("include parts/third.session"),
                testing::EndsWith("all.session:1: include parts/third.session: cannot read " + folder.Path() +
                                  "/parts/third.session"));
    EXPECT_THAT(session.Run("include round.session"),
                testing::HasSubstr("round.session:1: include round.session: too"));
}

TEST(Session, TheGameAddsLinesAndErrorsAreNoticed) {
    // A word in capitals is a blank to fill in, and one with # takes a number. The index passed to
    // Text, Number or Int counts the blanks alone, so 0 is the word after "over".
    SessionTable::AddAction("stumble over WHAT",
                            [](Session&, const SessionArguments& line) { Log::Error(line.Text(0)); });
    // One check serves both "expect" and "wait". It gives back whether it holds and what to say if
    // it does not.
    SessionTable::AddCheck("volume above #LEVEL", [](Session&, const SessionArguments& line) {
        return Finding{Preferences::GetFloat("Volume") > line.Number(0), "it is quieter"};
    });
    SessionTable::AddAction("remember #NUMBER",
                            [](Session&, const SessionArguments& line) { Preferences::SetInt("Number", line.Int(0)); });
    SessionTable::AddAction("party", [](Session& session, const SessionArguments&) {
        SessionTable::Play(session, "expect volume above 0.7");
    });
    TestWorld world;
    // A float would round 87654321 to 87654320, so whole numbers must not pass through one.
    EXPECT_EQ(Session().Run("remember 87654321 \n expect preference Number 87654321"), "") << "a seed is exact";
    EXPECT_EQ(Session().Run("set preference Volume 0.5\nwait volume above 0.2\nexpect volume above 0.7"),
              "session:3: expect volume above 0.7: it is quieter");
    // A line played by an action fails inside the line that called it, so both appear in the
    // message.
    EXPECT_EQ(Session().Run("party"), "session:1: party: expect volume above 0.7: it is quieter");
    EXPECT_THAT(Session().Run("stumble over pebble\nexpect log pebble\nclear log\nexpect log none error\n"
                              "stumble over root\nexpect log none error"),
                testing::StartsWith("session:6: expect log none error: the log has\n    root"));
    world.TakeErrors();
}

TEST(Session, TheFirstSceneComesAfterTheSettingsAndAgainAfterARestart) {
    TestWorld world;
    world.AddFile("scenes/Opening.scene", R"(<scene><object name="Logo"/></scene>)");
    world.AddFile("scenes/Other.scene", R"(<scene><object name="Thing"/></scene>)");
    std::vector<std::string> loads;
    // Notes the preference as it stands while the scene is being loaded, which shows whether the
    // settings came first.
    const Subscription listening = Scenes::Instance().sceneLoaded.Listen(
        [&](Scene& scene) { loads.push_back(fmt::format("{} {}", scene.Name(), Preferences::GetInt("Seen"))); });

    Session session({.firstScene = "Opening", .restart = [&] { world.Restart(); }});
    EXPECT_EQ(session.Run(R"(
        set preference Seen 3
        set preference Name "3"
        expect object Logo
        scene Other
        restart
        expect scene Opening
        expect preference Seen 3)"),
              "");
    // The opening scene is loaded again after the restart, as the script checks, but this listener
    // was attached before it and hears only the first two loads.
    EXPECT_THAT(loads, testing::ElementsAre("Opening 3", "Other 3"));
    // The quotes make the value a text, where a bare 3 is stored as a number.
    EXPECT_EQ(Preferences::GetString("Name"), "3");
}
