#include <gtest/gtest.h>

#include "engine/render/Graphics.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Template.h"
#include "engine/session/Session.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/diagnostics/ZRDebug.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/Global.h"
#include "game/shell/GlobalTemplates.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

namespace {

struct StartedGame : testing::Test {
    StartedGame() { EXPECT_EQ(Session().Run("set player past \n scene Preloader \n wait screen Home"), ""); }

    TestWorld world;
};

TEST_F(StartedGame, CountsAsCrashedUntilItIsQuit) {
    EXPECT_FALSE(ZRCrashLogger::GetIsReadyForClose());
    world.Restart();
    EXPECT_TRUE(ZRCrashLogger::GetIsReadyForClose());
}

TEST_F(StartedGame, KnowsItsLayersAndCanShowAnAssert) {
    EXPECT_EQ(Layers::Name(LayerHelper::GetShieldLayer()), "Hitbox - Shield");
    ZRSettings::GetInstance().OnScreenDebugEnabled = true;
    ZRDebug::Assert(false, "out of shells", ZRDebug::MsgType::Info);
    EXPECT_TRUE(world.Find("AssertPanel/Root").IsActiveInHierarchy());
}

TEST_F(StartedGame, KeepsPooledObjectsOnlyAsLongAsTheFrontEnd) {
    const SceneObject& trooper = *Template::Find("units/Trooper");
    const Ref<SceneObject> taken = &ZRPoolManager::AllocFromPool(trooper, ZRPoolManager::EObjectType::FX);
    EXPECT_EQ(taken->Path(), "/[PoolManager]/[Active FX]/Trooper [Inst #0]");

    Scenes::Load("Sample");
    world.Step(2);
    EXPECT_FALSE(taken);
    EXPECT_EQ(ZRPoolManager::AllocFromPool(trooper).Name(), "Trooper [Inst #0]");
}

TEST_F(StartedGame, AFadeOutlastsAHitchAndAFadeInBeginsBlack) {
    Global::StartScreenFade(ScreenFades::Direction::Out);
    world.SetFrameRate(2);
    world.Step(4);
    EXPECT_TRUE(Global::IsScreenFadeActive());
    world.Step(2);
    EXPECT_FALSE(Global::IsScreenFadeActive());
    EXPECT_TRUE(Global::IsScreenFadedOut());

    Global::StartScreenFade(ScreenFades::Direction::In, ScreenFades::Style::Default, std::numeric_limits<float>::max());
    world.Step();
    PlayLines("expect clear picture");
    Global::StartScreenFade(ScreenFades::Direction::In);
    EXPECT_TRUE(Global::IsScreenFadedOut());
}

TEST_F(StartedGame, ScrollsItsShadersWhileTimeStands) {
    const struct {
        ShaderName name;
        float pace, wrap;
    } scrolls[] = {{"_PVPFlameScrollXUnscaledTime", 1, 5},
                   {"_PVPFlameScrollYUnscaledTime", 1, 2.5f},
                   {"_VezidIverodMagmaScrollXUnscaledTime", 0.1f, 1}};
    Time::SetScale(0);
    for (const auto& [name, pace, wrap] : scrolls) {
        const float before = Graphics::Globals().GetFloat(name);
        world.Play(11);
        EXPECT_NEAR(Graphics::Globals().GetFloat(name), std::fmod(before + 11 * pace, wrap), 0.02f);
    }
}

TEST_F(StartedGame, UploadsAnalyticsOnceAMinuteButNotInAFight) {
    RecordedEvents service;
    Analytics::GetCastedInstance().OnServerSettingsChange(true, false);
    ASSERT_TRUE(world.PlayUntil([&] { return service.flushes == 1; }, 61));
    world.Play(59);
    EXPECT_EQ(service.flushes, 1);
    world.Play(2);
    EXPECT_EQ(service.flushes, 2);
    PlayLines("mission RS01 \n wait 61");
    EXPECT_EQ(service.flushes, 2);
    PlayLines("key Escape \n wait mission Paused \n step 1");
    EXPECT_EQ(service.flushes, 3);
}

TEST_F(StartedGame, SaysWhereItWasForACrashReport) {
    PlayLines("open dialog UIDialog_ScoringAdvice \n wait dialog");
    std::vector<std::string> lines;
    Global::CrashReportGameStateHeader(lines);
    ASSERT_GE(lines.size(), 2u);
    EXPECT_TRUE(lines[0].starts_with("GameState: FE, TSS=")) << lines[0];
    EXPECT_EQ(lines[1], "UIState: Active, CS=Home (Active), DLG=UIDialog_ScoringAdvice");
}

TEST_F(StartedGame, MakesCratesByName) {
    for (const char quality : std::string_view("012345")) {
        const SceneObject* crate = GlobalTemplates::Instantiate(std::string("LootCrateQ") + quality, {1, 2, 3}, Quat());
        ASSERT_TRUE(crate) << quality;
        EXPECT_EQ(crate->Position(), Vec3(1, 2, 3));
    }
    EXPECT_FALSE(GlobalTemplates::Instantiate("LootCrateQ6", {}, Quat()));
}

}  // namespace
