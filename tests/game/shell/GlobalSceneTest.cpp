#include <gtest/gtest.h>

#include "engine/scene/Template.h"
#include "engine/session/Session.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/diagnostics/ZRDebug.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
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

}  // namespace
