/*
 * Checks a label from its measures to its pixels. The first tests compare line counts and heights,
 * directly after a change and through a layout. The others look at the triangles of a partly
 * revealed text and at a captured picture of one large outlined letter.
 */
#include "engine/text/TextLabel.h"

#include <gtest/gtest.h>

#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "tests/support/TestWorld.h"

TEST(TextLabel, MeasuresFollowTheTextAndTheRectangleWithinTheCall) {
    TestWorld world;
    world.Load(R"(<object name="Label" rect="center 0 0 100 50" active="false"><TextLabel size="20"/></object>)");
    TextLabel& label = world.Get<TextLabel>("Label");
    // The label is inactive and no frame is ever stepped here, so each measure has to be worked
    // out when it is asked for.
    EXPECT_EQ(label.LineCount(), 0);

    label.SetText("Hold the <b>northern</b> gate");
    EXPECT_EQ(label.LineCount(), 3);
    // Three lines of 24 each, which is 1.2 times the size of 20.
    EXPECT_FLOAT_EQ(label.PreferredHeight(), 72);
    label.GetRect().SetSize(Axis::Horizontal, label.PreferredWidth());
    // A rectangle of exactly the preferred width must hold the text on one line, so rounding may
    // not force a break.
    EXPECT_EQ(label.LineCount(), 1);
    EXPECT_NEAR(label.TextBounds().width, label.PreferredWidth(), 0.01);
}

TEST(TextLabel, ALayoutMakesRoomForANewText) {
    TestWorld world;
    world.Load(R"(<object name="Canvas"><Canvas/>
        <object name="Label" rect="center 0 0 100 10"><TextLabel size="20" text="One"/><ContentFitter height="Preferred"/></object>
    </object>)");
    world.Step();
    TextLabel& label = world.Get<TextLabel>("Label");
    // The fitter replaces the height of 10 given in the scene with that of one line, and a second
    // line doubles it after the next step.
    EXPECT_FLOAT_EQ(label.GetRect().Height(), 24);
    label.SetText("One\nTwo");
    world.Step();
    EXPECT_FLOAT_EQ(label.GetRect().Height(), 48);
}

TEST(TextLabel, RevealedCharactersStandWhereTheyWillStay) {
    TestWorld world;
    world.Load(R"(<object name="Canvas"><Canvas/>
        <object name="Label" rect="fill"><TextLabel text="&lt;#ff0000>Fire&lt;/color>!" align="Center"/></object></object>)");
    TextLabel& label = world.Get<TextLabel>("Label");
    world.Step();
    // Copied, because the label is changed before the two sets of vertices are compared.
    const std::vector<UIVertex> whole = label.Triangles().vertices;
    label.SetVisibleCharacters(2);
    label.SetAlpha(0.2f);
    const std::vector<UIVertex> part = label.Triangles().vertices;
    // Four vertices for each of the two shown letters. The last of them must stand where it did in
    // the whole text, so a centred line does not shift as it is revealed.
    ASSERT_EQ(part.size(), 8u);
    EXPECT_EQ(part[7].position, whole[7].position);
    // The red comes from the tag and the alpha from the label: 0.2 * 255 = 51.
    EXPECT_EQ(part[7].color, (Color32{255, 0, 0, 51})) << "tagged text fades with its label";
}

TEST(TextLabel, ALargeLetterIsDrawnSharpInsideItsOutline) {
    TestWorld world({.display = EngineOptions::Display::Offscreen, .width = 200, .height = 200});
    world.Load(R"(<object name="Canvas"><Canvas referenceHeight="0"/>
        <object name="Back" rect="fill"><Image color="#0000ff"/></object>
        <object name="Label" rect="fill"><TextLabel text="I" size="180" align="Center" bold="true" color="#ff0000"
                                                    outline="12" outlineColor="#00ff00"/></object></object>)");
    world.Step();
    const auto picture = Graphics::Capture();
    std::string seen;
    int blended = 0;
    // Walks from the middle of the letter to the right edge, through the red stroke and the green
    // outline to the blue ground.
    for (int x = 100; x < 200; ++x) {
        const Color32 pixel = picture->Pixel(x, 100);
        // A pixel counts as pure when one channel is above 250, and as blended otherwise. Both
        // edges together may take up at most four blended pixels.
        const char pure = pixel.r > 250 ? 'r' : pixel.g > 250 ? 'g' : pixel.b > 250 ? 'b' : 0;
        blended += !pure;
        if (pure && !seen.ends_with(pure)) seen += pure;
    }
    EXPECT_EQ(seen, "rgb");
    EXPECT_LE(blended, 4);
}
