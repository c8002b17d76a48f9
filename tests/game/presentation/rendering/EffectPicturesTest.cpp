/*
 * Renders a tiny scene offscreen and judges the effects of the game by the colours of single
 * pixels. The fixture sets up a camera and a red wall whose left edge falls on the middle column,
 * so red found left of column 50 has been blurred, spilled or bent there. The tests change a
 * component or a material, let a frame pass and read the picture again. The photo tests add a
 * second camera with an overlay to the same scene and look at the captured image as well as at the
 * screen.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "game/hud/InGameUIBackground.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/ColorGrading.h"
#include "game/presentation/rendering/FEMaskedBlurTrackKnight.h"
#include "game/presentation/rendering/FullScreenVignette.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/PostEffectEnabler.h"
#include "game/presentation/rendering/ScreenBlur.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/shell/Global.h"
#include "tests/support/TestWorld.h"

namespace {

// 100 by 100 pixels: black on the left, a red wall on the right.
class Effects : public testing::Test {
protected:
    // The wall is 20 wide around x = 10, so it begins at x = 0, the middle of the view. The view
    // is 10 units wide, which makes a pixel a tenth of a unit.
    Effects() {
        world.Load(R"(
            <object name="Eye" tag="MainCamera" position="0 0 -10">
              <Camera orthographic="true" clear="Color"/><ScreenBlur2 m_layer="Game"/></object>
            <object name="Wall" position="10 0 0" scale="20"><MeshRenderer mesh="Quad" material="Unlit" color="1 0 0"/></object>)");
    }

    // Steps before it captures, so a change made on the line before is already in the picture.
    // Each call therefore also moves the game on by a frame. Rows count from the bottom.
    Color32 At(int x, int y = 50) {
        world.Step();
        return Graphics::Capture()->Pixel(x, y);
    }

    // The mean of the red over the wall, from 0 to 255.
    int WallRed() {
        world.Step();
        const std::shared_ptr<Texture> picture = Graphics::Capture();
        int sum = 0;
        // 5000 pixels are the 50 columns from 50 to 99 in each of the 100 rows.
        for (int pixel = 0; pixel < 5000; ++pixel) sum += picture->Pixel(50 + pixel % 50, pixel / 50).r;
        return sum / 5000;
    }

    // Sky and ground get the same half grey, so the wall reads about 128 whichever way it faces,
    // and the fog is off so that it cannot tint it. Tests measure darkening and brightening
    // against that 128.
    Material& LightTheWall(std::string_view material) {
        world.Load(
            R"(<object name="Air"><Environment ambientSky="#808080" ambientGround="#808080" fog="false"/></object>)");
        Wall().SetMaterial(Material::Find(material));
        return Wall().OwnMaterial();
    }

    SceneObject& Eye() { return world.Find("Eye"); }
    Renderer& Wall() { return world.Get<Renderer>("Wall"); }

    TestWorld world{{.display = EngineOptions::Display::Offscreen, .width = 100, .height = 100}};
};

TEST_F(Effects, BloomSpillsOnlyOnTheTierThatPermitsIt) {
    auto& effects = Eye().Add<ZRMultiPostFX>();
    // Without a config the effect has nothing to do and switches itself off during this step.
    EXPECT_EQ(At(52).r, 255);
    EXPECT_FALSE(effects.IsEnabled());

    // Four times full red, to leave plenty of light above white for the bloom.
    Wall().color = {4, 0, 0};
    effects.ApplyConfig(Assets::Load<ZRMultiPostFXConfig>("postfx/Mission"));
    Eye().Add<PostEffectEnabler>();
    Global::SetInGame(true);
    PerformanceManager::Init();
    // Two pixels left of the wall: black unless light spills over. The automatic quality level
    // does not permit bloom, so the effect rests in spite of its config.
    EXPECT_EQ(At(48).r, 0);
    EXPECT_FALSE(effects.IsEnabled());

    PerformanceManager::SetUserQualityLevel(EUserVisualQualityLevels::SuperHigh);
    PerformanceManager::ApplyPerformanceSettings();
    EXPECT_GT(At(48).r, 40);
    EXPECT_LT(At(38).r, 3);
    // Params can be changed for this camera alone; the shared config still says 384 at the end.
    effects.Params.m_bloomBufferWidth = 48;
    EXPECT_GT(At(38).r, 40) << "a coarser buffer spreads it wider";
    EXPECT_EQ(effects.Config->GetParams().m_bloomBufferWidth, 384);
}

TEST_F(Effects, TheMaskedBlurLeavesWhatItTracksSharp) {
    auto& effects = Eye().Add<ZRMultiPostFX>();
    // A quarter of the picture's size, so that the blur reaches visibly across the edge.
    effects.Params.m_blurBufferWidth = effects.Params.m_blurBufferHeight = 25;
    effects.SetMaskPosition({0.5f, 0.2f}, 0.5f, 1);
    // The mask is centred on 0.2 of the height, so row 20 stays sharp while row 80 is blurred.
    EXPECT_EQ(At(48, 20).r, 0);
    EXPECT_GT(At(48, 80).r, 40);

    auto& tracker = Eye().Add<FEMaskedBlurTrackKnight>();
    tracker.posToTrack = &world.Load(R"(<object name="Knight" position="2.5 3 0"/>)");
    tracker.postFX = &effects;
    tracker.mainCam = Eye().Get<Camera>();
    world.Step();
    // The knight's x of 2.5 in a view from -5 to 5 gives 7.5 / 10 = 0.75. His height of 3 does not
    // count: y stays at the middle.
    EXPECT_EQ(effects.Params.m_maskedBlurCenterPos, Vec2(0.75f, 0.5f));
    // With nobody to track the blur ends altogether, rather than staying at the last place.
    world.Find("Knight").SetActive(false);
    EXPECT_EQ(At(48, 95).r, 0);
    EXPECT_FALSE(effects.IsEnabled());
}

TEST_F(Effects, ALookUpTableRecoloursOnceThereIsOne) {
    auto& effects = Eye().Add<ZRMultiPostFX>();
    effects.SetLUTEnabled(true);
    Wall().color = {0.8f, 0.4f, 0.2f};
    // Enabled but without a table, the effect leaves the colours alone: 0.8, 0.4 and 0.2 times
    // 255.
    EXPECT_EQ(At(70), (Color32{204, 102, 51, 255}));

    // Four steps for each channel: 0, 85, 170 and 255.
    const auto shade = [](int cell) { return uint8_t(cell * 85); };
    effects.Params.m_LUT = Texture::Create(16, 4);  // swaps red and blue
    // The table is four tiles side by side: red runs within a tile, green upwards and blue from
    // tile to tile. Writing the tile number as red and the column within it as blue makes the
    // swap.
    for (int x = 0; x < 16; ++x)
        for (int y = 0; y < 4; ++y) effects.Params.m_LUT->SetPixel(x, y, {shade(x / 4), shade(y), shade(x % 4), 255});
    EXPECT_NEAR(At(70).r, 51, 2);
    EXPECT_NEAR(At(70).g, 102, 2);
    effects.Params.m_LUTStrength = 0.5f;
    // Halfway between the wall's own blue of 51 and the 204 from the table.
    EXPECT_NEAR(At(70).b, 127, 2);
}

TEST_F(Effects, GradingComesWithMeleeWhereItIsAllowed) {
    // Without saturation the red wall turns grey, and grey has green in it. Any green therefore
    // shows that the grading is at work.
    Eye().Add<ColorGrading>().saturation = 0;
    Eye().Add<PostEffectEnabler>();
    Game game;
    Player player;
    Game::s_Instance = &game;
    game.m_Player = &player;
    PerformanceManager::SetColorGradingEnabled(true);
    EXPECT_EQ(At(70).g, 0);
    player.m_eState = Player::EPlayerState::Melee;
    EXPECT_GT(At(70).g, 40);
    PerformanceManager::SetColorGradingEnabled(false);
    EXPECT_EQ(At(70).g, 0);
}

TEST_F(Effects, AOneShotBlurKeepsItsStillAndLeavesThePicture) {
    auto& blur = *Eye().Get<ScreenBlur2>();
    blur.EnableProcessing(true, true);
    // Holding the texture here keeps it alive after the blur lets go of it, which it has done by
    // the next frame.
    const auto still = std::static_pointer_cast<RenderTexture>(blur.GetTexture());
    EXPECT_EQ(At(49).r, 0);
    EXPECT_EQ(blur.GetTexture(), nullptr);

    // Had the still been taken again after this, its red would be gone.
    Wall().color = {0, 1, 0};
    world.Step(3);
    // Just on the dark side of the blurred edge, hence some red but less than half.
    EXPECT_THAT(still->ReadPixels()->Pixel(126, 64).r, testing::AllOf(testing::Gt(30), testing::Lt(127)));
    EXPECT_EQ(still->ReadPixels()->Pixel(200, 64).r, 255);
}

TEST_F(Effects, TheVignetteShowsTheLivePictureOnlyInItsHole) {
    Game game;
    Game::s_Instance = &game;
    // The rig is inactive and only supplies the manager through which the main camera is found.
    game.m_CamMgr = world.Load(R"(<object name="Rig" active="false"><CameraManager/></object>)").Get<CameraManager>();
    game.m_CamMgr->m_MainCamera = Eye().Get<Camera>();
    world.Load(R"(<object name="UI"><Canvas/><object name="Veil" rect="fill" active="false">
                    <RawImage material="Vignette"/><FullScreenVignette m_image="." FadeSpeed="10"/></object></object>)");
    FullScreenVignette::GetInstance()->SetHolePos(0.75f, 0.2f);
    FullScreenVignette::GetInstance()->FadeIn();
    world.Play(1);
    // The veil already holds a still of the red wall, so green can only come from the live
    // picture.
    Wall().color = {0, 1, 0};
    EXPECT_EQ(At(75, 20), (Color32{0, 255, 0, 255}));
    EXPECT_EQ(At(75, 80), (Color32{255, 0, 0, 255}));
}

TEST_F(Effects, TheBackdropOfTheMenusIsDarkEnoughForTextsAlsoOverSnow) {
    constexpr int kDarkEnough = 76;  // for an amber text to have 4.5 times its light
    Game game;
    Game::s_Instance = &game;
    game.m_CamMgr = world.Load(R"(<object name="Rig" active="false"><CameraManager/></object>)").Get<CameraManager>();
    game.m_CamMgr->m_MainCamera = Eye().Get<Camera>();
    world.Load(R"(<object name="UI"><Canvas/><template src="hud/MenuBackdrop"/></object>)");
    Wall().color = {0.9f, 0.9f, 0.9f};  // snow in the sun
    InGameUIBackground::GetInstance()->FadeIn();
    world.Play(1);
    // The snow alone would read about 230, so the backdrop must take away two thirds of it or
    // more.
    EXPECT_LT(At(70).g, kDarkEnough);
    EXPECT_GT(At(70).g, 0) << "the still is not there";
}

TEST_F(Effects, AScreenBlurRestsTheCamerasThatItCovers) {
    world.Load(R"(
        <object name="Spare"><Camera/></object>
        <object name="Top" position="0 0 -2"><Camera depth="1" clear="Depth" layers="UI" orthographic="true"/></object>
        <object name="Cover" layer="UI" scale="10"><MeshRenderer mesh="Quad" material="Transparent"/>
          <ScreenBlur BlurCamera="/Spare" Width="64" Height="64" BlurMtl="ScreenBlur" OutputMtl="Transparent"/></object>)");
    auto& cover = world.Get<ScreenBlur>("Cover");
    Camera& eye = *Eye().Get<Camera>();
    // An empty entry in the list must do no harm.
    cover.SourceCameras = {&eye, nullptr};
    EXPECT_EQ(At(47).r, 0);
    cover.FadeIn();
    world.Play(0.6f);
    // The cover now shows a blurred still, so the camera behind it need not draw.
    EXPECT_FALSE(eye.IsEnabled());
    EXPECT_GT(At(47).r, 40);
    EXPECT_LT(At(5).r, 5);

    cover.FadeOut();
    world.Step();
    // The camera is back while the cover is still fading, so there is a live picture to fade to.
    EXPECT_TRUE(eye.IsEnabled() && cover.IsVisible());
    cover.Reset();
    EXPECT_EQ(At(47).r, 0);
}

TEST_F(Effects, DamageBlackensAndDissolvingEatsAway) {
    Material& material = LightTheWall("Debris");
    material.SetFloat("_DissolveAmount", -0.5f);
    // Keeps the glow at the dissolving edges from adding to the red that is measured.
    material.SetColor("_EmberColor", Color::Black());
    EXPECT_NEAR(WallRed(), 128, 2);
    material.SetFloat("_DamageLevel", 1);
    EXPECT_LT(WallRed(), 64);

    material.SetFloat("_DamageLevel", 0);
    material.SetFloat("_DissolveAmount", 0.4f);
    // Part of the wall is gone and shows the black behind it, so the mean falls without reaching
    // zero.
    EXPECT_THAT(WallRed(), testing::AllOf(testing::Gt(20), testing::Lt(110)));
    material.SetFloat("_DissolveAmount", 1);
    EXPECT_EQ(WallRed(), 0);
}

TEST_F(Effects, TheWorldTakesVertexLightsCanopyAndFog) {
    LightTheWall("Lit");
    world.Load(R"(<object name="Lights"><ZRLightManager/></object>
                  <object name="Lamp" position="10 0 -30"><ZRPointLight><LightData fAtten="150" fIntensity="0.4"/></ZRPointLight></object>)");
    EXPECT_GT(WallRed(), 175);
    // The lamp stays in the scene, but without the manager its light no longer reaches the
    // shaders.
    world.Find("Lights").Destroy();
    world.Step();
    EXPECT_NEAR(WallRed(), 128, 2);

    world.Load(
        R"(<object name="Trees"><EnvironmentModifier m_fogEnabled="false" m_canopyColor="#000000" m_canopyRange="50"/></object>)");
    EXPECT_LT(WallRed(), 64);
    // The camera is 10 units from the wall, twice the range of this fog, so nothing but fog colour
    // is left. The modifier loaded last wins over the one that turns fog off.
    world.Load(R"(<object name="Mist"><EnvironmentModifier m_fogColor="#0000ff" m_fogRange="5"/></object>)");
    EXPECT_EQ(At(70), (Color32{0, 0, 255, 255}));
}

TEST_F(Effects, WindBendsFoliageMostAtItsTip) {
    LightTheWall("Foliage").SetFloat("_Sway", 2);
    EXPECT_EQ(At(47, 90).r, 0);
    world.Load(R"(<object name="Wind" rotation="0 -90 0"><WindZoneModifier m_windMain="5"/></object>)");
    // The sway changes with time, so it is enough for the tip to cross the edge at some moment.
    // The check itself steps a frame too.
    EXPECT_TRUE(world.PlayUntil([&] { return At(47, 90).r > 0; }, 4));
    EXPECT_EQ(At(48, 1).r, 0);
    EXPECT_EQ(Graphics::Globals().GetFloat("_WindStrength"), 0.35f);
}

class Photo : public Effects {
protected:
    Photo() {
        world.Load(R"(<template src="PhotoCapture">
            <change path="Camera"><ZRPhotoCapture m_width="48" m_height="54"/></change>
            <change path="Overlay"><object name="Band" layer="UI" rect="bottom 300"><RawImage color="#0000ff"/></object></change>
          </template>)");
    }

    ZRPhotoCapture& Capture() { return world.Get<ZRPhotoCapture>("PhotoCapture/Camera"); }
    // Starts a capture and waits up to a second for its texture; false means that none came.
    bool Take() {
        Capture().DoCapture(nullptr);
        return world.PlayUntil([&] { return Capture().GetCapturedTexture() != nullptr; }, 1);
    }
};

TEST_F(Photo, ItsJpegOpensAndShowsTheViewUnderTheOverlay) {
    PerformanceManager::SetUserQualityLevel(EUserVisualQualityLevels::Low);
    PerformanceManager::Init();
    ASSERT_TRUE(Take());
    // Taking a photo leaves the player's low detail in force.
    EXPECT_EQ(Quality::Current().shaderDetail, 50);

    const std::string path = Capture().SaveImage();
    EXPECT_THAT(path, testing::EndsWith("/PhotoCapture.jpg"));
    const std::string bytes = Files::Read(path).value();
    // The two bytes that begin a JPEG. Its compression is lossy, so the colours below are compared
    // with limits instead of exact values.
    EXPECT_THAT(bytes, testing::StartsWith("\xff\xd8"));
    const std::shared_ptr<Texture> photo = Texture::Decode(bytes);
    ASSERT_TRUE(photo);
    EXPECT_EQ(photo->Size(), Vec2(48, 54));
    EXPECT_GT(photo->Pixel(44, 45).r, 230);
    EXPECT_LT(photo->Pixel(2, 45).r, 80);
    // The band of the overlay lies along the bottom of the photo.
    EXPECT_GT(photo->Pixel(44, 3).b, 230);
    EXPECT_EQ(At(70, 3), (Color32{255, 0, 0, 255})) << "the overlay stays off the screen";
}

TEST_F(Photo, DiscardingAtAnyMomentLeavesNothingForTheNext) {
    // Discards in the frame of the request itself and then one, two and three frames later, to
    // meet the capture at different stages.
    for (int frames = 0; frames < 4; ++frames) {
        SCOPED_TRACE(frames);
        Wall().color = {1, 0, 0};
        Capture().DoCapture(nullptr);
        world.Step(frames);
        Capture().Discard();
        EXPECT_EQ(Camera::All().size(), 1);
        EXPECT_EQ(world.Get<Camera>("OverlayCamera").target, nullptr);
        // Gives an abandoned capture time to finish late, which it must not do.
        world.Step(3);
        EXPECT_EQ(Capture().SaveImage(), "");

        // A new colour tells the next photo from a leftover of the discarded one.
        Wall().color = {0, 1, 0};
        ASSERT_TRUE(Take());
        EXPECT_GT(Capture().GetCapturedTexture()->Pixel(44, 45).g, 230);
        Capture().Discard();
    }
}

TEST_F(Photo, AFailedWriteGivesNoPath) {
    ASSERT_TRUE(Take());
    // Creating a folder below the photo's path turns the path itself into a folder, which cannot
    // be opened for writing as a file.
    std::filesystem::create_directories(Capture().GetFilename() + "/in the way");
    EXPECT_EQ(Capture().SaveImage(), "");
    EXPECT_THAT(world.TakeErrors(), testing::SizeIs(1));
}

}  // namespace
