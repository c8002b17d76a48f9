#include "engine/data/ClassRegistry.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"

void RegisterBootClasses() {
    ClassRegistry::Add<LoadingScreen>();
    ClassRegistry::Add<LoadingScreenContent>();
}
