#include "game/GameClasses.h"

void RegisterCombatClasses();
void RegisterFoundationClasses();
void RegisterHubClasses();
void RegisterRecordClasses();
void RegisterRuntimeClasses();
void RegisterPlayerClasses();
void RegisterPresentationClasses();
void RegisterItemClasses();
void RegisterRewardClasses();
void RegisterSampleClasses();
void RegisterShellClasses();
void RegisterUIClasses();
void RegisterControlsClasses();
void RegisterUIWidgetClasses();
void RegisterDialogClasses();
void RegisterTutorialClasses();
void RegisterAccentClasses();
void RegisterShellDialogClasses();

void RegisterGameClasses() {
    RegisterCombatClasses();
    RegisterFoundationClasses();
    RegisterHubClasses();
    RegisterRecordClasses();
    RegisterRuntimeClasses();
    RegisterPlayerClasses();
    RegisterPresentationClasses();
    RegisterItemClasses();
    RegisterRewardClasses();
    RegisterSampleClasses();
    RegisterShellClasses();
    RegisterUIClasses();
    RegisterControlsClasses();
    RegisterUIWidgetClasses();
    RegisterDialogClasses();
    RegisterTutorialClasses();
    RegisterAccentClasses();
    RegisterShellDialogClasses();
}
