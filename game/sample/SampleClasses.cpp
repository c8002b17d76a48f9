#include "engine/data/ClassRegistry.h"
#include "game/sample/CameraTour.h"
#include "game/sample/CargoDrop.h"
#include "game/sample/CombatRange.h"
#include "game/sample/FollowCamera.h"
#include "game/sample/RivalOutfit.h"
#include "game/sample/SampleWalker.h"
#include "game/sample/UnitRange.h"
#include "game/sample/WargearViewer.h"
#include "game/sample/WeaponRack.h"

void RegisterRangeSessionLines();

void RegisterSampleClasses() {
    ClassRegistry::Add<CameraTour>();
    ClassRegistry::Add<CargoDrop>();
    ClassRegistry::Add<CombatRange>();
    ClassRegistry::Add<FollowCamera>();
    ClassRegistry::Add<RivalOutfit>();
    ClassRegistry::Add<SampleWalker>();
    ClassRegistry::Add<UnitRange>();
    ClassRegistry::Add<WargearViewer>();
    ClassRegistry::Add<WeaponRack>();
    RegisterRangeSessionLines();
}
