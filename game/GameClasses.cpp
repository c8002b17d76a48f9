#include "game/GameClasses.h"

void RegisterFoundationClasses();
void RegisterPresentationClasses();
void RegisterSampleClasses();
void RegisterUIClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterPresentationClasses();
    RegisterSampleClasses();
    RegisterUIClasses();
}
