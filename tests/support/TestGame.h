#pragma once

#include <gtest/gtest.h>

#include <chrono>

#include "engine/core/WallClock.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "tests/support/TestWorld.h"

// A run of the game with a new player's saved game. The hub is built when it is first asked for, so a test can put in
// a document of its own before that: `world.AddFile("data/GameData.xml", ...)`.
struct TestGame : testing::Test {
    static GameData& Hub() { return GameData::GetInstance(); }
    static GameDataPlayer& Profile() { return Hub().GetPlayerData(); }
    static ZRCloudSaveKeyValueStore& Store() { return *Hub().GetSaveData(); }
    static CoreValues& Tuning() { return const_cast<CoreValues&>(CoreValues::Get()); }
    static GameDataLevel& Level(std::string_view id) { return *Hub().GetLevels().at(Hub().GetLevelIndexByID(id)); }

    static void Pass(TimeSpan span) { WallClock::Skip(std::chrono::microseconds(span.Ticks() / 10)); }

    // What a mission's results do to the campaign.
    static void Win(std::string_view levelID, int stars = 3, int challengeIndex = 0) {
        Level(levelID).GetChallenges().at(challengeIndex)->UpdateHighScore(1000 * stars, stars);
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
    }
    // Opens the campaign up to that level, with three stars on each story mission before it.
    static void Reach(std::string_view levelID) {
        GameDataUnlocking::UnlockMissionsInOrder(Hub().GetLevelIndexByID(levelID) + 1, true);
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
    }

    // Saves, closes the game, and opens it again `away` later.
    void SaveAndRestart(TimeSpan away = {}) {
        Hub().SaveGameNow();
        const WallClock::Moment closed = WallClock::UtcNow();
        world.Restart();
        WallClock::Set(closed);
        Pass(away);
        Hub();
    }

    TestWorld world;
};
