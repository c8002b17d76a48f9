#include "game/presentation/rendering/UVScroll.h"
#include "game/presentation/rendering/UberCrateGlow.h"
#include "game/presentation/rendering/ZRCameraFacingGlow.h"

#include <gmock/gmock.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Graphic.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/presentation/rendering/ReplicateImage.h"
#include "tests/support/TestWorld.h"

namespace {

TEST(ReplicateImage, MakesACentredRowOfWhichSomeAreLit) {
    TestWorld world;
    world.Load(R"(<object name="UI"><Canvas/><object name="Pips" rect="center 4 4"><RawImage/>
                    <ReplicateImage m_numCopies="3" m_vOffset="10 0" m_centered="true" m_iLitCount="2"/></object></object>)");
    auto& pips = world.Get<ReplicateImage>("Pips");
    const auto row = [&] {
        std::vector<UIVertex> stream;
        world.Get<Graphic>("Pips").Triangles().GetTriangleStream(stream);
        std::vector<std::pair<float, int>> leftEdgesAndAlphas;
        for (size_t i = 0; i < stream.size(); i += 6)
            leftEdgesAndAlphas.emplace_back(stream[i].position.x, stream[i].color.a);
        return leftEdgesAndAlphas;
    };
    using testing::Pair;
    EXPECT_THAT(row(), testing::ElementsAre(Pair(-12, 255), Pair(-2, 255), Pair(8, 128)));
    pips.SetNumCopies(0);
    pips.SetLitCount(0);
    EXPECT_THAT(row(), testing::ElementsAre(Pair(-2, 128)));
    pips.SetNumCopies(40);
    EXPECT_EQ(row().size(), 32);
    pips.SetOffset({300, -300});
    EXPECT_EQ(pips.offset(), Vec2(256, -256));

    UIMesh many;
    for (int i = 0; i < 11; ++i) many.AddRect({0, 0, 1, 1}, {}, {});
    pips.ModifyMesh(many);
    EXPECT_EQ(many.indices.size(), 66);
}

TEST(ZRCameraFacingGlow, StandsBeforeItsAnchorButNeverPastHalfTheWay) {
    TestWorld world;
    world.Load(R"(<object name="Eye" tag="MainCamera" position="10 1 0"><Camera/></object>
        <object name="Lamp"><object name="Glow" position="0 1 0">
          <ZRCameraFacingGlow DistanceForward="2" Rotate="true" RotationSpeed="90"/></object></object>)");
    const SceneObject& glow = world.Find("Glow");
    world.Step(60);
    EXPECT_LT(glm::distance(glow.Position(), Vec3(2, 1, 0)), 1e-3f);
    EXPECT_NEAR(glow.Forward().x, 1, 1e-3f);
    EXPECT_NEAR(glow.Up().y, 0, 0.03f);
    world.Find("Eye").SetPosition({0, 1, -1});
    world.Step();
    EXPECT_LT(glm::distance(glow.Position(), Vec3(0, 1, -0.5f)), 1e-3f);
}

TEST(ZRAspectOccluder, NothingOfItIsLeftInPlay) {
    TestWorld world;
    const SceneObject& screen = world.Load(R"(<object name="Screen"><object name="Bars"/><object name="Content"/>
        <object name="Preview"><ZRAspectOccluder m_occluderObject="../Bars"/></object></object>)");
    world.Step();
    EXPECT_THAT(screen.Children(), testing::ElementsAre(&world.Find("Content")));
}

TEST(RenderingHelpers, ScrollGlowAndSortOnlyTheirOwnRenderer) {
    TestWorld world;
    world.Load(R"(<object name="Crate"><MeshRenderer mesh="Quad" material="Additive"/><ClipPlayer/>
        <UVScroll m_VSpeed="-0.5"><m_Renderers><item>.</item></m_Renderers></UVScroll>
        <UberCrateGlow m_alphaCurve="0 3, 1 3"><m_glowObjects><item>.</item></m_glowObjects></UberCrateGlow>
        <ZRSetSortingLayer m_sortingOrder="7"/></object>)");
    auto& renderer = world.Get<Renderer>("Crate");
    const auto opening = std::make_shared<AnimationClip>();
    opening->length = 2;
    world.Get<ClipPlayer>("Crate").AddClip(opening, "Open");
    world.Get<ClipPlayer>("Crate").Play("Open");
    world.Step(60);
    EXPECT_EQ(renderer.SharedMaterial()->MainColor().a, 1);
    world.Step(204);
    EXPECT_EQ(renderer.SharedMaterial()->MainColor().a, 0);
    EXPECT_LT(glm::distance(renderer.SharedMaterial()->MainTextureOffset(), Vec2(0.1f, -0.2f)), 0.01f);
    EXPECT_EQ(renderer.sortingOrder, 7);
    EXPECT_EQ(Material::Find("Additive")->MainTextureOffset(), Vec2());
}

}  // namespace
