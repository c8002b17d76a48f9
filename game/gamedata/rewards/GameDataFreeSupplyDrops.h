#pragma once

#include "game/gamedata/hub/GameDataTimer.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// The saved waits for the three free supply crates. FreeSupplyDropManager starts them.
class GameDataFreeSupplyDrops final : public ISaveGameHandler {
public:
    GameDataFreeSupplyDrops();  // registers with the game data

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    GameDataTimer& UncommonSupplyDropTimer() { return m_timerUncommon; }
    GameDataTimer& RareSupplyDropTimer() { return m_timerRare; }
    GameDataTimer& EpicSupplyDropTimer() { return m_timerEpic; }

private:
    GameDataTimer m_timerUncommon;
    GameDataTimer m_timerRare;
    GameDataTimer m_timerEpic;
};
