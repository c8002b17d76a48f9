/*
 * Paints shapes from sprite sheet text into a texture of 20 by 20 pixels and checks its pixels, or
 * the errors reported. The tests go through PaintShapes, which rewrites one and the same sheet, so
 * a texture belongs to the case just painted.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/Sprite.h"
#include "engine/render/Texture.h"
#include "tests/support/TestWorld.h"

namespace {

std::shared_ptr<Texture> PaintShapes(TestWorld& world, std::string_view shapes) {
    world.AddFile("sprites/Test.sprites", fmt::format(R"(<sprites><color name="red" value="#ff0000"/>
        <sprite name="A" size="20 20">{}</sprite></sprites>)",
                                                      shapes));
    // Both the sheet and the sprite are released, so that the load reads the text just added and
    // not what an earlier case left.
    Assets::Release("Test");
    Assets::Release("Test#A");
    return Assets::Load<Texture>("Test#A");
}

}  // namespace

TEST(SpriteSheet, ShapesCoverWhatTheySay) {
    // The areas are plain geometry: the chamfer cuts 10 * 10 / 2 from 400, the stroke leaves a
    // hole of 16 by 16, and the line is 10 * 4 plus two round ends of radius 2. The path's inner
    // square runs the same way round as the outer one and must still be a hole. The mirrored group
    // counts twice, 2 * 8.
    const struct {
        const char* shapes;
        float area;
        glm::ivec2 covered, clear;  // from the top left
    } cases[] = {
        {R"(<box rect="0 0 10.5 4"/>)", 42, {0, 0}, {0, 19}},
        {R"(<box chamfer="10 0 0 0"/>)", 350, {19, 0}, {0, 0}},
        {R"(<box stroke="white" width="2"/>)", 144, {1, 10}, {2, 10}},
        {R"(<circle/><circle radius="5" blend="Cut"/>)", 235.6f, {2, 10}, {10, 10}},
        {R"(<arc from="0" to="90" thickness="10"/>)", 78.5f, {13, 6}, {6, 6}},
        {R"(<path d="M0 0 H20 V20 H0 Z m5 5 h10 v10 h-10 z"/>)", 300, {2, 2}, {10, 10}},
        {R"(<line points="5 10 15 10" width="4"/>)", 52.6f, {10, 9}, {10, 5}},
        {R"(<group turn="90" mirror="x"><box rect="0 0 4 2"/></group>)", 16, {0, 3}, {3, 0}},
        {R"(<box rect="0 0 2 2" repeat="3" step="4 0"/><box fill="red" blend="Inside"/>)", 12, {8, 0}, {12, 0}},
    };
    TestWorld world;
    for (const auto& [shapes, area, covered, clear] : cases) {
        const auto texture = PaintShapes(world, shapes);
        float ink = 0;
        // A pixel adds its alpha, so one half covered counts as half and the sum is the area in
        // pixels.
        for (int i = 0; i < 400; ++i) ink += texture->Pixel(i % 20, i / 20).ToColor().a;
        EXPECT_NEAR(ink, area, area * 0.03f) << shapes;
        // Pixel counts rows from the bottom, the table from the top.
        EXPECT_EQ(texture->Pixel(covered.x, 19 - covered.y).a, 255) << shapes;
        EXPECT_EQ(texture->Pixel(clear.x, 19 - clear.y).a, 0) << shapes;
    }
}

TEST(SpriteSheet, GradientsRunTheirWayAndEdgesGetNoDarkFringe) {
    TestWorld world;
    const auto texture = PaintShapes(world, R"(<box inset="5 0" fill="down red red@0.5 #0000ff/0.5"/>)");
    EXPECT_EQ(texture->Pixel(10, 15), (Color32{255, 0, 0, 255}));
    // The middle of the bottom row lies at 0.975 of the way down, 0.95 of the way from red to the
    // half clear blue: 255 * (1 - 0.5 * 0.95) is about 134.
    EXPECT_NEAR(texture->Pixel(10, 0).a, 134, 3);
    // Just outside the box the pixel is clear but still red, so that filtering across the edge
    // does not mix in black.
    EXPECT_EQ(texture->Pixel(4, 15), (Color32{255, 0, 0, 0}));
}

TEST(SpriteSheet, SlipsAreReportedAndWildNumbersDoNoHarm) {
    const std::pair<const char*, const char*> cases[] = {
        {"<blob/>", "no such shape: blob"},
        {R"(<box radius="2"/>)", "no such attribute: radius"},
        {R"(<box fill="down red"/>)", "fill"},
        {R"(<path d="M0 0 L"/>)", "cannot read the points"},
        {R"(<use sprite="A"/>)", "no such sprite above: A"},
        {R"(<group repeat="999"><group repeat="999"><circle radius="1e30" scale="1e30" glow="red" reach="1e9"/></group></group>)",
         "too many shapes"},
    };
    TestWorld world;
    for (const auto& [shapes, complaint] : cases) {
        // A slip still yields a texture, and a single error however often the shape would repeat.
        EXPECT_TRUE(PaintShapes(world, shapes));
        const std::vector<std::string> errors = world.TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << shapes;
        // PaintShapes puts the shapes on the sheet's second line.
        EXPECT_NE(errors[0].find("Test.sprites:2"), std::string::npos) << errors[0];
        EXPECT_NE(errors[0].find(complaint), std::string::npos) << errors[0];
    }
    EXPECT_FALSE(Assets::Load<Sprite>("Test#Missing"));
}
