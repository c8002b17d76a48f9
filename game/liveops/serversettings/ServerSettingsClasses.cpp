#include "engine/data/ClassRegistry.h"
#include "game/liveops/serversettings/ZRS3FileRetriever.h"
#include "game/liveops/serversettings/ZRServerSettings.h"

void RegisterServerSettingsClasses() {
    ClassRegistry::Add<ZRS3FileRetriever>();
    ClassRegistry::Add<ZRServerSettings>();
}
