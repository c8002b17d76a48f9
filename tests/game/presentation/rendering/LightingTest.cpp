/*
 * Checks the lighting by its numbers instead of by pictures: the values handed to shaders, the
 * lightmaps given to renderers and the weights of light probes. Most tests load a small scene, let
 * the world step so that the managers publish their values, and read them back. Some components
 * act as soon as they are loaded or destroyed, and there no step stands in between.
 */
#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/rendering/EnvironmentModifier.h"
#include "game/presentation/rendering/LightmapTransferApply.h"
#include "game/presentation/rendering/ProbeTweaker.h"
#include "game/presentation/rendering/ZRLightManager.h"
#include "game/presentation/rendering/ZRLightingHelper.h"
#include "game/presentation/rendering/ZRPointLightData.h"
#include "tests/support/TestWorld.h"

namespace {

Vec4 ShaderGlobal(const char* name) { return Graphics::Globals().GetVector(name); }

// Four lights share each shader vector, one to a component, and they keep the order in which they
// were added. With no lights the slots hold a height of 1000, far from any scene.
TEST(ZRLightManager, TheFifthLightWaitsForASlot) {
    TestWorld world;
    world.Load(R"(<object name="Lights"><ZRLightManager/></object>)");
    world.Step();
    EXPECT_EQ(ShaderGlobal("_VtxLightPosY"), Vec4(1000));
    EXPECT_EQ(ShaderGlobal("_VtxLightAttenSq"), Vec4(4));

    std::vector<std::unique_ptr<ZRPointLightData>> lights;
    for (float x : {1, 2, 3, 4, 5}) {
        ZRPointLightData& light = *lights.emplace_back(std::make_unique<ZRPointLightData>());
        light.vPos.x = light.fIntensity = light.fAtten = x;
        ZRLightManager::AddLight(light);
        // Adding a light twice must not use two slots; otherwise x would read 1, 1, 2, 2.
        ZRLightManager::AddLight(light);
    }
    world.Step();
    EXPECT_EQ(ShaderGlobal("_VtxLightPosX"), Vec4(1, 2, 3, 4));
    EXPECT_EQ(ShaderGlobal("_VtxLightAttenSq").w, 0.25f);

    ZRLightManager::RemoveLight(*lights[0]);
    // Destroying the data is enough to take a light out, without a call to RemoveLight.
    lights[2].reset();
    world.Step();
    // Lights 2, 4 and 5 close up to the front, so the fifth finally gets a slot and the last one
    // is empty.
    EXPECT_EQ(ShaderGlobal("_VtxLightPosX"), Vec4(2, 4, 5, 0));
    EXPECT_EQ(ShaderGlobal("_VtxLightCol2"), Vec4(5, 5, 5, 0));
    EXPECT_EQ(ShaderGlobal("_VtxLightCol3"), Vec4());
}

TEST(ZRLightManager, ShowsTheFlashesOfEveryFight) {
    TestWorld world;
    world.Load(R"(<object name="Fight"><template src="combat/Managers"/></object>)");
    ZRPointLightData flash;
    flash.vPos.x = 3;
    // Nothing here creates a light manager by name; the flash only shows if the template for
    // fights brings one.
    ZRLightManager::AddLight(flash);
    world.Step();
    EXPECT_EQ(ShaderGlobal("_VtxLightPosX").x, 3);
}

TEST(GroundCover, DoesNotOutlastItsScene) {
    TestWorld world;
    SceneObject& mood = world.Load(R"(<object name="Snow"><GroundCover m_trodden="#808080"/></object>)");
    for (const char* cover : {"_GroundCover", "_RoadCover"}) EXPECT_EQ(ShaderGlobal(cover).w, 1) << cover;
    // Destroyed at once and read without a step, so the cover has to clear its values as it goes.
    mood.DestroyNow();
    for (const char* cover : {"_GroundCover", "_RoadCover"}) EXPECT_EQ(ShaderGlobal(cover).w, 0) << cover;
}

TEST(ZRPointLightFlash, FadesInGameTimeAndReturnsToItsPool) {
    TestWorld world;
    ZRPoolManager::Init();
    world.Load(R"(<object name="Lights"><ZRLightManager/></object>
                  <object name="Flash" active="false"><ZRPointLightFlash/></object>)");
    // The second round takes a flash from the pool again, which must start at full strength and at
    // its new place.
    for (float x : {3, 7}) {
        const Ref<SceneObject> flash = &ZRPoolManager::AllocFromPool(world.Find("/Flash"), nullptr, {x, 0, 0}, Quat());
        world.Step();
        EXPECT_EQ(ShaderGlobal("_VtxLightPosX").x, x);
        EXPECT_NEAR(ShaderGlobal("_VtxLightCol0").r, 2, 0.1);
        world.Play(0.25f);
        // With game time stopped, a second passes without any fading.
        Time::SetScale(0);
        world.Play(1);
        EXPECT_NEAR(ShaderGlobal("_VtxLightCol0").r, 1, 0.15);
        Time::SetScale(1);
        // The colour falls from 2 to 1 in a quarter of a second, so the flash lasts half a second;
        // 0.25 + 0.3 is past its end.
        world.Play(0.3f);
        EXPECT_EQ(ShaderGlobal("_VtxLightCol0"), Vec4());
        EXPECT_FALSE(flash->IsActiveInHierarchy());
    }
}

// The list of lightmaps has no entry for 1, names a file for 0 that does not exist, and ends in a
// number that is no entry at all. The mesh data repeats a hut and holds broken entries too, all of
// which must be survived.
TEST(LightmapTransferApply, FillsGapsAppendsAndMatchesByNameAndPlace) {
    TestWorld world;
    world.AddFile("data/Lighting/Town/lmaps.json",
                  R"([{"lmIndex": 0, "farNearTexNames": ["missing"]}, {"lmIndex": 2, "farNearTexNames": ["b"]}, 7])");
    world.AddFile("data/Lighting/Town/b.png", Texture::Create(2, 2)->EncodePng());
    world.AddFile("data/Lighting/Town/meshData.json", R"([
        {"goName": "Hut", "position": {"x": 1, "y": 0, "z": 0}, "lmapIndex": 2, "lmapOffsets": {"x": 0.5, "y": 1, "z": 0, "w": 2}},
        {"goName": "Hut", "position": {"x": 1, "y": 0, "z": 0}, "lmapIndex": 0}, {"goName": 3}, null])");
    const auto hutAt = [&](std::string x) {
        const std::string hut = "<object name='Hut' position='" + x + " 0 0'>";
        return world.Load(hut + "<object name='Mesh'><MeshRenderer mesh='Cube'/></object></object>")
            .GetBelow<MeshRenderer>();
    };
    // On either side of the tolerance: 0.009 from the saved place still matches, 0.01 does not.
    const MeshRenderer *near = hutAt("1.009"), *moved = hutAt("1.01");

    LightmapTransferApply::AssignLightmaps("Town", false);
    const auto& lightmaps = BakedLight::Current().lightmaps;
    ASSERT_EQ(lightmaps.size(), 3);
    // Slot 1 is filled with the same texture as slot 2, while slot 0 stays empty for want of its
    // file.
    EXPECT_TRUE(!lightmaps[0] && lightmaps[1] && lightmaps[1] == lightmaps[2]);
    // The first entry for the hut holds; the second, with index 0, does not replace it.
    EXPECT_EQ(near->lightmapIndex, 2);
    EXPECT_EQ(near->lightmapScaleOffset, Vec4(0.5f, 1, 0, 2));
    EXPECT_EQ(moved->lightmapIndex, -1);

    const MeshRenderer* later = hutAt("1");
    // Appending puts three more behind the three there are, so index 2 becomes 3 + 2 = 5 for the
    // new hut. The hut that already had a lightmap keeps it.
    LightmapTransferApply::AssignLightmaps("Town", true);
    // An unknown place leaves the lightmaps as they are, although this call does not append.
    LightmapTransferApply::AssignLightmaps("Nowhere", false);
    EXPECT_EQ(lightmaps.size(), 6);
    EXPECT_EQ(later->lightmapIndex, 5);
    EXPECT_EQ(near->lightmapIndex, 2);
}

TEST(ZRLightingHelper, ASceneLeftReadyForBakingIsPlayedWithoutDoubleShadows) {
    TestWorld world;
    world.Load(R"(<object name="Lighting">
        <ZRLightingHelper m_gameLight="Sun" m_excludeFromLightmapBake="NotInLightmaps" m_bakedShadowCasters="Wall"
                          m_excludeFromLightprobeBake="NotInProbes"/>
        <object name="Sun" active="false"><Light intensity="3" shadows="true"/></object>
        <object name="NotInLightmaps"/><object name="NotInProbes" active="false"/>
        <object name="Wall"><MeshRenderer mesh="Quad"/></object></object>)");
    // Loading alone has put the scene in order for play. The wall's shadow is already baked, so
    // neither the sun nor the wall casts another.
    EXPECT_TRUE(world.Find("Sun").IsActive());
    EXPECT_EQ(world.Get<Light>("Sun").intensity, 1);
    EXPECT_FALSE(world.Get<Light>("Sun").shadows);
    EXPECT_FALSE(world.Get<MeshRenderer>("Wall").castShadows);
    EXPECT_FALSE(world.Find("NotInLightmaps").IsActive());
    EXPECT_TRUE(world.Find("NotInProbes").IsActive());

    world.Get<ZRLightingHelper>("Lighting").SetMode(ZRLightingHelperMode::BakeLightmaps);
    EXPECT_FALSE(world.Find("Sun").IsActive());
}

TEST(ProbeTweaker, TweaksDoNotPileUp) {
    TestWorld world;
    BakedLight::Current().probes.resize(2);
    // Taken after the resize, which may move the probes and leave an older reference dangling.
    auto& weights = BakedLight::Current().probes[1].coefficients;
    weights.fill(1);
    world.Load(
        R"(<object name="T"><ProbeTweaker m_intensity="2" m_tint="1 0.5 0" m_sky="0 1 0" m_ground="0 0 1"/></object>)");
    // Applied once more after loading, and the result must be that of a single application to the
    // original weights.
    world.Get<ProbeTweaker>("T").ApplyTweaks();
    // Nine weights for each channel, so 0, 9 and 18 are the first of red, green and blue. Green is
    // 1 * 2 * 0.5 + 0.25 from the sky, blue 0 + 0.25 from the ground.
    EXPECT_EQ(Vec3(weights[0], weights[9], weights[18]), Vec3(2, 1.25f, 0.25f));
    // In the second weight the sky adds its quarter and the ground subtracts it, which tells up
    // from down.
    EXPECT_EQ(Vec3(weights[1], weights[10], weights[19]), Vec3(2, 1.25f, -0.25f));
    // The last weight of green is only scaled, 1 * 2 * 0.5, and gets nothing from sky or ground.
    EXPECT_EQ(weights[17], 1);
}

TEST(EnvironmentModifier, TheRoomsLightIsClampedAndColouredByItsTemperature) {
    TestWorld world;
    auto& room = *world.Load(R"(<object name="Room"><EnvironmentModifier/></object>)").Get<EnvironmentModifier>();
    world.Step();
    room.ToggleARKitAmbientLightOn();
    const struct {
        float kelvin, lumens;
        // The colour of the temperature times the strength, at a low and at a high extreme: 100
        // lumens give 0.15 and 5000 give 3.5.
        Vec3 color;
    } cases[] = {{0, 100, Vec3(1, 0.695f, 0.431f) * 0.15f}, {20000, 5000, Vec3(0.822f, 0.874f, 1) * 3.5f}};
    for (const auto& each : cases) {
        room.SetAmbientColorTemperature(each.kelvin);
        room.SetAmbientIntensity(each.lumens);
        world.Step();
        EXPECT_LT(glm::distance(ShaderGlobal("_ARKitAmbientColour"), Vec4(each.color, 1)), 0.005f) << each.kelvin;
    }
}

}  // namespace
