#include "engine/data/ClassRegistry.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRGameUpdate.h"
#include "game/foundation/runtime/ZRPoolable.h"

void RegisterRuntimeClasses() {
    ClassRegistry::Add<RealTime>();
    ClassRegistry::Add<ZRGameUpdate>();
    ClassRegistry::Add<ZRPoolable>();
}
