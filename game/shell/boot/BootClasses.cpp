#include "engine/data/ClassRegistry.h"
#include "game/shell/boot/BootScene.h"
#include "game/shell/boot/LoadScene.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "game/shell/boot/Preloader.h"

void RegisterBootClasses() {
    ClassRegistry::Add<BootScene>();
    ClassRegistry::Add<LoadScene>();
    ClassRegistry::Add<LoadingScreen>();
    ClassRegistry::Add<LoadingScreenContent>();
    ClassRegistry::Add<Preloader>();
    ClassRegistry::Add<PreloaderLocs>();
    ClassRegistry::Add<PreloaderLocsTextID>();
}
