#include "game/liveops/serversettings/ZRServerSettings.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void ZRServerSettings::Describe(Fields<ZRServerSettings>& f) {
    f.Base<DataAsset>();
    FIELD(m_S3LocalFileName);
    FIELD(m_S3LocalFileNameDev);
    FIELD(m_LocalConfigOverride);
    FIELD(m_DebugBuildUsesPreview);
    FIELD(m_MasterBuildUsesPreview);
    FIELD(m_forceLoadCachedSettings);
}

ZRServerSettings& ZRServerSettings::Instance() { return LoadRegistry<ZRServerSettings>("ServerSettings"); }
