#include "engine/render/Camera.h"

#include <gmock/gmock.h>

#include "engine/data/ClassRegistry.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "tests/support/TestWorld.h"

namespace {

MATCHER_P(IsNearPoint, expected, "") { return glm::distance(arg, expected) < 0.02f; }

class CameraHooks final : public Component {
public:
    static void Describe(Fields<CameraHooks>& f) { f.Base<Component>(); }

    void OnBeforeRender(Camera& camera) override {
        Note("before");
        if (beforeRender) beforeRender(camera);
    }
    void OnAfterRender(Camera&) override { Note("after"); }
    void OnRenderImage(RenderTexture& source, RenderTexture&) override {
        Note("image " + std::to_string(source.Width()));
    }

    std::vector<std::string>* log = nullptr;
    std::function<void(Camera&)> beforeRender;

private:
    void Note(const std::string& step) { log->push_back(Object().Name() + " " + step); }
};

CameraHooks& HookInto(SceneObject& object, std::vector<std::string>& log) {
    ClassRegistry::Add<CameraHooks>();
    return object.Add<CameraHooks>([&](CameraHooks& hooks) { hooks.log = &log; });
}

TEST(Camera, MapsBetweenWorldAndScreen) {
    const struct {
        const char* what;
        const char* camera;
        Vec3 world, screen;
    } cases[] = {
        {"right is right, up is up", R"(><Camera fieldOfView="90"/>)", {5, 5, 10}, {820, 540, 10}},
        {"behind it z is negative", R"(><Camera fieldOfView="90"/>)", {0, 0, -4}, {640, 360, -4}},
        {"moved, turned, and scaled in vain",
         R"(position="0 2 0" rotation="0 90 0" scale="3"><Camera fieldOfView="90"/>)",
         {10, 2, -5},
         {820, 360, 10}},
        {"orthographic", R"(><Camera orthographic="true" orthographicSize="10"/>)", {5, -10, 70}, {820, 0, 70}},
        {"the right half", R"(><Camera fieldOfView="90" viewport="0.5 0 0.5 1"/>)", {5, 0, 10}, {1140, 360, 10}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        TestWorld world;
        const Camera& camera = *world.Load(std::string("<object name='Eye' ") + c.camera + "</object>").Get<Camera>();
        EXPECT_THAT(camera.WorldToScreen(c.world), IsNearPoint(c.screen));
        EXPECT_THAT(camera.ScreenToWorld(c.screen), IsNearPoint(c.world));
        const Ray ray = camera.ScreenToRay(Vec2(c.screen));
        EXPECT_THAT(ray.At(glm::dot(c.world - ray.origin, ray.direction)), IsNearPoint(c.world));
        EXPECT_EQ(glm::dot(c.world - ray.origin, ray.direction) > 0, c.screen.z > 0);
    }
}

TEST(Camera, AnOffCentreProjectionLooksThroughItsWindow) {
    TestWorld world;
    Camera& camera = *world.Load("<object name='Eye'><Camera/></object>").Get<Camera>();
    camera.SetProjection(Camera::OffCenterPerspective(0, 2, -1, 0, 1, 100));

    EXPECT_THAT(camera.WorldToViewport({10, -5, 10}), IsNearPoint(Vec3(0.5f, 0.5f, 10)));
    EXPECT_THAT(camera.ViewportToRay({0, 1}).direction, IsNearPoint(Math::kForward));
    EXPECT_FALSE(camera.GetFrustum().Contains({-1, -1, 10}));
    camera.ResetProjection();
    EXPECT_TRUE(camera.GetFrustum().Contains({-1, -1, 10}));
}

TEST(Camera, HooksRunInDepthOrderWithoutADisplay) {
    std::vector<std::string> log;
    TestWorld world;
    world.Load(R"(<object name="Top"><Camera depth="1" viewport="0 0 0.25 1"/></object>
                  <object name="Low"><Camera/></object>
                  <object name="Off"><Camera enabled="false"/></object>)");
    for (const char* name : {"Top", "Low", "Off"}) HookInto(world.Find(name), log);
    world.Step();
    EXPECT_THAT(log, testing::ElementsAre("Low before", "Low after", "Low image 1280", "Top before", "Top after",
                                          "Top image 320"));
    log.clear();
    Camera& off = world.Get<Camera>("Off");
    off.target = RenderTexture::Create({64, 32});
    off.Render();
    EXPECT_THAT(log, testing::ElementsAre("Off before", "Off after", "Off image 64"));
    EXPECT_EQ(off.target->ReadPixels()->Size(), Vec2(64, 32));
}

TEST(Camera, SurvivesWhatItsHooksDo) {
    std::vector<std::string> log;
    TestWorld world;
    world.Load(R"(<object name="A"><Camera/></object><object name="B"><Camera depth="1"/></object>)");
    HookInto(world.Find("B"), log);
    HookInto(world.Find("A"), log).beforeRender = [&](Camera& camera) {
        camera.Render();
        world.Find("B").DestroyNow();
        camera.Object().DestroyNow();
    };
    world.Step(2);
    EXPECT_THAT(log, testing::ElementsAre("A before"));
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("its own rendering")));
}

TEST(Camera, CopiesSettingsAndPlaceButNotItsSwitch) {
    TestWorld world;
    world.Load(R"(<object name="A" position="1 2 3" rotation="0 40 0"><Camera fieldOfView="20" layers="UI"/></object>
                  <object name="B"><Camera enabled="false"/></object>)");
    Camera &original = world.Get<Camera>("A"), &copy = world.Get<Camera>("B");
    copy.CopyFrom(original);
    EXPECT_THAT(copy.WorldToScreen({9, 1, 12}), IsNearPoint(original.WorldToScreen({9, 1, 12})));
    EXPECT_EQ(copy.layers, original.layers);
    EXPECT_FALSE(copy.IsEnabled());
}

}  // namespace
