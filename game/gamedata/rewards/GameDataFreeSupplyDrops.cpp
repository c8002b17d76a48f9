#include "game/gamedata/rewards/GameDataFreeSupplyDrops.h"

#include "game/gamedata/hub/GameData.h"

namespace {

constexpr std::string_view kUncommonTimerPrefix = "FreeSupplyDropTimer.Uncommon";
constexpr std::string_view kRareTimerPrefix = "FreeSupplyDropTimer.Rare";
constexpr std::string_view kEpicTimerPrefix = "FreeSupplyDropTimer.Epic";

}  // namespace

GameDataFreeSupplyDrops::GameDataFreeSupplyDrops() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataFreeSupplyDrops::Load(const ZRKeyValueStore& store) {
    m_timerUncommon.Load(store, kUncommonTimerPrefix);
    m_timerRare.Load(store, kRareTimerPrefix);
    m_timerEpic.Load(store, kEpicTimerPrefix);
}

void GameDataFreeSupplyDrops::Save(ZRKeyValueStore& store) {
    m_timerUncommon.Save(store, kUncommonTimerPrefix);
    m_timerRare.Save(store, kRareTimerPrefix);
    m_timerEpic.Save(store, kEpicTimerPrefix);
}
