#include "engine/data/ClassRegistry.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"

void RegisterMissionHostClasses() {
    ClassRegistry::Add<CutsceneSequencer>();
    ClassRegistry::Add<Game>();
    ClassRegistry::Add<GameFeaturesDebugTool>();
    ClassRegistry::Add<GameplayRoot>();
    ClassRegistry::Add<GameSpline>();
    ClassRegistry::Add<LevelActionSequencer>();
}
