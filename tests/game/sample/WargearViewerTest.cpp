#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "engine/session/Session.h"
#include "engine/widgets/Button.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "tests/support/TestWorld.h"

namespace {

// All that a save would write now, but for its random id and what follows the clock.
std::map<std::string, std::string> WhatWouldBeSaved() {
    ZRKeyValueStore store;
    GameData::GetInstance().WriteToStore(store);
    store.Remove(ZRKeyValueStore::TIME_STAMP_ID);
    store.Remove(ZRKeyValueStore::SAVE_GUID_ID);
    store.Remove("Player.m_lastStructuralIntegrityRepairTimeStamp");
    std::map<std::string, std::string> saved;
    for (const auto& [key, value] : store.GetData()) saved[key] = store.GetString(key);
    return saved;
}

float BrightnessOfTheKnight() {
    const std::shared_ptr<Texture> picture = Graphics::Capture();
    float sum = 0;
    for (int y = picture->Height() * 3 / 10; y < picture->Height() * 7 / 10; ++y)
        for (int x = picture->Width() * 45 / 100; x < picture->Width() * 55 / 100; ++x) sum += picture->Pixel(x, y).b;
    return sum;
}

}  // namespace

TEST(WargearViewer, NeitherItNorTheCameraTourChangesThePlayersGame) {
    constexpr int kTapsOnEachChoice = 13;  // once round the longest list, and not back to the start of any
    TestWorld world;
    ASSERT_EQ(Session().Run("set option developer \n set player past \n scene FrontEnd \n wait screen Home \n"
                            "go to screen ScreenIndex \n wait screen ScreenIndex"),
              "");
    const auto opponent = std::make_shared<KnightState>();
    WargearManagers::Get(KnightInstance::Opponent).SetKnightState(opponent);
    const auto before = WhatWouldBeSaved();

    ASSERT_EQ(Session().Run("tap ToWargearViewer \n wait screen WargearViewer"), "");
    const std::vector<Button*> choices = world.Find("Controls/Stage").Parent()->GetAllBelow<Button>();
    ASSERT_FALSE(choices.empty());
    for (const Button* choice : choices)
        for (int tap = 0; tap < kTapsOnEachChoice; ++tap)
            ASSERT_EQ(Session().Run("tap " + choice->Object().Parent()->Name() + "/" + choice->Object().Name()), "");
    ASSERT_EQ(Session().Run(R"(key Escape
                               wait screen ScreenIndex
                               tap ToCameraTour
                               wait camera DeathCamera within 60
                               key Escape
                               wait screen ScreenIndex
                               expect log none warning)"),
              "");

    EXPECT_THAT(WhatWouldBeSaved(), testing::ContainerEq(before));
    EXPECT_EQ(Preferences::GetString(WargearManager::c_helmetLensColourKey), "");
    EXPECT_EQ(WargearManagers::Get(KnightInstance::Opponent).GetKnightState(), opponent);
}

TEST(WargearViewer, DamageBlackensTheArmour) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    ASSERT_EQ(Session().Run("size 480 270 \n scene WargearViewer \n tap Gear/Table"), "");
    const float whole = BrightnessOfTheKnight();
    ASSERT_EQ(Session().Run("tap Gear/Damage \n tap Gear/Damage"), "");
    EXPECT_LT(BrightnessOfTheKnight(), 0.7f * whole);
}
