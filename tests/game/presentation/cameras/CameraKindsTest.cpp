/*
 * Puts each game camera in turn on the screen and compares the lens with positions worked out by
 * hand. Tests set a camera's data first, switch to it second, then film some frames. The fixture
 * adds the scene objects Arc, Post and Dolly to the rig of CameraStage, and its two shot helpers
 * pass on the name of the camera shown at that moment as the one to return to. The last two tests
 * do without the stage.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "game/player/PlayerMovement.h"
#include "game/presentation/cameras/CameraAnimated.h"
#include "game/presentation/cameras/CameraCinematic.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/WalkerCameras.h"
#include "tests/game/presentation/cameras/CameraStage.h"

namespace {

class CameraKindsTest : public CameraStage {
protected:
    CameraKindsTest() {
        // Linear keys let poses be read off: after 1 of the 2 seconds x is 20 and the field of
        // view 40.
        m_world.AddFile(
            "animations/Dolly.clip",
            R"(<clip ease="Linear"><track position="0: 10 0 0; 2: 30 0 0" Camera.fieldOfView="0: 30; 2: 50"/></clip>)");
        m_world.Load(R"(
            <object name="Arc" position="0 5 -20"><CinematicCameraData Duration="2"/></object>
            <object name="Post" position="0 8 -30" rotation="10 0 0"><FixedPointCameraData/></object>
            <object name="Dolly">
              <Camera/><ClipPlayer clip="Dolly" playAutomatically="false"/>
              <AnimatedCameraData AnimName="Dolly" ReturnToPreviousCam="true"/>
            </object>)");
    }

    void StartArc() {
        // GameCamera() has to be read before the switch; afterwards it would name the cinematic
        // camera itself.
        Kind<CameraCinematic>().SetData(GameCamera(), m_world.Get<CinematicCameraData>("Arc"));
        Cameras().SwitchGameCamera("CinematicCamera", 0);
    }
    void StartDolly() {
        Kind<CameraAnimated>().SetData(Dolly(), GameCamera());
        Cameras().SwitchGameCamera("AnimatedCamera", 0);
    }
    void ShowPost() {
        Kind<CameraFixedPoint>().SetData(m_world.Get<FixedPointCameraData>("Post"), 0);
        Cameras().SwitchGameCamera("FixedCamera", 0);
    }
    void AddHostile(Vec3 position) {
        m_world
            .Load(
                R"(<object name="Foe"><AttackableObject LookedAt="true" ApproxRadius="3" ApproxHeight="2"/></object>)")
            .SetPosition(position);
    }
    AnimatedCameraData& Dolly() { return m_world.Get<AnimatedCameraData>("Dolly"); }
    static std::shared_ptr<CameraDefDefault> WithFoV(float fov) {
        auto def = std::make_shared<CameraDefDefault>();
        def->Config.FOV = fov;
        return def;
    }
};

}  // namespace

TEST_F(CameraKindsTest, TheDefaultCameraTrailsBehindTheWalker) {
    EXPECT_TRUE(IsAbout(Eye(), {0, 11.368f, -3.759f}));
    EXPECT_NEAR(Lens().Object().Euler().x, 20, 0.01f);
    Walker().Object().SetPosition({0, 0, 10});
    Film();
    // The walker has jumped 10 m, but the eye covers 1 m of that in the first frame, from -3.759
    // to -2.759.
    EXPECT_NEAR(Eye().z, -2.759f, 0.01f);
    Walker().m_vLookAtPos = {40, 0, 10};
    Film(8);
    EXPECT_TRUE(IsAbout(Eye(), {-3.759f, 11.368f, 10}));
    EXPECT_NEAR(Lens().Object().Euler().y, 90, 0.1f);
}

TEST_F(CameraKindsTest, AFramingEasesOnlyOnTheCameraThatIsShown) {
    CameraDefault& camera = Kind<CameraDefault>();
    camera.SwitchConfig(WithFoV(87), 2);
    Film(0.5f);
    // A quarter of the 2 s has passed. Smoothstep turns 0.25 into 0.15625, and 55 + 32 * 0.15625 =
    // 60.
    EXPECT_NEAR(camera.GetState().fFoV, 60, 0.01f);

    Cameras().SwitchGameCamera("DeathCamera", 0);
    Film();
    // The default camera is hidden now, so this framing applies without easing. The check reads
    // the camera's own state because the lens is still in its 2 s blend.
    camera.SwitchConfig(WithFoV(30), 2);
    Cameras().SwitchGameCamera("DefaultCamera", 2);
    Film();
    EXPECT_FLOAT_EQ(camera.GetState().fFoV, 30);

    // A null definition brings back DefaultConfig.
    camera.SwitchConfig(nullptr, 0);
    Cameras().Process(0);
    EXPECT_FLOAT_EQ(camera.GetState().fFoV, camera.DefaultConfig->Config.FOV) << "a cut in a frame without length";
}

TEST_F(CameraKindsTest, TheOffsetCameraTurnsWithTheWalkerAndRolls) {
    auto def = std::make_shared<CameraDefOffsetFromPlayer>();
    def->Config = {.CamOffset = {0, 4, -6}, .LookAtOffset = {0, 4, 0}, .RollAmount = 30};
    Walker().m_qFacingDir = Math::AngleAxis(90, Math::kUp);
    Kind<CameraOffsetFromPlayer>().SwitchConfig(def, 1);
    Cameras().SwitchGameCamera("OffsetCamera", 0);
    Film();
    // Facing +x turns the offset (0, 4, -6) into (-6, 4, 0). Both offsets are 4 high, so the view
    // is level and just yaw 90 and roll 30 remain.
    EXPECT_TRUE(IsAbout(Eye(), {-6, 4, 0}));
    EXPECT_LT(Math::Angle(Lens().Object().Rotation(), Math::FromEuler({0, 90, 30})), 0.1f);
}

TEST_F(CameraKindsTest, TheDeathCameraKeepsTheHeadingOfTheLastView) {
    Cameras().SwitchGameCamera("AnimDrivenCamera", 0);
    // This frame makes the view along -z the last one seen. The death camera therefore ends up at
    // z = 17, in front of the walker, instead of behind.
    Film();
    Cameras().SwitchGameCamera("DeathCamera", 0);
    Film(1);
    EXPECT_TRUE(IsAbout(Eye(), {0, 25, 17}));
    EXPECT_TRUE(IsAbout(Gaze(), Math::Normalized(Vec3(0, -25, -15))));
}

TEST_F(CameraKindsTest, AFixedPointTurnsHalfWayToTheFightAfterItsDelayAndKeepsItsPitch) {
    AddHostile({30, 0, -30});  // a quarter turn from the walker
    ShowPost();
    Film(2.9f);
    EXPECT_TRUE(IsAbout(Gaze(), m_world.Find("Post").Forward()));
    Film(6);
    // From the post, the middle between walker and foe, near (15, 0, -15), is 45 degrees to the
    // side, and half of that is close to the expected 22.7. No roll may read as 0 or as 360, hence
    // two checks.
    EXPECT_TRUE(IsAbout(Lens().Object().Euler(), {10, 22.7f, 0}, 0.2f) ||
                IsAbout(Lens().Object().Euler(), {10, 22.7f, 360}, 0.2f));
}

TEST_F(CameraKindsTest, AFixedCameraThatIsShownTravelsToItsNextPoint) {
    ShowPost();
    Film();
    SceneObject& next = m_world.Load(R"(<object name="Next" position="32 8 -30"><FixedPointCameraData/></object>)");
    Kind<CameraFixedPoint>().SetData(*next.Get<FixedPointCameraData>(), 2);
    Film(0.5f);
    // A quarter of the time covers 0.15625 of the 32 m, which is 5 m.
    EXPECT_TRUE(IsAbout(Eye(), {5, 8, -30}));

    // Cut short, that journey does not go on at the camera's next turn.
    Cameras().SwitchGameCamera("OffsetCamera", 0);
    Film();
    ShowPost();
    Film();
    EXPECT_TRUE(IsAbout(Eye(), {0, 8, -30}));
}

TEST_F(CameraKindsTest, ACinematicShotRunsAlongItsArcAndCutsBackToAFreshView) {
    Cameras().SwitchGameCamera("OffsetCamera", 0);
    Film();
    StartArc();
    Film();
    // The arc has a radius of 20 around the walker and starts 0.25 rad to the side: 20 sin 0.25 =
    // 4.948 and 20 cos 0.25 = 19.378. The first frame shows that start itself, so one second later
    // the 2 s shot is at its middle, x = 0.
    EXPECT_TRUE(IsAbout(Eye(), {4.948f, 5, -19.378f}));
    Film(1);
    EXPECT_TRUE(IsAbout(Eye(), {0, 5, -20}));
    EXPECT_TRUE(IsAbout(Gaze(), {0, 0, 1}));

    Walker().Object().SetPosition({50, 0, 0});
    // 61 frames have run, so 62 more reach the end of the shot, and the limit keeps the loop
    // finite. Stopping on the frame of the return shows that the offset camera is at once above
    // the walker's new place.
    for (int frame = 0; frame < 62 && GameCamera() != "OffsetCamera"; ++frame) Film();
    EXPECT_TRUE(IsAbout(Eye(), {50, 10, 0}));
}

TEST_F(CameraKindsTest, AShotOfTheActionLooksAtItFromItsFirstFrame) {
    m_world.Get<CinematicCameraData>("Arc").TargetType = CinematicCameraData::ETarget::Action;
    Walker().Object().SetPosition({50, 0, 0});
    StartArc();
    Film();
    // Without a foe the action is the walker, taken 8 m up.
    EXPECT_TRUE(IsAbout(Gaze(), Math::Normalized(Vec3(50, 8, 0) - Eye())));
}

TEST_F(CameraKindsTest, AShotThatInterruptsAShotPlaysWholeAndReturnsToTheCameraBeforeBoth) {
    Cameras().SwitchGameCamera("OffsetCamera", 0);
    // Here a is the arc and d the dolly. Each runs for 1.5 s, less than its full 2 s, before the
    // next one interrupts it.
    for (const std::string_view shots : {"aa", "ad", "da", "dd", "ada"}) {
        for (const char shot : shots) {
            if (shot == 'a')
                StartArc();
            else
                StartDolly();
            Film(1.5f);
        }
        // The last shot is now 1.9 s old and still runs; 0.2 s more takes it past its end. Had it
        // inherited the time of the shot before, it would be over already.
        Film(0.4f);
        EXPECT_EQ(GameCamera(), shots.back() == 'a' ? "CinematicCamera" : "AnimatedCamera") << shots;
        Film(0.2f);
        EXPECT_EQ(GameCamera(), "OffsetCamera") << shots;
    }
}

TEST_F(CameraKindsTest, AShotThatEndsBehindADuelWaitsForTheDuelToHandBack) {
    StartArc();
    Film(1);
    Cameras().SwitchGameCamera("AnimDrivenCamera", 0);
    Film(2);
    EXPECT_EQ(GameCamera(), "AnimDrivenCamera");
    // No new data is set, so this is the same shot, whose 2 s ran out while it was hidden. One
    // frame is enough for it to pass on to the camera from before it.
    Cameras().SwitchGameCamera("CinematicCamera", 0);
    Film();
    EXPECT_EQ(GameCamera(), "DefaultCamera");
}

TEST_F(CameraKindsTest, AShotNeverReturnsToTheCameraOfADuelOrADeath) {
    for (const char* passing : {"AnimDrivenCamera", "DeathCamera"}) {
        for (const bool handedBackToAShot : {false, true}) {
            Cameras().SwitchGameCamera("OffsetCamera", 0);
            if (handedBackToAShot) StartArc();
            Cameras().SwitchGameCamera(passing, 0);
            if (handedBackToAShot) Cameras().SwitchGameCamera("CinematicCamera", 0);
            // The name passed on here is that of the duel or death camera, or CinematicCamera
            // after a hand-back. Both must lead to OffsetCamera.
            StartDolly();
            Film(3);
            EXPECT_EQ(GameCamera(), "OffsetCamera") << passing << handedBackToAShot;
        }
    }
}

TEST_F(CameraKindsTest, AnAnimatedShotFollowsItsClipAndMayStayOnItsLastPose) {
    EXPECT_FALSE(Dolly().CamComponent->IsEnabled());
    Dolly().ReturnToPreviousCam = false;
    StartDolly();
    // The first pose is in place before a frame has been filmed.
    EXPECT_TRUE(IsAbout(Dolly().Object().Position(), {10, 0, 0}));
    Film(1);
    // The clip moves 10 m a second, about 0.17 m a frame, so the tolerance allows for a shift of
    // one frame.
    EXPECT_NEAR(Eye().x, 20, 0.3f);
    EXPECT_NEAR(Lens().fieldOfView, 40, 0.3f);
    Film(2);
    EXPECT_EQ(GameCamera(), "AnimatedCamera");
    EXPECT_NEAR(Eye().x, 30, 0.3f);
}

TEST_F(CameraKindsTest, AnAnimatedShotEndsAtOnceBehindTheGunCameraAndInTimeWithoutItsClip) {
    Cameras().ActivateGunCamera(true, 0);
    StartDolly();
    Film();
    EXPECT_EQ(GameCamera(), "DefaultCamera");
    EXPECT_FALSE(Dolly().CameraAnim->IsPlaying());

    Cameras().ActivateGunCamera(false, 0);
    Dolly().AnimName = "Missing";
    StartDolly();
    Film(2.1f);
    EXPECT_EQ(GameCamera(), "DefaultCamera");
}

TEST_F(CameraKindsTest, TheTrackerDriftsBetweenTheFightAndTheWalker) {
    CameraActionTracker tracker;
    tracker.SetIncludePlayer(true);
    // The tracker is kept between calls, so the second call drifts on from where the first ended.
    const auto targetAfter = [&](int seconds) {
        for (int step = 0; step < seconds * 10; ++step) tracker.Process(0.1f);
        return tracker.GetTarget();
    };
    AddHostile({20, 0, 0});
    EXPECT_TRUE(IsAbout(targetAfter(4), {10, 1, 0}, 0.1f));
    EXPECT_NEAR(tracker.GetRadius(), 10, 0.1f);
    Walker().GetMovement().RequestSpeed(EPlayerMovementSpeed::Run);
    // A step of no length takes up the requested speed without moving time on.
    Walker().GetMovement().Process(0);
    EXPECT_TRUE(IsAbout(targetAfter(2), {0, 8, 0}));
}

TEST(CameraActionTrackerTest, TheBoundingCircleHoldsEveryPointAndLittleMore) {
    const std::vector<Vec3> points{{0, 0, 0}, {10, 50, 0}, {5, 0, 9}, {4, 0, 2}, {-2, 0, 6}};
    // Height does not count, so the 50 is harmless. In x and z the widest pair, (10, 0) and (-2,
    // 6), is 13.4 apart: no circle can have a radius below 6.71, and 7.5 leaves about a tenth to
    // spare.
    const Vec4 circle = CameraActionTracker::ComputeBoundingCircle(points);
    for (const Vec3& point : points) EXPECT_LE(std::hypot(point.x - circle.x, point.z - circle.z), circle.w + 0.001f);
    EXPECT_LT(circle.w, 7.5f);
}

TEST(CameraAnimDrivenTest, TheInstanceIsOneOfTheSceneHiddenOrNotAndGoesWithIt) {
    TestWorld world;
    // Loading the rig as an asset puts nothing into the scene, so it must not set the instance.
    const auto rig = Assets::Load<Template>("cameras/MissionCameras");
    EXPECT_EQ(CameraAnimDriven::GetInstance(), nullptr);
    SceneObject& hidden = world.Load(R"(<object name="Hidden" active="false"><CameraAnimDriven/></object>)");
    EXPECT_EQ(CameraAnimDriven::GetInstance(), hidden.Get<CameraAnimDriven>());
    hidden.DestroyNow();
    EXPECT_EQ(CameraAnimDriven::GetInstance(), nullptr);
}
