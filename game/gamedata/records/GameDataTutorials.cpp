/*
 * Moves the tutorial counters between the object and the save through one table, which pairs a
 * save key with a pointer to the member that holds the count. Load and Save walk the same table,
 * so they cannot disagree about a key. The constructor registers the object so that the two get
 * called.
 */
#include "game/gamedata/records/GameDataTutorials.h"

#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"

namespace {

// A counter left out of this table is neither loaded nor saved. The keys are part of the save
// format and differ from the member names, so renaming a member is harmless while changing a key
// loses the count in existing saves.
constexpr std::pair<std::string_view, int GameDataTutorials::*> kTutorialCounters[] = {
    {"Tutorials.MeleeBarInteractionShowCount", &GameDataTutorials::MeleeTutorial_MeleeBarInteractionHintShowCount},
    {"Tutorials.BaseHitShowCount", &GameDataTutorials::MeleeTutorial_BaseHitShowCount},
    {"Tutorials.MeleeTutorial_SecondBaseHitShowCount", &GameDataTutorials::MeleeTutorial_SecondBaseHitShowCount},
    {"Tutorials.EnemyInitiatedShowCount", &GameDataTutorials::MeleeTutorial_EnemyInitiatedShowCount},
    {"Tutorials.BrennetTutorialShowCount", &GameDataTutorials::WeaponTutorial_BrennetTutorialShowCount},
    {"Tutorials.BattleCannonTutorialShowCount", &GameDataTutorials::WeaponTutorial_BattleCannonTutorialShowCount},
    {"Tutorials.CarapaceTutorialShowCount", &GameDataTutorials::WeaponTutorial_CarapaceTutorialShowCount},
    {"Tutorials.GatlingCannonHintShowCount", &GameDataTutorials::WeaponTutorial_GatlingCannonHintShowCount},
    {"Tutorials.ThermalCannonHintShowCount", &GameDataTutorials::WeaponTutorial_ThermalCannonHintShowCount},
    {"Tutorials.ScorvaGunHintShowCount", &GameDataTutorials::WeaponTutorial_ScorvaGunHintShowCount},
    {"Tutorials.ShieldTutorial_RS02ShowCount", &GameDataTutorials::ShieldTutorial_RS02ShowCount},
    {"Tutorials.ShellTutorial_ShowCount", &GameDataTutorials::ShellTutorial_ShowCount},
    {"Tutorials.Multiplayer_FirstBattle", &GameDataTutorials::MultiplayerTutorial_FirstBattleCount},
};

}  // namespace

GameDataTutorials::GameDataTutorials() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataTutorials::Load(const ZRKeyValueStore& store) {
    for (const auto& [key, counter] : kTutorialCounters) SavedKeyReader{store}(key, this->*counter, kSavedCount);
}

void GameDataTutorials::Save(ZRKeyValueStore& store) {
    for (const auto& [key, counter] : kTutorialCounters) store.SetInt(key, this->*counter);
}
