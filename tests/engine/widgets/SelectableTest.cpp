#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/KeyNavigation.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "tests/support/CanvasWorld.h"

namespace {

std::string ButtonAt(std::string_view name, int x, int y, std::string_view fields = "") {
    return fmt::format(R"(<object name="{}" rect="top-left {} {} 100 50"><Image/><Button {}/></object>)", name, x, -y,
                       fields);
}

struct ClickCounter {
    explicit ClickCounter(Button& button) : listening(button.onClick.Listen([this] { ++count; })) {}
    int count = 0;
    Subscription listening;
};

}  // namespace

TEST(Button, ShowsItsStateWhileTimeStandsStill) {
    CanvasWorld world(ButtonAt("Play", 0, 0));
    const Image& image = world.Get<Image>("Play");
    const StateColors colors;
    Time::SetScale(0);

    world.Do("mouse at Play \n wait 0.2");
    EXPECT_EQ(image.Tint(), colors.highlighted);
    world.Do("mouse down Left \n wait 0.2");
    EXPECT_EQ(image.Tint(), colors.pressed);
    world.Do("mouse at 600 600 \n mouse up Left \n wait 0.2");
    EXPECT_EQ(image.Tint(), colors.normal);
    world.Do("key Down \n wait 0.2");
    EXPECT_EQ(image.Tint(), colors.highlighted);
    world.Find("Canvas").Add<CanvasGroup>().SetInteractable(false);
    world.Play(0.2f);
    EXPECT_EQ(image.Tint(), colors.disabled);
}

TEST(Button, ActsOnlyForThePrimaryButtonOrSubmitWhileInteractable) {
    CanvasWorld world(ButtonAt("Play", 0, 0));
    Button& button = world.Get<Button>("Play");
    const ClickCounter clicks(button);

    world.Do("mouse at Play \n mouse Right \n key Return");
    EXPECT_EQ(clicks.count, 0);
    world.Do("tap Play \n key Return \n pad A");
    EXPECT_EQ(clicks.count, 3);
    world.Do("tap 600 600 \n key Return");
    button.SetInteractable(false);
    world.Do("tap Play \n key Return");
    EXPECT_EQ(clicks.count, 3);
}

TEST(Button, DoesNotStayPressedWhenItWasHiddenUnderTheFinger) {
    CanvasWorld world(ButtonAt("Play", 0, 0));
    world.Do("finger 0 at Play");
    world.Find("Play").SetActive(false);
    world.Do("finger 0 up");
    world.Find("Play").SetActive(true);
    EXPECT_EQ(world.Get<Button>("Play").CurrentState(), Selectable::State::Normal);
}

TEST(KeyNavigation, FollowsRowsAndColumnsAndPassesOverWhatCannotAct) {
    CanvasWorld world(ButtonAt("Far", 700, 100) + ButtonAt("First", 100, 100) + ButtonAt("Below", 130, 260) +
                      ButtonAt("Locked", 400, 100, R"(interactable="false")") + ButtonAt("Last", 130, 400));
    world.Do(R"(
        key Right
        expect selected First
        key Right
        expect selected Far
        key Right
        expect selected Far
        pad Left
        pad axis LeftY -1
        expect selected Below
        wait selected Last within 0.5)");
}

TEST(KeyNavigation, ADialogKeepsTheSelectionAndTypingLeavesItAlone) {
    CanvasWorld world(ButtonAt("Behind", 100, 100) + R"(<object name="Dialog" rect="fill" active="false"><HitArea/>)" +
                      ButtonAt("Yes", 300, 100) + ButtonAt("No", 500, 100) + "</object>");
    const ClickCounter clicks(world.Get<Button>("Behind"));
    world.Do("key Up \n expect selected Behind");
    world.Find("Dialog").SetActive(true);
    world.Do("key Return \n key Left \n key Left \n expect selected Yes");
    EXPECT_EQ(clicks.count, 0);

    Input::BeginTextEntry({});
    world.Do("key Right \n expect selected Yes");
    InputFeed::Tap(Key::Escape);
    world.Step();
    EXPECT_FALSE(KeyNavigation::BackWentDown());

    Input::EndTextEntry();
    world.Find("Dialog").SetActive(false);
    world.Do("step 2 \n expect selected Behind");
}

TEST(KeyNavigation, AListScrollsToItsEndBeforeTheButtonBelowItIsReached) {
    CanvasWorld world(R"(<object name="List" rect="top-left 0 0 200 200"><HitArea/><Mask/><ScrollArea content="Rows"/>
        <object name="Rows" rect="top-left 0 0 200 400">
          <object name="Row0" rect="top-left 0 0 200 100"><Image/><Button/></object>
          <object name="Row1" rect="top-left 0 -100 200 100"><Image/><Button/></object>
          <object name="Row2" rect="top-left 0 -200 200 100"><Image/><Button/></object>
          <object name="Row3" rect="top-left 0 -300 200 100"><Image/><Button/></object>
        </object></object>)" +
                      ButtonAt("Below", 50, 210));
    world.Do("key Down \n key Down \n key Down \n expect selected Row2");
    world.Do("step 2 \n key Down \n expect selected Row3");  // while the list still glides
    world.Do("wait 1 \n key Down \n expect selected Below");
}

TEST(KeyNavigation, InAListOfWideCellsAStepSidewaysStaysInItsRow) {
    std::string cells;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 2; ++column)
            cells += fmt::format(R"(<object name="Cell{}{}" rect="top-left {} {} 378 166"><Image/><Button/></object>)",
                                 row, column, column * 390, row * -178);
    CanvasWorld world(fmt::format(R"(<object name="List" rect="top-left 0 0 768 344"><HitArea/><Mask/>
        <ScrollArea content="Cells"/><object name="Cells" rect="top-left 0 0 768 522">{}</object></object>)",
                                  cells));
    world.Do("key Down \n key Down \n expect selected Cell10 \n key Right \n expect selected Cell11");
}

TEST(KeyNavigation, AMouseThatLiesStillMarksNothingBesideTheSelection) {
    CanvasWorld world(ButtonAt("Under", 100, 100) + ButtonAt("Beside", 400, 100));
    const Button& under = world.Get<Button>("Under");
    world.Do("mouse at Under \n key Right \n key Right \n expect selected Beside \n wait 0.2");
    EXPECT_EQ(under.CurrentState(), Selectable::State::Normal);
    world.Do("mouse at 600 600 \n mouse at Under \n wait 0.2");
    EXPECT_EQ(under.CurrentState(), Selectable::State::Highlighted);
}

TEST(Toggle, AGroupKeepsExactlyOneOn) {
    CanvasWorld world(R"(<object name="Group" rect="fill"><ToggleGroup/>
        <object name="Low" rect="top-left 0 0 50 50"><Image/><Toggle group=".." isOn="true"/></object>
        <object name="High" rect="top-left 100 0 50 50"><Image/><Toggle group=".." mark="Tick"/>
          <object name="Tick" rect="fill"><Image/></object>
        </object></object>)");
    std::string heard;
    for (const char* name : {"Low", "High"})
        world.Get<Toggle>(name).onValueChanged.Listen(world.Find(name),
                                                      [&, name](bool on) { heard += fmt::format("{}={} ", name, on); });
    EXPECT_EQ(world.Get<Image>("Tick").RendererAlpha(), 0);

    world.Do("tap High \n tap High \n wait 0.2");
    EXPECT_EQ(heard, "Low=false High=true ");
    EXPECT_EQ(world.Get<Image>("Tick").RendererAlpha(), 1);
    EXPECT_EQ(world.Get<ToggleGroup>("Group").Chosen(), &world.Get<Toggle>("High"));
}

TEST(Slider, FollowsFingersAndKeys) {
    const struct {
        const char *fields, *lines;
        float value, fillWidth;
    } cases[] = {
        {"", "tap 200 110", 0.25f, 100},
        {"", "drag 200 110 900 500", 1, 400},
        {R"(value="0.5")", "drag 310 110 314 110", 0.51f, 204},  // the handle is held where it was taken
        {R"(value="0.5")", "key Up \n key Left \n key Up", 0.4f, 160},
        {R"(value="7" interactable="false")", "tap 200 110", 1, 400},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(fmt::format("{} {}", test.fields, test.lines));
        CanvasWorld world(fmt::format(R"(<object name="Slider" rect="top-left 100 -100 400 20"><Image/>
            <Slider fill="Fill" handle="Handle" {}/>
            <object name="Fill" rect="fill"/><object name="Handle" rect="center 0 0 40 0"/></object>)",
                                      test.fields));
        world.Do(test.lines);
        EXPECT_NEAR(world.Get<Slider>("Slider").Value(), test.value, 1e-4);
        EXPECT_NEAR(world.Get<UIRect>("Fill").Width(), test.fillWidth, 0.01);
    }
}
