/*
 * Holds the hint counters as public fields, which the table in the .cpp file ties to their save
 * keys.
 */
#pragma once

#include "game/gamedata/hub/ISaveGameHandler.h"

// How often each hint has been shown in missions, so that it can stop.
class GameDataTutorials final : public ISaveGameHandler {
public:
    GameDataTutorials();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // One battle is enough: a count of 0 gives false, 1 or more gives true.
    bool PlayerHasCompletedMultiplayerTutorial() const { return MultiplayerTutorial_FirstBattleCount > 0; }

    // A new counter also needs a row in kTutorialCounters, or it starts from 0 in every run.
    int MeleeTutorial_MeleeBarInteractionHintShowCount = 0;
    int MeleeTutorial_BaseHitShowCount = 0;
    int MeleeTutorial_SecondBaseHitShowCount = 0;
    int MeleeTutorial_EnemyInitiatedShowCount = 0;
    int WeaponTutorial_BrennetTutorialShowCount = 0;
    int WeaponTutorial_BattleCannonTutorialShowCount = 0;
    int WeaponTutorial_CarapaceTutorialShowCount = 0;
    int WeaponTutorial_GatlingCannonHintShowCount = 0;
    int WeaponTutorial_ThermalCannonHintShowCount = 0;
    int WeaponTutorial_ScorvaGunHintShowCount = 0;
    int ShieldTutorial_RS02ShowCount = 0;
    int ShellTutorial_ShowCount = 0;
    int MultiplayerTutorial_FirstBattleCount = 0;
};
