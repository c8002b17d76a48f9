#include "engine/render/WarmUp.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/assets/Assets.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "tests/support/TestWorld.h"

namespace warm_up_test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(WarmUp, EverySampleIsOfTheKindThatItStandsFor) {
    TestWorld world;
    for (const std::string& name : Assets::List<WarmUp>()) {
        for (const DrawKind& kind : Assets::Load<WarmUp>(name)->kinds) {
            const std::shared_ptr<RenderPass> sample = kind.Sample({}).back();
            EXPECT_EQ(DrawKind::Of(*sample, sample->calls.front()).ToXml(), kind.ToXml());
        }
    }
}

TEST(WarmUp, TheSamplesMeetEveryProgramThatLightAndPlaceCanChoose) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    world.AddFile("shaders/Telltale.shader", R"(#include "Common"
        #pragma vertex
        void main() { gl_Position = u_worldToClip * vec4(a_position, 1.0); }
        #pragma fragment
        void main() {
            o_color = vec4(0.0, 0.0, 0.0, 1.0);
        #ifdef SMALL_FACES
            o_color.r = 1.0;
        #endif
        #ifdef SHADOWS
            o_color.g = 1.0;
        #endif
        #ifdef LAMPS
            o_color.b = 0.5;
        #endif
        #ifdef SEVERAL_LAMPS
            o_color.b = 1.0;
        #endif
        })");
    world.AddFile("warm-ups/Test.warmup", R"(<warmUp><draw shader="Telltale"/></warmUp>)");
    const DrawKind kind = Assets::Load<WarmUp>("Test")->kinds.at(0);
    const auto programsMet = [&](bool withShadows, bool withLamps) {
        std::set<std::tuple<int, int, int>> colors;
        for (const DrawKind::Light& light : kind.Lights(withShadows, withLamps)) {
            const std::shared_ptr<RenderPass> sample = kind.Sample(light).back();
            Graphics::DrawNow(*sample);
            if (const Color32 seen = sample->target->ReadPixels()->Pixel(1, 1); seen.a > 0)
                colors.insert({seen.r, seen.g, seen.b});
        }
        return colors.size();
    };
    EXPECT_EQ(programsMet(false, false), 2u);
    EXPECT_EQ(programsMet(true, false), 4u);
    EXPECT_EQ(programsMet(true, true), 12u);
}

TEST(WarmUp, TakesFramesOnlyWhereEveryFrameIsDrawnAndOnlyOnceForAQuality) {
    const auto frames = [](bool withShadows) {
        int count = 0;
        while (!WarmUp::Continue("Test", withShadows) && count < 100) ++count;
        return count;
    };
    for (const auto display : {EngineOptions::Display::Offscreen, EngineOptions::Display::Unseen}) {
        TestWorld world({.display = display, .width = 64, .height = 64});
        world.AddFile("warm-ups/Test.warmup", R"(<warmUp><draw shader="Unlit"/></warmUp>)");
        const bool drawn = display == EngineOptions::Display::Unseen;
        EXPECT_EQ(frames(false) > 0, drawn);
        EXPECT_EQ(frames(false), 0);
        EXPECT_EQ(frames(true) > 0, drawn);
    }
}

TEST(WarmUp, AColdDrawIsReportedOnceWithTheLineThatMendsIt) {
    const auto errorsWith = [](const std::string& file, bool lampOn) {
        TestWorld world;
        world.AddFile("warm-ups/Test.warmup", file);
        world.AddFile("materials/Glass.material",
                      R"(<material shader="Lit" keywords="DAMAGE" blend="Alpha" _MainTex="Black"/>)");
        world.Load(R"(<object name="Eye" position="0 0 -5"><Camera clear="Color"/></object>
                      <object name="Lamp"><Light kind="Point" range="9"/></object>
                      <object name="Pane"><MeshRenderer mesh="Cube"/></object>)");
        world.Get<Renderer>("Pane").SetMaterial(Material::Find("Glass"));
        world.Get<Light>("Lamp").SetEnabled(lampOn);
        WarmUp::Continue("Test");
        WarmUp::ReportColdDraws();
        world.Step(3);
        return world.TakeErrors();
    };
    const std::vector<std::string> errors = errorsWith("<warmUp/>", false);
    ASSERT_THAT(errors, ElementsAre(HasSubstr("<draw ")));
    const std::string line = errors[0].substr(errors[0].find("<draw "));
    EXPECT_THAT(errorsWith("<warmUp>" + line + "</warmUp>", false), ElementsAre());
    EXPECT_THAT(errorsWith("<warmUp>" + line + "</warmUp>", true), ElementsAre(HasSubstr("among lamps")));
    EXPECT_THAT(errorsWith("<warmUp lamps='true'>" + line + "</warmUp>", true), ElementsAre());
}

TEST(WarmUp, ALineThatCannotBeReadIsLeftOutAndNamed) {
    for (const std::string line : {R"(shader="Lot")", R"(shader="Lit" keywords="DAMAGED")", R"(shader="Lit" pass="1")",
                                   R"(shader="Lit" _MainTex="Evan")", R"(shader="Lit" _NoTex="Even")"}) {
        TestWorld world;
        world.AddFile("warm-ups/Test.warmup", "<warmUp>\n<draw " + line + "/><draw shader='Unlit'/></warmUp>");
        EXPECT_EQ(Assets::Load<WarmUp>("Test")->kinds.size(), 1u) << line;
        EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr("Test.warmup:2"))) << line;
    }
}

}  // namespace
}  // namespace warm_up_test
