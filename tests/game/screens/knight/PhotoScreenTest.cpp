#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>

#include "engine/animation/Animator.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/Opener.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/widgets/Slider.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/screens/knight/photo/DetectTouchMovement.h"
#include "game/screens/knight/photo/KnightPhotoCameraPanWidget.h"
#include "game/screens/knight/photo/KnightPhotoStanceCameraManager.h"
#include "game/screens/knight/photo/UIScreen_KnightPhoto.h"
#include "game/shell/FrontEnd.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;

struct PhotoScreen : TestGame {
    PhotoScreen() {
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n go to screen KnightPhoto");
        PlayLines("wait screen KnightPhoto \n wait 1");
    }

    static UIScreen_KnightPhoto& Screen() { return *UIScreen_KnightPhoto::GetInstance(); }
    static void TakePhoto() { PlayLines("tap Shutter \n wait reachable Save within 2"); }
    static std::vector<std::string> Album() {
        std::vector<std::string> photos;
        const std::string folder = Engine::Instance().PicturesFolder();
        if (std::filesystem::exists(folder))
            for (const auto& entry : std::filesystem::directory_iterator(folder)) photos.push_back(entry.path());
        return photos;
    }
};

TEST_F(PhotoScreen, APhotoIsKeptOnceInThePicturesFolderAndOpensAsJpeg) {
    TakePhoto();
    EXPECT_EQ(Time::Scale(), 0);
    PlayLines("tap Save \n wait text \"Photo Saved\" within 2 \n tap OK \n wait reachable Shutter within 2");
    ASSERT_THAT(Album(), SizeIs(1));
    const std::shared_ptr<Texture> photo = Texture::Decode(Files::Read(Album().front()).value());
    ASSERT_TRUE(photo);
    EXPECT_EQ(photo->Size(), Vec2(960, 1080));
    EXPECT_EQ(Time::Scale(), 1);

    std::vector<std::string> opened;
    Opener::HandleWith([&](const Opener::Request& request) { opened.push_back(request.address); });
    TakePhoto();
    PlayLines("tap Share \n wait 0.2 \n tap Share \n wait 0.2");
    EXPECT_THAT(opened, ElementsAre(Engine::Instance().PicturesFolder(), Engine::Instance().PicturesFolder()));
    EXPECT_THAT(Album(), SizeIs(1)) << "what is there already is not kept again";
}

TEST_F(PhotoScreen, TheBracketsEncloseWhatThePhotoTakes) {
    PlayLines("wait 2");  // until the camera stands still
    const Rect brackets = UIRect::Of(world.Find("Viewfinder")).ScreenRect();
    TakePhoto();
    const Camera& photo = *Screen().GetCapture()->Object().Get<Camera>();
    const auto onScreen = [&](Vec3 corner) {
        return Vec2(FrontEnd::GetInstance()->Get3DCamera()->WorldToScreen(photo.ViewportToWorld(corner)));
    };
    EXPECT_LT(glm::distance(onScreen({0, 0, 10}), brackets.Min()), 3);
    EXPECT_LT(glm::distance(onScreen({1, 1, 10}), brackets.Max()), 3);
}

TEST_F(PhotoScreen, TheViewGlidesAwayFromACloseOne) {
    world.Get<Slider>("Zoom/Slider").SetValue(1);
    world.Play(2);
    const SceneObject& camera = FrontEnd::GetInstance()->Get3DCamera()->Object();
    PlayLines("go to screen Home");
    float longestStep = 0;  // metres in a frame
    for (int frame = 0; frame < 120; ++frame) {
        const Vec3 before = camera.Position();
        world.Step();
        longestStep = std::max(longestStep, glm::distance(before, camera.Position()));
    }
    PlayLines("expect screen Home");
    EXPECT_GT(longestStep, 0);
    EXPECT_LT(longestStep, 2);
}

TEST_F(PhotoScreen, LeavingWithAPanelOpenLetsTimeGoOn) {
    for (const char* open : {"tap Help \n wait reachable HelpPanel/Panel/Buttons/Close within 1",
                             "tap Shutter \n wait reachable Save within 2"}) {
        PlayLines(open);
        EXPECT_EQ(Time::Scale(), 0);
        PlayLines("go to screen Home \n wait screen Home");
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(UIScreen_KnightPhoto::IsSharingPanelActive() ||
                     UIScreen_KnightPhoto::IsInteractionHelpPanelActive());
        PlayLines("go to screen KnightPhoto \n wait screen KnightPhoto \n wait reachable Shutter within 2");
    }
}

TEST_F(PhotoScreen, WhoeverLeavesDuringTheFlashIsSparedThePanel) {
    for (const char* screen : {"Home", "ViewKnight", "KnightPhoto"})
        PlayLines(fmt::format("go to screen {0} \n wait screen {0}", screen));
    PlayLines("wait reachable Shutter within 2 \n tap Shutter \n wait 0.3 \n key down Escape");
    for (int frame = 0; frame < 60; ++frame) {
        world.Step();
        ASSERT_FALSE(UIScreen_KnightPhoto::IsSharingPanelActive()) << frame;
    }
    PlayLines("key up Escape \n wait screen ViewKnight");
}

TEST_F(PhotoScreen, TwoFingersOnAPhotoLeaveTheViewBehindItAlone) {
    const auto& zoom = world.Get<Slider>("Zoom/Slider");
    const float before = zoom.Value();
    TakePhoto();
    PlayLines("finger 0 at 300 360 \n finger 1 at 500 360 \n finger 1 at 620 360 \n finger 1 up \n finger 0 up");
    EXPECT_EQ(zoom.Value(), before);
}

TEST_F(PhotoScreen, WithoutAFileSavingIsRefusedAndSharingStops) {
    std::filesystem::create_directories(ZRPhotoCapture::ScreenShotName() + "/in the way");
    std::vector<std::string> opened;
    Opener::HandleWith([&](const Opener::Request& request) { opened.push_back(request.address); });
    TakePhoto();
    PlayLines("tap Share \n wait 0.5 \n expect reachable Share");
    EXPECT_THAT(opened, SizeIs(0));
    EXPECT_EQ(UIScreen_KnightPhoto::GetSocialPlatform(), "");
    PlayLines("tap Save \n wait reachable Shutter within 1 \n expect no dialog");
    EXPECT_THAT(Album(), SizeIs(0));
    EXPECT_THAT(world.TakeErrors(), SizeIs(2));
}

TEST_F(PhotoScreen, APicturesFolderThatCannotBeReadCostsOnlyThePhoto) {
    const std::string& folder = Engine::Instance().PicturesFolder();
    std::filesystem::create_symlink(folder, folder);  // it leads nowhere, like one on a drive that is gone
    TakePhoto();
    PlayLines("tap Save \n wait reachable Shutter within 1");
    EXPECT_THAT(world.TakeErrors(), SizeIs(1));
}

TEST_F(PhotoScreen, StancesGoRoundAndEachHasItsPoseAndCamera) {
    const SceneObject& camera = *FrontEnd::GetInstance()->GetCameraPositionObject("FEScreen_KnightPhoto");
    const auto standsAt = [&](const char* stance) {
        const Vec3 wanted = world.Find(std::string("PhotoStances/") + stance + "/FarPos").Position();
        return glm::distance(camera.Position(), wanted) < 0.01f;
    };
    const Animator& knight = *FrontEnd::GetInstance()->GetActivePlayerKnight()->Get<Animator>();
    EXPECT_TRUE(standsAt("Idle"));
    for (const auto& [text, stance] : {std::pair{"Stance 2 of 6", "Salute"},
                                       {"Stance 3 of 6", "Triumph"},
                                       {"Stance 4 of 6", "Lunge"},
                                       {"Stance 5 of 6", "Vigil"},
                                       {"Stance 6 of 6", "Aim"},
                                       {"Stance 1 of 6", "Idle"}}) {
        PlayLines(fmt::format("tap Stance/More \n expect text \"{}\" \n wait 2.1", text));
        EXPECT_TRUE(standsAt(stance)) << text;
        EXPECT_EQ(knight.StateName(), stance);
    }
    PlayLines("tap Stance/Less \n expect text \"Stance 6 of 6\"");
}

TEST_F(PhotoScreen, TheStickReturnsFromNearTheCentreAndStaysFartherOut) {
    auto& stick = world.Get<KnightPhotoCameraPanWidget>("PanStick/Knob");
    UIRect& knob = UIRect::Of(stick.Object());
    for (const auto& [x, y, home] : {std::tuple{-15.f, 0.f, true}, {15.f, 0.f, false}, {14.9f, -15.f, true}}) {
        knob.SetAnchoredPosition({x, y});
        world.Step();
        EXPECT_EQ(knob.AnchoredPosition() == Vec2(), home) << x << " " << y;
    }
    knob.SetAnchoredPosition({42, -168});
    EXPECT_EQ(stick.GetValue(), Vec2(0.5f, -1));
    stick.Reset();

    const Vec2 centre = knob.ScreenRect().Center();
    InputFeed::MoveMouse(centre);
    InputFeed::Set(MouseButton::Left, true);
    world.Step(2);
    InputFeed::MoveMouse(centre + Vec2(300, 0));
    world.Step(2);
    EXPECT_EQ(stick.GetValue(), Vec2(1, 0));
    InputFeed::Set(MouseButton::Left, false);
    world.Play(2);
    EXPECT_NEAR(Screen().UpdateCameraPanValue(0).x, 6.25f, 0.05f) << "a quarter of the way from 5 to 10 degrees";
}

TEST_F(PhotoScreen, TheTiltSnapsToLevelAndTheShutterWaitsForTheFlash) {
    auto& tilt = world.Get<Slider>("Tilt/Slider");
    for (const auto& [set, kept] : {std::pair{0.54f, 0.5f}, {0.56f, 0.56f}}) {
        tilt.SetValue(set);
        world.Step();
        EXPECT_FLOAT_EQ(tilt.Value(), kept);
    }
    Screen().TakePhoto();
    world.Play(0.25f);
    Screen().TakePhoto();
    Screen().ShowInteractionHelpTrigger();
    world.Play(0.3f);
    EXPECT_TRUE(UIScreen_KnightPhoto::IsSharingPanelActive()) << "the flash did not begin anew";
}

TEST_F(PhotoScreen, APostIsAnsweredOnceTheNetworkHasIt) {
    RecordedEvents events;
    TakePhoto();
    Screen().PostPhoto_Facebook();
    PlayLines("wait text \"for your friends to see\" within 1 \n key Escape \n wait no dialog");
    NakamaSalesManager::GetInstance()
        .GetTimedEvent(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR)
        ->SetEndTimeUTC(DateTime::UtcNow().AddDays(1));
    Screen().PostPhoto_Facebook();
    PlayLines("wait text \"take part in the photo contest\" within 1 \n tap Post \n wait no dialog");
    PlayLines(
        "expect text \"Please wait\" \n wait 14 \n expect text \"Please wait\" \n wait 2 \n expect reachable Save");

    UIScreen_KnightPhoto::PostPhoto_Facebook_OnGetPermissions();
    UIScreen_KnightPhoto::PostPhoto_Facebook_PostCallback({.error = "full"});
    PlayLines("wait text \"Not Posted\" within 1 \n tap OK \n wait reachable Shutter within 2");
    UIScreen_KnightPhoto::PostPhoto_Facebook_PostCallback({});
    PlayLines("wait text \"Photo Posted\" within 1 \n tap OK \n wait no dialog");
    EXPECT_THAT(events.Take("photoModeShareDest"),
                ElementsAre("photoModePhotoShareInit Facebook", "photoModePhotoShareSuccess Facebook",
                            "photoModePhotoShareFailure Facebook", "photoModePhotoShareSuccess Facebook"));

    PlayLines("go to screen Home \n wait screen Home");
    UIScreen_KnightPhoto::PostPhoto_Facebook_PostCallback({});
    PlayLines("wait 0.5 \n expect no dialog");
}

// Where the second finger goes, while the first rests at 400 300.
TEST(DetectTouchMovement, TellsATwistFromAPinch) {
    struct {
        Vec2 from, to;
        float turn, pinch;
    } const cases[] = {
        {{500, 300}, {550, 300}, 0, 50},
        {{500, 300}, {400, 200}, 90 * DetectTouchMovement::pinchTurnRatio, 0},  // the screen's y points down
        {{500, 302}, {500, 298}, 2.2917f * DetectTouchMovement::pinchTurnRatio, 0},
        {{500, 300}, {500, 300}, 0, 0},
    };
    for (const auto& [from, to, turn, pinch] : cases) {
        TestWorld world;
        PlayLines(fmt::format("finger 0 at 400 300 \n finger 1 at {} {} \n step 2 \n finger 1 at {} {}", from.x, from.y,
                              to.x, to.y));
        DetectTouchMovement::Calculate();
        EXPECT_NEAR(DetectTouchMovement::turnAngleDelta, turn, 0.01f);
        EXPECT_NEAR(DetectTouchMovement::pinchDistanceDelta, pinch, 0.01f);
        PlayLines("finger 2 at 100 100");
        DetectTouchMovement::Calculate();
        EXPECT_EQ(DetectTouchMovement::pinchDistance, 0) << "three fingers mean something else";
    }
}

}  // namespace
