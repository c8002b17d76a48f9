#include "engine/data/ClassRegistry.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/GlobalScene.h"
#include "game/shell/UIScreen_Excursion.h"
#include "game/shell/UIScreen_Settings.h"

void RegisterShellDialogClasses();

void RegisterShellClasses() {
    RegisterShellDialogClasses();
    ClassRegistry::Add<FrontEnd>();
    ClassRegistry::Add<GlobalScene>();
    ClassRegistry::Add<UIScreen_Excursion>();
    ClassRegistry::Add<UIScreen_Settings>();
}
