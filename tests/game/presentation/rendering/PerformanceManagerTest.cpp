/*
 * Follows the graphics settings from the facts of the device and the saved choices of the player
 * to what the engine uses. Init picks automatic levels and lets valid saved choices override them;
 * a later change of quality or resolution is saved first and takes effect when the settings are
 * applied. The resolution is also worked out anew when the window changes its size. The last part
 * drives the same settings through the buttons of the options page.
 */
#include "game/presentation/rendering/PerformanceManager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Screen.h"
#include "engine/render/ShaderValues.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "tests/support/TestWorld.h"

namespace {

using Visual = EUserVisualQualityLevels;
using Resolution = EUserResolutionLevels;

// Size of the target that the scene is drawn to, which may be smaller than the window.
Vec2 DrawnAt(Resolution level) {
    PerformanceManager::SetUserResolutionLevel(level);
    PerformanceManager::ApplyPerformanceSettings();
    return Graphics::ScreenTarget().Size();
}

TEST(PerformanceManager, ChoosesByTheDevice) {
    // Neighbouring rows differ in one thing to show where a limit lies. Adreno 430 is found in any
    // case of letters, but 4300 is another chip. For an unknown chip the cores decide the quality,
    // and a width of 2560 still gets Reduced where 2561 gets Lowest.
    const struct {
        const char *graphics, *model;
        int cores, width;
        Visual quality;
        Resolution resolution;
    } cases[] = {
        {"adreno (tm) 430", "", 2, 2560, Visual::SuperHigh, Resolution::Reduced},
        {"Adreno (TM) 430", "", 2, 1920, Visual::SuperHigh, Resolution::Full},
        {"Adreno (TM) 4300", "", 2, 1919, Visual::Low, Resolution::Full},
        {"Mali-T760", "SAMSUNG SM-G920F", 4, 1920, Visual::SuperHigh, Resolution::Reduced},
        {"Other", "", 4, 2561, Visual::Medium, Resolution::Lowest},
        {"Other", "", 8, 2560, Visual::High, Resolution::Reduced},
        {"Intel(R) HD Graphics for BayTrail", "", 8, 1280, Visual::Medium, Resolution::Full},
        {"llvmpipe (LLVM 15.0.6, 256 bits)", "", 16, 1280, Visual::Medium, Resolution::Full},
        {"llvmpipe (LLVM 15.0.6, 256 bits)", "", 4, 1920, Visual::Low, Resolution::Reduced},
        {"NVIDIA GeForce GTX 1060/PCIe/SSE2", "", 4, 3840, Visual::SuperHigh, Resolution::Full},
        {"Mesa Intel(R) UHD Graphics 620 (KBL GT2)", "", 8, 1920, Visual::SuperHigh, Resolution::Full},
        {"Mesa Intel(R) UHD Graphics 600 (GLK 2)", "", 2, 1920, Visual::Low, Resolution::Reduced},
        {"AMD Radeon Graphics (raven2)", "", 4, 1366, Visual::Medium, Resolution::Full},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.graphics);
        // A new world for each row, so that no choice from the row before is still saved. The
        // facts have to be in place before Init reads them.
        TestWorld world({.width = each.width, .height = 1080});
        Device::Facts().graphicsName = each.graphics;
        Device::Facts().model = each.model;
        Device::Facts().processorCount = each.cores;
        PerformanceManager::Init();
        EXPECT_EQ(PerformanceManager::UserQualityLevel(), each.quality);
        EXPECT_EQ(PerformanceManager::GetOutputResolution(), each.resolution);
        EXPECT_EQ(Quality::Current().frameCap, 30);
        EXPECT_FALSE(PerformanceManager::GetPhysicsInterpolationMode());
    }
}

TEST(PerformanceManager, SavedChoicesHoldAndASecondInitChangesOnlyTheShadows) {
    TestWorld world;
    // Chosen before Init, so these are only saved values until it reads them.
    PerformanceManager::SetUserQualityLevel(Visual::Low);
    PerformanceManager::SetUserLimitTo30FPS(false);
    PerformanceManager::Init();  // begins anew from the automatic choice and what was saved
    EXPECT_EQ(PerformanceManager::AutoQualityLevel(), Visual::High);
    EXPECT_EQ(Quality::Current().shaderDetail, 50);
    EXPECT_EQ(Quality::Current().frameCap, 60);
    EXPECT_EQ(Quality::Current().shadowDistance, 120);
    EXPECT_FALSE(Quality::Current().shadows);
    EXPECT_TRUE(PerformanceManager::LowResCustomisation());
    // 60 frames a second against 30 steps of physics leave frames without a step of their own,
    // which interpolation fills. At a cap of 30 it is off.
    EXPECT_TRUE(PerformanceManager::GetPhysicsInterpolationMode());
    EXPECT_FLOAT_EQ(Physics::FixedStep(), 1 / 30.f);

    // Saved but not applied. The second Init renews the shadows from it, while the bloom still
    // follows the old level until the settings are applied below.
    PerformanceManager::SetUserQualityLevel(Visual::SuperHigh);
    SceneObject::Create("FrontEnd").Add<FrontEnd>();  // which calls Init
    EXPECT_EQ(Quality::Current().shadowDistance, 40);
    EXPECT_TRUE(Quality::Current().shadows);
    EXPECT_FALSE(PerformanceManager::BloomEnabled(true));

    PerformanceManager::SetColorGradingEnabled(true);
    PerformanceManager::ApplyPerformanceSettings();
    EXPECT_EQ(Quality::Current().level, 4);
    // The answer is the opposite of the argument here as it was above, so the level decides and
    // not the argument.
    EXPECT_TRUE(PerformanceManager::BloomEnabled(false));
    EXPECT_FALSE(PerformanceManager::ColorGradingEnabled(false));
}

TEST(PerformanceManager, ResolutionsComeFromTheWindowWhateverCameBefore) {
    TestWorld world({.width = 2560, .height = 1440});
    PerformanceManager::Init();
    EXPECT_EQ(DrawnAt(Resolution::Lowest), Vec2(1280, 720));
    EXPECT_EQ(Graphics::Globals().GetVector("_ScanlineScale"), Vec4(1, 22.5f, 22.5f, 1 / 360.f));
    // Three quarters of the window, not of the 1280 that were drawn before.
    EXPECT_EQ(DrawnAt(Resolution::Reduced), Vec2(1920, 1080));
    EXPECT_EQ(Graphics::Globals().GetVector("_ScanlineScale").y, 16.875f);
    // The window keeps its size; only the target of the scene shrinks.
    EXPECT_EQ(Screen::Size(), Vec2(2560, 1440));

    Screen::SetSize(1280, 800);
    // The new size counts without another call, at the level chosen last. 0.82 of 1280 by 800 is
    // 1049.6 by 656, and rounding down to a multiple of 8 gives 1048 by 656.
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Vec2(1048, 656));
    // 0.64 of the width is 819.2, rounded down to 816; 0.64 of the height is 512 exactly.
    EXPECT_EQ(DrawnAt(Resolution::Lowest), Vec2(816, 512));
    Screen::SetSize(643, 401);
    // So small a window is drawn in full although the level is still Reduced.
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Vec2(643, 401));
    Screen::SetSize(1283, 801);
    // At full resolution the odd size is kept and not rounded to a multiple of 8.
    EXPECT_EQ(DrawnAt(Resolution::Full), Vec2(1283, 801));
}

TEST(PerformanceManager, AWindowThatFillsAWideScreenIsDrawnLikeAStartInFullScreenUnlessThePlayerHasChosen) {
    TestWorld world;
    PerformanceManager::Init();
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Screen::Size());
    Screen::SetSize(2560, 1440);
    // No level was chosen, so the automatic one follows the window: Reduced at this size, and full
    // again when it shrinks.
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Vec2(1920, 1080));
    Screen::SetSize(1280, 720);
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Vec2(1280, 720));
    // From here on the choice of the player stands, and the same large window is drawn in full.
    PerformanceManager::SetUserResolutionLevel(Resolution::Full);
    Screen::SetSize(2560, 1440);
    EXPECT_EQ(Graphics::ScreenTarget().Size(), Vec2(2560, 1440));
}

TEST(PerformanceManager, TheDebugTextTellsTheWindowFromWhatIsDrawn) {
    TestWorld world;
    Screen::SetSize(1280, 800);
    PerformanceManager::SetUserResolutionLevel(EUserResolutionLevels::Lowest);
    PerformanceManager::Init();
    const std::string text = PerformanceManager::GetPerformanceDebugInfo();
    EXPECT_EQ(std::ranges::count(text, '\n'), 6);
    // The search stops before the DPI, which depends on the display.
    EXPECT_NE(text.find("NativeRes = 1280x800,  CurrentRes = 816x512, DPI = "), text.npos) << text;
}

TEST(PerformanceSettingsUI, StepsLabelsWarnsAndCoversAChangeOfResolution) {
    TestWorld world;
    PerformanceManager::Init();
    Global::Init();
    world.Step();
    std::string children;
    // The names are those that the attributes of the panel below refer to.
    for (std::string name : {"Worse", "Better", "Coarser", "Finer", "Cap"})
        children += "<object name='" + name + "'><ZRUIScreenButton/></object>";
    for (std::string name : {"Quality", "Rate", "Warning"})
        children += "<object name='" + name + "'><TextLabel font='Sans'/></object>";
    world.Load(R"(<object name="Panel"><Canvas/>
        <PerformanceSettingsUI Btn_reduceQualityLevel="Worse" Btn_increaseQualityLevel="Better" Btn_reduceFPSCap="Cap"
            Btn_reduceResolution="Coarser" Btn_increaseResolution="Finer" Txt_QualityLevel="Quality" Txt_FPSCap="Rate"
            WarningText="Warning"/>)" +
               children + "</object>");
    const auto press = [&](const char* name) { world.Get<ZRUIScreenButton>(name).Press(); };
    const auto text = [&](const char* name) { return world.Get<TextLabel>(name).Text(); };

    EXPECT_EQ(text("Quality"), "High quality<#77ddff> (recommended)");
    // The first press reaches the top level and the second has no effect, so a single press of
    // Worse is enough to return to the recommended level and hide the warning.
    press("Better"), press("Better");
    EXPECT_EQ(text("Quality"), "Best quality");
    EXPECT_TRUE(world.Find("Warning").IsActive());
    press("Worse");
    EXPECT_FALSE(world.Find("Warning").IsActive());
    press("Cap");
    EXPECT_EQ(text("Rate"), "Frame rate: 60 a second");
    EXPECT_EQ(Quality::Current().frameCap, 60);

    // Already at full resolution, so nothing changes and the screen need not be covered.
    press("Finer");
    EXPECT_FALSE(Global::IsScreenFadedOut());
    press("Coarser");
    // The screen goes dark within a few frames, the target changes behind it, and the picture
    // returns by itself.
    world.Step(3);
    EXPECT_TRUE(Global::IsScreenFadedOut());
    world.Play(0.4f);
    EXPECT_FALSE(Global::IsScreenFadedOut());
    EXPECT_LT(Graphics::ScreenTarget().Width(), Screen::Width());

    press("Coarser");
    // Hiding the panel in the middle of the change must not leave the player with a dark screen.
    world.Find("Panel").SetActive(false);  // the page is left at once
    world.Play(0.4f);
    EXPECT_FALSE(Global::IsScreenFadedOut());
}

TEST(PerformanceManager, ASavedChoiceThatIsNoLevelCountsAsNotChosen) {
    TestWorld world;
    GameDataSettings& saved = GameData::GetInstance().GetSettings();
    // One above the highest level and, below, one under the lowest. Init must fall back on its
    // automatic choice instead of using such numbers.
    saved.UserFacingVisQualityLevel = 4;
    saved.UserFacingResolutionLevel = -2;
    PerformanceManager::Init();
    EXPECT_EQ(PerformanceManager::UserQualityLevel(), PerformanceManager::AutoQualityLevel());
    EXPECT_EQ(PerformanceManager::UserResolutionLevel(), PerformanceManager::AutoResolutionLevel());
}

}  // namespace
