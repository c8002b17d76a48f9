#include "game/GameClasses.h"

void RegisterFoundationClasses();
void RegisterPresentationClasses();

void RegisterGameClasses() {
    RegisterFoundationClasses();
    RegisterPresentationClasses();
}
