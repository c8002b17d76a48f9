/*
 * Tests how the dialog manager queues dialogs, fades a shared backdrop behind them and fills the
 * default dialog from a definition. Requests go into a static queue and are acted on as the world
 * steps, so the tests alternate between queueing or closing and playing time. A guidance
 * intervention is started for each DialogTest case, and a run of dialogs that has shown something
 * ends it when the run is over. The backdrop stays up between dialogs of one run and fades over
 * about a second.
 */
#include <gtest/gtest.h>

#include "engine/canvas/RawImage.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/input/Input.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/shell/Global.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/CanvasWorld.h"
#include "tests/support/Guide.h"

namespace {

using Dialogs = ZRUIDialogManager;
using enum ZRUIDialogManager::BackgroundMode;

// The smallest scene the manager needs, with its references given as relative paths. Button B
// calls PushButtonB through its own click event while A has no such wiring, and C has no Button
// component, so tests push C through the dialog.
constexpr std::string_view kDialogObjects = R"(
    <object name="Manager">
      <ZRUIDialogManager m_backgroundBlur="../Blur" m_backgroundSolid="../Solid" m_defaultDialog="../Default"
                         m_externallyReferencedDialogs="../First, ../Second" m_externallyReferencedDialogDefs="../Ask"/>
    </object>
    <object name="Blur" active="false"><RawImage/><ZRUIDialogBoxBackground m_image="."/></object>
    <object name="Solid" active="false"><RawImage/><ZRUIDialogBoxBackground m_image="."/></object>
    <object name="First" active="false"><ZRUIDialogBase/></object>
    <object name="Second" active="false"><ZRUIDialogBase/></object>
    <object name="Ask">
      <ZRUIDialogDefinition m_titleStringID="STR_UNKNOWN" m_messageStringID="STR_BACK" m_buttonAStringID="STR_YES"
                            m_buttonBStringID="STR_NO" m_buttonCStringID="STR_OK"/>
    </object>
    <object name="Default" active="false">
      <ZRUIDefaultDialog m_title="Title" m_message="Message" m_buttonA="A" m_buttonAText="A/Label" m_buttonB="B"
                         m_buttonBText="B/Label" m_buttonC="C" m_buttonCText="C/Label"/>
      <template src="ui/Text" name="Title"/>
      <template src="ui/Text" name="Message"/>
      <object name="A"><Button/><template src="ui/Text" name="Label"/></object>
      <object name="B"><Button><onClick><call on=".." do="PushButtonB"/></onClick></Button><template src="ui/Text" name="Label"/></object>
      <object name="C"><template src="ui/Text" name="Label"/></object>
    </object>)";

struct DialogTest : testing::Test {
    DialogTest() { ZRInterventionSystem::BeginIntervention(guide.steps.front()); }

    static void Queue(std::string_view name, Dialogs::BackgroundMode mode = Blur, float delay = 0) {
        Dialogs::QueueDialog(Dialogs::GetListedDialog(name), mode, delay);
    }
    // The step lets the manager take note of the close; the next dialog in the queue opens only on
    // a later step.
    void CloseActive() {
        Dialogs::CloseCurrentDialogWrapper();
        world.Step();
    }
    void ShowDefinition() {
        Dialogs::QueueDialog(&ask, Blur, 0);
        world.Step();
    }
    bool IsShown(std::string_view name) const { return world.Find(name).IsActive(); }
    // A hidden backdrop counts as 0 whatever colour its image last had, so faded out and switched
    // off read the same.
    float Alpha(std::string_view name) const { return IsShown(name) ? world.Get<RawImage>(name).GetColor().a : 0; }
    std::string Text(std::string_view name) const { return world.Get<TextLabel>(name).Text(); }

    // Must stay declared before ask and general: members are initialised in order of declaration,
    // and those two are looked up in this world.
    CanvasWorld world{kDialogObjects};
    static bool IsGuided() { return ZRInterventionSystem::GetCurrentIntervention() != nullptr; }

    Guide guide;
    ZRUIDialogDefinition& ask = world.Get<ZRUIDialogDefinition>("Ask");
    ZRUIDefaultDialog& general = world.Get<ZRUIDefaultDialog>("Default");
};

TEST_F(DialogTest, DialogsTakeTurnsOverOneBackdropWhileTheGameIsPaused) {
    // At scale 0 game time stands still, so the fade checked below has to run on unscaled time.
    Time::SetScale(0);
    Queue("First");
    Queue("Second");
    world.Play(0.5f);
    EXPECT_TRUE(IsShown("First") && !IsShown("Second"));
    EXPECT_NEAR(Alpha("Blur"), 0.5f, 0.05f);
    EXPECT_EQ(Dialogs::GetResult(), -1);

    Dialogs::GetActiveDialog()->SetResult(7);
    CloseActive();
    // The result outlives its dialog and can be read after the close, while the next one has not
    // opened yet.
    EXPECT_EQ(Dialogs::GetResult(), 7);
    EXPECT_FALSE(IsShown("Second"));
    world.Step();
    EXPECT_TRUE(IsShown("Second"));
    // The backdrop was not restarted for the second dialog: 0.5 s before and 0.6 s now complete
    // the fade, which then stops at 1.
    world.Play(0.6f);
    EXPECT_EQ(Alpha("Blur"), 1);
    EXPECT_TRUE(IsGuided());

    CloseActive();
    world.Play(0.5f);
    EXPECT_NEAR(Alpha("Blur"), 0.5f, 0.05f);
    world.Play(0.6f);
    EXPECT_FALSE(IsShown("Blur"));
    EXPECT_FALSE(IsGuided());
}

TEST_F(DialogTest, DelayedDialogCountsAsActiveAndWaitsWithoutBackdrop) {
    Queue("First");
    Queue("Second", Blur, 1.5f);
    world.Play(1);
    CloseActive();
    // The delay counts from the dialog's turn, not from queueing: the second spent in the queue
    // doesn't shorten it. At 1.45 s it has left the queue and counts as active, but there is no
    // active dialog object yet; 0.15 s more passes the 1.5 s mark.
    world.Play(1.45f);
    EXPECT_TRUE(Dialogs::IsDialogActive() && !Dialogs::IsDialogQueued() && !Dialogs::GetActiveDialog());
    EXPECT_FALSE(IsShown("Blur"));
    world.Play(0.15f);
    EXPECT_TRUE(IsShown("Second") && IsShown("Blur"));
}

TEST_F(DialogTest, LatestModeChangesTheBackdropWhenTheNextDialogOpens) {
    Queue("First");
    world.Play(1.1f);
    // The new mode and the alpha limit arrive while the first dialog is open. Its blur must stay
    // at 1 until the next dialog opens, when the solid backdrop fades in up to 0.6 instead.
    Queue("Second", Solid);
    Dialogs::SetBackgroundMaxAlpha(0.6f);
    world.Play(1);
    EXPECT_EQ(Alpha("Blur"), 1);
    CloseActive();
    world.Play(1.2f);
    EXPECT_EQ(Alpha("Blur"), 0);
    EXPECT_FLOAT_EQ(Alpha("Solid"), 0.6f);
}

// An unlisted name yields no dialog, and queueing that is allowed: the request is dropped without
// a backdrop. As nothing was shown, the intervention also goes on.
TEST_F(DialogTest, ModeNoneAndUnknownNamesShowNoBackdrop) {
    Queue("Nobody");
    world.Play(0.2f);
    EXPECT_FALSE(Dialogs::IsDialogActiveOrQueued() || IsShown("Blur"));
    EXPECT_TRUE(IsGuided());
    Queue("First", None);
    world.Play(0.2f);
    EXPECT_TRUE(IsShown("First"));
    EXPECT_FALSE(IsShown("Blur") || IsShown("Solid"));
}

TEST_F(DialogTest, BackdropGoesWhenARunEndsWithARequestThatShowsNothing) {
    Queue("First");
    world.Play(0.5f);
    // This request ends the queue but opens nothing, so no later dialog closes the run. The
    // manager must still fade out the blur, leave the solid backdrop off and end the intervention.
    Queue("Nobody", Solid);
    CloseActive();
    world.Play(1);
    EXPECT_FALSE(IsShown("Blur") || IsShown("Solid"));
    EXPECT_FALSE(IsGuided());
}

// The operation keeps the backdrop up after the only dialog has closed, and the fade-out starts
// only once the operation ends.
TEST_F(DialogTest, ModalOperationHoldsTheBackdropPastADialog) {
    Dialogs::StartModalOperation();
    Queue("First");
    world.Step();
    CloseActive();
    world.Play(1.1f);
    EXPECT_EQ(Alpha("Blur"), 1);
    Dialogs::EndModalOperation();
    world.Play(1.1f);
    EXPECT_FALSE(IsShown("Blur"));
}

// The dialog is destroyed without being closed, so the manager must notice the loss itself, or the
// queue and the backdrop would hang on a dialog that is gone. Its name has to leave the list too.
TEST_F(DialogTest, DialogThatGoesWithItsSceneCountsAsClosed) {
    SceneObject& other = world.Load(R"(
        <object name="Other">
          <ZRUIDialogManagerAdditional m_externallyReferencedDialogs="Guest"/>
          <object name="Guest" active="false"><ZRUIDialogBase/></object>
        </object>)");
    Queue("Guest");
    world.Play(0.5f);
    ASSERT_TRUE(Dialogs::IsDialogActive());
    other.Destroy();
    world.Play(1);
    EXPECT_FALSE(Dialogs::IsDialogActive() || IsShown("Blur") || Dialogs::GetListedDialog("Guest"));
    EXPECT_FALSE(IsGuided());
}

// Stands in for a backdrop in the scene and records the last value given to EnableEffect. Describe
// passes on the base fields so that the class can be loaded by name.
struct BackdropWithEffect : ZRUIDialogBoxBackground {
    static void Describe(Fields<BackdropWithEffect>& f) { f.Base<ZRUIDialogBoxBackground>(); }
    void EnableEffect(bool enable) override { effectIsOn = enable; }

    bool effectIsOn = false;
};

TEST(DialogBackdropTest, ItsEffectEndsWhenADelayedRequestShowsNothing) {
    TestWorld world;
    // The class has to be registered before the load, because the scene text names it.
    ClassRegistry::Add<BackdropWithEffect>();
    world.Load(R"(<object name="Manager"><ZRUIDialogManager m_backgroundBlur="../Blur"/></object>
                  <object name="Blur" active="false"><BackdropWithEffect/></object>
                  <object name="Dialog" active="false"><ZRUIDialogBase/></object>)");
    Dialogs::QueueDialog(&world.Get<ZRUIDialogBase>("Dialog"), Blur, 0);
    // After the close, the manager waits 0.5 s for a request that turns out to be empty. The
    // effect must be off at the end of that path as well, not only after an ordinary last dialog.
    Dialogs::QueueDialog(Dialogs::GetListedDialog("Nobody"), Blur, 0.5f);
    world.Play(2);
    EXPECT_TRUE(world.Get<BackdropWithEffect>("Blur").effectIsOn);

    Dialogs::CloseCurrentDialogWrapper();
    world.Play(2);
    EXPECT_FALSE(world.Get<BackdropWithEffect>("Blur").effectIsOn);
}

// Scenes may load in either order. The early scene's definition can't be found while there is no
// manager, and is picked up once one appears.
TEST(DialogListTest, SceneThatComesBeforeTheManagerIsListedToo) {
    TestWorld world;
    world.Load(R"(<object name="Early"><ZRUIDialogDefinition/>
                    <ZRUIDialogManagerAdditional m_externallyReferencedDialogDefs="."/></object>)");
    EXPECT_FALSE(Dialogs::IsReady() || Dialogs::GetListedDialogDef("Early"));
    world.Load(R"(<object name="Manager"><ZRUIDialogManager/></object>)");
    EXPECT_TRUE(Dialogs::GetListedDialogDef("Early"));
}

TEST_F(DialogTest, DefinitionFillsTheDefaultDialog) {
    ask.SetExtendedMessage("soon");
    ask.DisableButtonB(true);
    ShowDefinition();
    EXPECT_EQ(ask.GetDialog(), &general);
    // The text of STR_BACK and the extended message are joined with a space: "Back" and "soon".
    EXPECT_EQ(Text("Message"), "Back soon");
    EXPECT_EQ(Text("Default/C/Label"), "OK");
    EXPECT_TRUE(IsShown("A") && !IsShown("B"));
    CloseActive();

    ask.SetTitleStringID("");
    ask.SetMessageStringID("");
    ShowDefinition();
    EXPECT_EQ(Text("Title"), "Unknown");
    EXPECT_EQ(Text("Message"), " soon");
}

TEST_F(DialogTest, ButtonRunsItsEventAndGivesTheResult) {
    std::string pressed;
    ask.m_onButtonA.Listen(ask, [&] { pressed += "A"; });
    ask.m_onButtonB.Listen(ask, [&] { pressed += "B"; });
    ask.m_onButtonC.Listen(ask, [&] { pressed += "C"; });
    int result = 0;
    // The buttons give the results 0, 1 and 2 in this order, which result++ follows.
    for (auto push : {"PushButtonA", "PushButtonB", "PushButtonC"}) {
        ShowDefinition();
        // A push right after opening is ignored, and half a second later one is accepted. The
        // final "ABC" confirms that these early pushes didn't run C's event either.
        general.PushButtonC();
        EXPECT_TRUE(general.IsOpen()) << "that tap was meant for what lies beneath";
        world.Play(0.5f);
        general.Call(push, {});
        world.Step();
        EXPECT_FALSE(IsShown("Default"));
        EXPECT_EQ(Dialogs::GetResult(), result++);
    }
    EXPECT_EQ(pressed, "ABC");
}

// Covers both directions: pushing A must fire the button's own click event, while clicking B
// reaches PushButtonB through the scene's wiring and must not fire that event again, which would
// add a second "B".
TEST_F(DialogTest, WithoutADefinitionTheButtonsOwnActionsRunOnce) {
    std::string clicked;
    world.Get<Button>("A").onClick.Listen(general, [&] { clicked += "A"; });
    world.Get<Button>("B").onClick.Listen(general, [&] { clicked += "B"; });
    general.Open();
    general.PushButtonA();
    general.Open();
    world.Get<Button>("B").onClick.Emit();
    EXPECT_EQ(clicked, "AB");
}

TEST_F(DialogTest, BackKeyPushesOnlyALoneButtonAndIsThenUsedUp) {
    ShowDefinition();
    world.Do("key Escape");
    EXPECT_TRUE(general.IsOpen());

    ask.DisableButtonA(true);
    ask.DisableButtonB(true);
    // The dialog is already open, so the changed definition reaches its buttons only through this
    // call. C is then the only one left.
    general.UpdateButtons();
    // Setting the key directly and stepping once keeps the test in the frame of the key press. The
    // raw input still reports the key there, while the game's own back check no longer does, so a
    // screen beneath won't react to the same press.
    InputFeed::Set(Key::Escape, true);
    world.Step();
    EXPECT_FALSE(general.IsOpen());
    EXPECT_EQ(general.GetResult(), ZRUIDefaultDialog::ButtonC);
    EXPECT_TRUE(Input::WentDown(Key::Escape));
    EXPECT_FALSE(Global::BackButtonPressed());
}

}  // namespace
