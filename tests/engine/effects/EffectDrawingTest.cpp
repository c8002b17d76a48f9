#include <gtest/gtest.h>

#include <set>

#include "engine/canvas/Sprite.h"
#include "engine/data/Values.h"
#include "engine/effects/CanvasParticles.h"
#include "engine/effects/RibbonRenderer.h"
#include "engine/effects/SpriteRenderer.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "tests/support/TestWorld.h"

namespace {

constexpr const char* kEffectCamera = R"(<object name="Camera" position="0 0 -20"><Camera/></object>)";

testing::AssertionResult IsDrawnOver(const SceneObject& object, Vec3 min, Vec3 max) {
    const std::vector<DrawCall> calls = Graphics::Drawn(object);
    if (calls.size() != 1) return testing::AssertionFailure() << calls.size() << " draw calls";
    const Bounds drawn = Mesh(*calls[0].geometry).GetBounds().Transformed(calls[0].matrix);
    const Bounds culledBy{calls[0].bounds.center, calls[0].bounds.extents + 0.001f};
    if (!culledBy.Contains(drawn.Min()) || !culledBy.Contains(drawn.Max()))
        return testing::AssertionFailure() << "it reaches out of its renderer's bounds";
    if (glm::distance(drawn.Min(), min) < 0.02f && glm::distance(drawn.Max(), max) < 0.02f)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << FormatValue(drawn.Min()) << " to " << FormatValue(drawn.Max());
}

TEST(EffectDrawing, ParticlesFaceTheViewerTheirWayOrTheSky) {
    const struct {
        const char* look;
        Vec3 min, max;
    } cases[] = {
        {"", {2, -1, 0}, {4, 1, 0}},
        {"facing='Travel' stretch='0.25'", {0.5f, -1, 0}, {4, 1, 0}},
        {"facing='Up'", {2, 0, -1}, {4, 0, 1}},
        {"mesh='Cube'", {2, -1, -1}, {4, 1, 1}},
    };
    for (const auto& c : cases) {
        TestWorld world;
        world.Load(kEffectCamera);
        const SceneObject& effect = world.Load(std::string(R"(<object name="Effect" scale="2">
            <ParticleEmitter aim="0 90 0" coneAngle="0" speed="3" space="World"/><ParticleRenderer )") +
                                               c.look + "/></object>");
        effect.Get<ParticleEmitter>()->Emit(1);
        world.Step(30);
        EXPECT_TRUE(IsDrawnOver(effect, c.min, c.max)) << c.look;
        world.Step(40);
        EXPECT_TRUE(Graphics::Drawn(effect).empty());
    }
}

TEST(EffectDrawing, ParticlesCanKeepAwayFromTheCamera) {
    for (const auto& [distance, alpha] : {std::pair{3.f, 0}, {6.f, 127}, {9.f, 255}}) {
        TestWorld world;
        world.Load(kEffectCamera);
        SceneObject& effect = world.Load(
            R"(<object name="Effect"><ParticleEmitter speed="0" size="0.01"/><ParticleRenderer keepAway="4"/></object>)");
        effect.SetPosition({0, 0, distance - 20});
        effect.Get<ParticleEmitter>()->Emit(1);
        world.Step();
        EXPECT_NEAR(Graphics::Drawn(effect).at(0).geometry->vertices[0].color.a, alpha, 1) << distance;
    }
}

TEST(EffectDrawing, ParticlesAreBuiltInOldMemoryButNeverInThatOfADrawThatIsStillHeld) {
    TestWorld world;
    world.Load(kEffectCamera);
    const SceneObject& effect =
        world.Load(R"(<object name="Effect"><ParticleEmitter speed="3" life="9"/><ParticleRenderer/></object>)");
    effect.Get<ParticleEmitter>()->Emit(1);
    world.Step();
    const DrawCall held = Graphics::Drawn(effect).at(0);
    const Vec3 corner = held.geometry->vertices[0].position;

    std::set<std::weak_ptr<const Mesh::Geometry>, std::owner_less<>> built;
    for (int frame = 0; frame < 20; ++frame) {
        world.Step();
        built.insert(Graphics::Drawn(effect).at(0).geometry);
    }
    EXPECT_EQ(built.size(), 2u);  // the last frame's is held while the next is built
    EXPECT_EQ(held.geometry->vertices[0].position, corner);
    EXPECT_EQ(Graphics::Drawn(effect).at(0).range.indexCount, 6u);
}

TEST(EffectDrawing, ATrailIsAsLongAsItsLifeAndGoesWhenClearedOrAtRest) {
    TestWorld world;
    world.Load(kEffectCamera);
    SceneObject& rocket =
        world.Load(R"(<object name="Rocket"><TrailRenderer life="0.5" width="1" spacing="1"/></object>)");
    const auto fly = [&](int frames) {
        for (int i = 0; i < frames; ++i) rocket.Move({0.1f, 0, 0}), world.Step();
    };
    fly(60);
    EXPECT_TRUE(IsDrawnOver(rocket, {3, -0.5f, 0}, {6, 0.5f, 0}));
    rocket.Get<TrailRenderer>()->Clear();
    fly(3);
    EXPECT_TRUE(IsDrawnOver(rocket, {6.1f, -0.5f, 0}, {6.3f, 0.5f, 0}));
    world.Play(1);
    EXPECT_TRUE(Graphics::Drawn(rocket).empty());
}

TEST(EffectDrawing, LinesAndSpritesStandInTheirObjectsSpace) {
    TestWorld world;
    world.Load(kEffectCamera);
    const SceneObject& line = world.Load(R"(<object name="Line" position="0 1 0">
        <LineRenderer width="2"><points><item>0</item><item>0</item><item>0 3 0</item></points></LineRenderer></object>)");
    SceneObject& icon = world.Load(R"(<object name="Icon" position="5 0 0"><SpriteRenderer/></object>)");
    icon.Get<SpriteRenderer>()->sprite = Sprite::FromTexture(Texture::Create(200, 100));
    world.Step();
    EXPECT_TRUE(IsDrawnOver(line, {-1, 1, 0}, {1, 4, 0}));
    EXPECT_TRUE(IsDrawnOver(icon, {4, -0.5f, 0}, {6, 0.5f, 0}));
}

TEST(EffectDrawing, ParticlesInACanvasAreMeasuredInItsUnitsAndVanish) {
    TestWorld world;
    world.Load(R"(<object name="Screen"><Canvas/><object name="Glitter">
        <ParticleEmitter aim="-90 0 0" coneAngle="0" speed="100" size="20" space="World"/><CanvasParticles/></object></object>)");
    world.Step();
    CanvasParticles& glitter = world.Get<CanvasParticles>("Glitter");
    world.Get<ParticleEmitter>("Glitter").Emit(1);
    world.Step(30);
    ASSERT_EQ(glitter.Triangles().vertices.size(), 4u);
    EXPECT_LT(glm::distance(glitter.Triangles().vertices[2].position, Vec3(10, 60, 0)), 0.01f);
    world.Step(40);
    EXPECT_TRUE(glitter.Triangles().vertices.empty());
}

}  // namespace
