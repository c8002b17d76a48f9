#include "game/GameClasses.h"

// One list for each top folder, which calls those of the folders below it.
void RegisterFoundationClasses();
void RegisterPresentationClasses();
void RegisterUIClasses();
void RegisterGameDataClasses();
void RegisterItemClasses();
void RegisterShellClasses();
void RegisterMissionClasses();
void RegisterCombatClasses();
void RegisterPlayerClasses();
void RegisterEnemyClasses();
void RegisterHUDClasses();
void RegisterScreensClasses();
void RegisterOnlineClasses();
void RegisterLiveOpsClasses();
void RegisterServiceClasses();
void RegisterSampleClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterPresentationClasses();
    RegisterUIClasses();
    RegisterGameDataClasses();
    RegisterItemClasses();
    RegisterShellClasses();
    RegisterMissionClasses();
    RegisterCombatClasses();
    RegisterPlayerClasses();
    RegisterEnemyClasses();
    RegisterHUDClasses();
    RegisterScreensClasses();
    RegisterOnlineClasses();
    RegisterLiveOpsClasses();
    RegisterServiceClasses();
    RegisterSampleClasses();
}
