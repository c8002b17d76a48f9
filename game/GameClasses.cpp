#include "game/GameClasses.h"

void RegisterFoundationClasses();
void RegisterRuntimeClasses();
void RegisterPresentationClasses();
void RegisterSampleClasses();
void RegisterUIClasses();
void RegisterDialogClasses();
void RegisterTutorialClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterRuntimeClasses();
    RegisterPresentationClasses();
    RegisterSampleClasses();
    RegisterUIClasses();
    RegisterDialogClasses();
    RegisterTutorialClasses();
}
