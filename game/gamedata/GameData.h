/*
 * Holds, as one object for each run, the player's profile, the settings and the cloud store, of
 * which the first two exist from construction while the store starts out null.
 */
#pragma once

#include <memory>

#include "engine/core/PerRun.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/GameDataPlayer.h"
#include "game/gamedata/GameDataSettings.h"

// The hub of the saved game. It loads and saves nothing yet.
class GameData {
public:
    static GameData& GetInstance() { return PerRun<GameData>(); }
    static int GetSaveVersion() { return 15; }

    bool IsPrologueDone() const { return false; }
    // Without a store the choice is dropped; it is not kept for a store that is set later.
    void OnSetUseCloudData(bool useCloudData) {
        if (m_saveData) m_saveData->SetUseCloudData(useCloudData);
    }

    std::unique_ptr<ZRCloudSaveKeyValueStore> m_saveData;
    std::unique_ptr<GameDataPlayer> m_playerData = std::make_unique<GameDataPlayer>();
    std::unique_ptr<GameDataSettings> m_settings = std::make_unique<GameDataSettings>();
};
