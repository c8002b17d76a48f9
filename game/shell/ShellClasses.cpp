#include "engine/data/ClassRegistry.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/GlobalTemplates.h"
#include "game/shell/dev/DeveloperMode.h"
#include "game/shell/photos/Photograph.h"

void RegisterBootClasses();
void RegisterCareerSessionLines();
void RegisterDevClasses();
void RegisterFrontEndClasses();
void RegisterShellSessionLines();
void RegisterShellDialogClasses();
void RegisterShellWidgetClasses();

void RegisterShellClasses() {
    RegisterBootClasses();
    RegisterDevClasses();
    RegisterFrontEndClasses();
    RegisterShellDialogClasses();
    RegisterShellWidgetClasses();
    ClassRegistry::Add<FrontEnd>();
    ClassRegistry::Add<Global>();
    ClassRegistry::Add<GlobalTemplates>();
    ClassRegistry::Add<Photograph>();
    ClassRegistry::Add<PosedKnight>();
    ClassRegistry::Add<ScreenFades>();
    RegisterCareerSessionLines();
    RegisterShellSessionLines();
    StartOptions::Declare(DeveloperMode::kOption, "show the developer menu, and print all that is logged");
}
