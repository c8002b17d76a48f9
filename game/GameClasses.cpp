#include "game/GameClasses.h"

void RegisterFoundationClasses();
void RegisterPresentationClasses();
void RegisterSampleClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterPresentationClasses();
    RegisterSampleClasses();
}
