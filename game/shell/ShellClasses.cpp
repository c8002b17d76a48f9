#include "engine/data/ClassRegistry.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/GlobalTemplates.h"
#include "game/shell/UIScreen_Excursion.h"
#include "game/shell/UIScreen_Settings.h"

void RegisterBootClasses();
void RegisterShellDialogClasses();
void RegisterShellWidgetClasses();

void RegisterShellClasses() {
    RegisterBootClasses();
    RegisterShellDialogClasses();
    RegisterShellWidgetClasses();
    ClassRegistry::Add<FrontEnd>();
    ClassRegistry::Add<Global>();
    ClassRegistry::Add<GlobalTemplates>();
    ClassRegistry::Add<ScreenFades>();
    ClassRegistry::Add<UIScreen_Excursion>();
    ClassRegistry::Add<UIScreen_Settings>();
}
