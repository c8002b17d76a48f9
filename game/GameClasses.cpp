#include "game/GameClasses.h"

void RegisterFoundationClasses();
void RegisterRuntimeClasses();
void RegisterPresentationClasses();
void RegisterSampleClasses();
void RegisterShellClasses();
void RegisterUIClasses();
void RegisterDialogClasses();
void RegisterTutorialClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterRuntimeClasses();
    RegisterPresentationClasses();
    RegisterSampleClasses();
    RegisterShellClasses();
    RegisterUIClasses();
    RegisterDialogClasses();
    RegisterTutorialClasses();
}
