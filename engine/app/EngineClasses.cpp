#include "engine/app/EngineClasses.h"

void RegisterAnimationClasses();
void RegisterAssetClasses();
void RegisterAudioClasses();
void RegisterCanvasClasses();
void RegisterEffectClasses();
void RegisterModelClasses();
void RegisterNavigationClasses();
void RegisterPhysicsClasses();
void RegisterRenderClasses();
void RegisterTextClasses();
void RegisterWidgetClasses();

void RegisterEngineClasses() {
    RegisterAssetClasses();

    RegisterRenderClasses();

    RegisterModelClasses();
    RegisterAnimationClasses();

    RegisterPhysicsClasses();
    RegisterNavigationClasses();
    RegisterEffectClasses();

    RegisterAudioClasses();

    RegisterCanvasClasses();

    RegisterTextClasses();

    RegisterWidgetClasses();
}
