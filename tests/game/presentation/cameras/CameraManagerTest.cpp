/*
 * Drives the camera manager through switches, blends, zooms, jolts and shakes and reads the result
 * off the main camera. The manager moves the lens in its Process, so a test films at least one
 * frame before it looks at the new view. Blends are checked against the game cameras' own places,
 * mixed by hand. Other tests cover what depends on the main camera, such as its sensor, lighting,
 * post-processing and the sky. Those named after missions build a world of their own instead of
 * using the stage.
 */
#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderPass.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/presentation/rendering/PostEffectEnabler.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "tests/game/presentation/cameras/CameraStage.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"

using CameraManagerTest = CameraStage;

TEST_F(CameraManagerTest, ABlendEasesFromTheOldViewToTheNewAndIsNotRestartedByASecondSwitch) {
    const Vec3 from = Eye();
    Cameras().SwitchGameCamera("AnimDrivenCamera", 2);
    Film(0.5f);
    // After a quarter of the blend smoothstep gives 3 * 0.0625 - 2 * 0.015625 = 0.15625.
    EXPECT_TRUE(IsAbout(Eye(), Math::Lerp(from, Vec3(0, 5, 9), 0.15625f)));
    // Neither call may disturb the running blend: the first names the camera that is already
    // coming in, the second one that does not exist. Both ask for a cut, so if either counted, the
    // lens would not be halfway between 55 and 33 degrees half a second later.
    Cameras().SwitchGameCamera("AnimDrivenCamera", 0);
    Cameras().SwitchGameCamera("NoSuchCamera", 0);
    Film(0.5f);
    EXPECT_NEAR(Lens().fieldOfView, (55 + 33) / 2.f, 0.01f);
    Film(1);
    EXPECT_TRUE(IsAbout(Eye(), {0, 5, 9}));
    EXPECT_TRUE(IsAbout(Gaze(), {0, 0, -1}));
}

TEST_F(CameraManagerTest, ASwitchDuringABlendMixesBothOldViewsInOrderUntilItIsSkipped) {
    Cameras().SwitchGameCamera("AnimDrivenCamera", 2);
    Film(1);
    Cameras().SwitchGameCamera("DeathCamera", 4);
    Film(1);
    // Smoothstep of a third is 7/27, about 0.26. Mixed in the order below, the death camera has 55
    // % of the view, the default camera 19 % and the animation-driven one 26 %. Swapping the two
    // steps would exchange the shares of the two old views.
    const float third = Math::SmoothStep(0, 1, 1 / 3.f);
    const Vec3 withFirst = Math::Lerp(PlaceOf("DeathCamera"), PlaceOf("DefaultCamera"), third);
    EXPECT_TRUE(IsAbout(Eye(), Math::Lerp(withFirst, PlaceOf("AnimDrivenCamera"), third)));
    Cameras().SkipCameraBlend();
    Film();
    EXPECT_TRUE(IsAbout(Eye(), PlaceOf("DeathCamera")));
}

TEST_F(CameraManagerTest, ASwitchBehindTheGunCameraShowsOnceThatIsPutAway) {
    Cameras().ActivateGunCamera(true, 0);
    Cameras().SwitchGameCamera("AnimDrivenCamera", 0);
    Film();
    // The eye is at the walker's Gun object, so the cut made behind it has not moved the lens.
    EXPECT_TRUE(IsAbout(Eye(), {3, 6, 0}));
    Cameras().ActivateGunCamera(false, 0);
    Film();
    EXPECT_TRUE(IsAbout(Eye(), {0, 5, 9}));
}

TEST_F(CameraManagerTest, InADuelTheCamerasLookTowardsTheOpponent) {
    Walker().m_meleeOpponent =
        m_world.Load(R"(<object name="Foe" position="20 0 0"><AttackableObject/></object>)").Get<AttackableObject>();
    Film();
    // Having an opponent is not enough: until the state is Melee, the walker's own look-at point
    // counts.
    EXPECT_TRUE(IsAbout(Cameras().GetLookTowardsPos(), {0, 0, 40}));
    Walker().m_eState = Player::EPlayerState::Melee;
    Film();
    EXPECT_TRUE(IsAbout(Cameras().GetLookTowardsPos(), {20, 0, 0}));
}

TEST_F(CameraManagerTest, ANarrowScreenKeepsMostOfTheWidth) {
    Screen::SetSize(1024, 768);
    Film();
    // The screen is now 4:3. Keeping the whole width of 16:9 would take 2 atan(4/3 * tan 27.5°) =
    // 69.53 degrees; going 80 % of the way there from 55 gives 66.6.
    EXPECT_NEAR(Lens().fieldOfView, 55 + 0.8f * (69.53f - 55), 0.02f);
}

TEST_F(CameraManagerTest, ZoomMagnifiesAroundTheTouchedPoint) {
    // These points are fixed in the world before the zoom, so that their places on the screen can
    // be compared afterwards.
    const Vec3 touched = Lens().ScreenToWorld({1000, 200, 50});
    const Vec3 beside = Lens().ScreenToWorld({900, 250, 50});
    const Vec3 farSide = Lens().ScreenToWorld({10, 700, 50});
    Cameras().ZoomInOn({1000, 200}, 2, true);
    Film();
    EXPECT_TRUE(Cameras().FrustumCheck(farSide, 0)) << "units outside the zoomed window still count as seen";
    // Weapons aim in the same frame, before it is drawn.
    EXPECT_TRUE(IsAbout(Lens().WorldToScreen(touched), {1000, 200, 50}, 0.5f));
    // The point was (-100, 50) away from the touch, and a zoom of 2 doubles that to (-200, 100).
    EXPECT_TRUE(IsAbout(Lens().WorldToScreen(beside), {800, 300, 50}, 0.5f));

    // The position is empty on the way out and must not be taken as a new centre.
    Cameras().ZoomInOn({}, 0.5f, false);
    Film(0.4f);
    EXPECT_NEAR(Cameras().GetCurrentZoom(), 1.36f, 0.02f);
    EXPECT_NEAR(Cameras().GetCurrentZoomPosition().y, 200 / 720.f, 0.001f) << "the centre holds on the way out";
}

TEST_F(CameraManagerTest, ACutEndsOnlyAZoomThatIsOnItsWayOut) {
    Cameras().ZoomInOn({1000, 200}, 2, true);
    Cameras().SwitchGameCamera("AnimDrivenCamera", 0);
    Film();
    // The zoom is still wanted here, so the cut leaves it alone. Once it has been released, the
    // next cut drops the remainder within a frame, from above 1.9 to 1.
    EXPECT_EQ(Cameras().GetCurrentZoom(), 2);
    Cameras().ZoomInOn({}, 0, false);
    Film();
    EXPECT_GT(Cameras().GetCurrentZoom(), 1.9f);
    Cameras().SwitchGameCamera("DefaultCamera", 0);
    Film();
    EXPECT_EQ(Cameras().GetCurrentZoom(), 1);
}

TEST_F(CameraManagerTest, ASphereIsSeenWhileItTouchesTheView) {
    Film();
    // From 2 m behind the eye a radius of 3 reaches 1 m into the view, while a radius of 2 ends at
    // the eye itself, short of the near plane.
    const Vec3 behind = Eye() - Gaze() * 2.f;
    EXPECT_TRUE(Cameras().FrustumCheck(behind, 3));
    EXPECT_FALSE(Cameras().FrustumCheck(behind, 2));
}

TEST_F(CameraManagerTest, AimGoesToWhatIsUnderTheTouchOrFarIntoTheSky) {
    // The box is 2 high around y = -1, so its top is at y = 0.
    m_world.Load(
        R"(<object name="Ground" layer="Hitbox - Scenery"><BoxCollider center="0 -1 0" size="200 2 200"/></object>)");
    Vec3 aim;
    Cameras().RaycastAimPos({640, 360}, aim);
    // The eye is 11.368 up at z = -3.759 and looks down by 20 degrees: 11.368 / tan 20° = 31.23,
    // and 31.23 - 3.759 = 27.47.
    EXPECT_TRUE(IsAbout(aim, {0, 0, 27.47f}, 0.05f));
    // The top of the picture points about 27.5 - 20 = 7.5 degrees above the horizon, where no
    // collider is hit. The aim is then a point 500 m along the ray.
    Cameras().RaycastAimPos({640, 719}, aim);
    EXPECT_NEAR(glm::distance(aim, Eye()), 500, 1);
}

TEST_F(CameraManagerTest, TheMainCameraStandsAloneAndCarriesASensor) {
    EXPECT_EQ(Lens().Object().Parent(), nullptr);
    const SceneObject& sensor = Lens().Object().GetBelow<SphereCollider>()->Object();
    EXPECT_EQ(sensor.Tag(), "MainCamera");
    EXPECT_EQ(sensor.Layer(), LayerHelper::GetWeaponSelectLayer());
    EXPECT_TRUE(IsAbout(sensor.Position(), Eye()));
}

TEST_F(CameraManagerTest, TheSunAndSkyOfTheCratesStageAreNotForTheMission) {
    PassLighting seen;
    const Subscription watch = Graphics::Instance().passAdded.Listen([&](const RenderPass& pass) {
        // Passes drawn from another place are left out by their eye; of those that match, the last
        // one counts.
        if (pass.eye == Eye()) seen = pass.lighting;
    });
    m_world.Load(R"(<object name="Dusk"><Light color="#800000"/><Environment fogColor="#ff0000"/></object>)");
    m_world.Load(R"(<template src="loot/CrateStage" active="true"/>)");
    m_world.Step();
    // Red fog and a sun without blue belong to Dusk, although the stage was loaded after it.
    EXPECT_EQ(seen.atmosphere.fogColor, Color::FromRgb(0xff0000));
    EXPECT_EQ(seen.sun.color.z, 0);
}

TEST_F(CameraManagerTest, PostProcessingIsAddedOnceWithTheScenesOwnConfiguration) {
    m_world.Load(
        R"(<template src="cameras/MissionCameras"><CameraManager m_PostFXOverride="postfx/Mission"/></template>)");
    // Cameras() asks for the instance anew on each call, so this reaches the rig that is current
    // after the load above.
    Cameras().InitPostFX();
    Cameras().InitPostFX();
    const SceneObject& camera = Lens().Object();
    ASSERT_EQ(camera.GetAll<ZRMultiPostFX>().size(), 1u);
    EXPECT_TRUE(camera.Get<ZRMultiPostFX>()->BloomEnabled());
    EXPECT_TRUE(camera.Get<PostEffectEnabler>());
    EXPECT_EQ(camera.Get<ScreenBlur2>()->m_layer, ScreenBlur2::EBlurLayer::Game);
}

TEST_F(CameraManagerTest, WithoutAConfigurationOfItsOwnItTakesTheMissions) {
    GameDataChallenge* challenge = GameData::GetInstance().GetLevel(0)->GetChallenge(0);
    GameData::GetInstance().SetSelectedChallenge(challenge);
    // The file has to exist before InitPostFX() looks for it. Its 7 blur passes are the mark by
    // which the test knows it again.
    m_world.AddFile("data/PostFXConfigs/MultiPostFXConfig_" + challenge->GetPostFXConfigID() + ".asset",
                    R"(<ZRMultiPostFXConfig><m_Params m_bloomBlurPasses="7"/></ZRMultiPostFXConfig>)");
    Cameras().InitPostFX();
    EXPECT_EQ(Lens().Object().Get<ZRMultiPostFX>()->Params.m_bloomBlurPasses, 7);
}

TEST(MissionCameras, TheFirstPictureLooksAlongThePathWhereverThatBegins) {
    MissionWorld mission;
    mission.Start({.points = R"(<point at="0 0 100"/><point at="0 0 200"/>)"});
    // The path starts at z = 100 and leads along +z. A view turned to the world's origin would
    // have a negative z here.
    EXPECT_GT(CameraManager::GetInstance()->GetMainCamera()->Object().Forward().z, 0.5f);
}

TEST(MissionPostFX, EveryChallengeAndEveryPlaceToPatrolHasItsConfiguration) {
    TestWorld world;
    GameData& game = GameData::GetInstance();
    for (const auto& level : game.GetLevels())
        for (const auto& challenge : level->GetChallenges())
            EXPECT_TRUE(challenge->GetPostFXConfig()) << level->GetID() << ": " << challenge->GetPostFXConfigID();
    // This list is kept by hand: a further place is not checked until its id is added.
    for (const char* place : {"RS", "HB", "HH", "DM", "FD"}) {
        const std::string id =
            game.GetPatrolEnvironment(game.GetPatrolEnvironmentFromEnvID(place))->GetPostFXConfigID();
        EXPECT_TRUE(Assets::Load<ZRMultiPostFXConfig>("PostFXConfigs/MultiPostFXConfig_" + id)) << id;
    }
}

TEST(MissionPostFX, AMatchHasThatOfItsArena) {
    MissionWorld mission;
    BeginMatch(mission, RivalOfThePrologue("Ash"));
    // The selected challenge is read after BeginMatch(), which selects it.
    const std::string& arena = GameData::GetInstance().GetSelectedChallenge()->GetLevel().GetPostFXConfigID();
    EXPECT_EQ(ZRMultiPostFX::GetInstance()->Config->AssetName(), "MultiPostFXConfig_" + arena);
}

TEST_F(CameraManagerTest, TheSkydomeStaysRoundTheCamera) {
    m_game.m_CamMgr = &Cameras();
    const SceneObject& sky =
        m_world.Load(R"(<object name="Sky"><Skydome XZScale="3" YScale="2" YShift="-5"/></object>)");
    Walker().Object().SetPosition({70, 0, 0});
    Film(0.5f);
    // Film() moves the cameras after the world's step, so the sky trails the eye by a frame until
    // the world steps once more.
    m_world.Step();
    EXPECT_GT(Eye().x, 50);
    EXPECT_TRUE(IsAbout(sky.Position(), Eye() - Vec3(0, 5, 0)));
    EXPECT_EQ(sky.LocalScale(), Vec3(3, 2, 3));
}

TEST_F(CameraManagerTest, AJoltSwingsOutAndIsNotCutShortByAWeakerOne) {
    const Vec3 rest = Eye();
    Cameras().TriggerJolt({0, 0, -1});
    // A tenth as strong and triggered before the next frame, this jolt must not replace the first,
    // which goes on to swing out its full metre.
    Cameras().TriggerJolt({0, -0.1f, 0});
    for (int i = 0; i < 4; ++i) Film();
    EXPECT_NEAR(Eye().z - rest.z, -1, 0.1f);

    for (int i = 0; i < 60; ++i) Film();
    EXPECT_TRUE(IsAbout(Eye(), rest));
    // The same weak jolt does count once the camera is at rest.
    Cameras().TriggerJolt({0, -0.1f, 0});
    for (int i = 0; i < 4; ++i) Film();
    EXPECT_NEAR(Eye().y - rest.y, -0.1f, 0.01f);
}

TEST_F(CameraManagerTest, ShakesFadeInRealTime) {
    const Vec3 rest = Eye();
    const auto widestOver = [&](int frames) {
        float widest = 0;
        for (int i = 0; i < frames; ++i) Film(), widest = std::max(widest, glm::distance(Eye(), rest));
        return widest;
    };
    // With the game's time stopped, a shake can fade only by the 1/60 s that Film() hands to
    // Process().
    Time::SetScale(0);
    const struct {
        void (CameraManager::*trigger)();
        float metres;
        int frames;
    } cases[] = {{&CameraManager::TriggerSmallShake, 0.25f, 30},
                 {&CameraManager::TriggerBigShake, 1, 60},
                 {&CameraManager::TriggerWobble, 0.074f, 30}};
    for (const auto& [trigger, metres, frames] : cases) {
        (Cameras().*trigger)();
        // For the small shake, the first 15 frames must stray more than 0.0625 m and at most 0.25
        // m, the next 16 at most about half of that, and after those 31 frames nothing may be
        // left.
        const float early = widestOver(frames / 2);
        EXPECT_TRUE(early > metres / 4 && early <= metres) << early;
        const float late = widestOver(frames / 2 + 1);
        EXPECT_TRUE(late > 0.001f && late <= metres / 2 + 0.001f) << late;
        EXPECT_LT(widestOver(5), 0.0001f);
    }
}
