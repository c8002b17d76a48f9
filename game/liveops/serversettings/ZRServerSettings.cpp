#include "game/liveops/serversettings/ZRServerSettings.h"

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace server_settings {

struct Loaded {
    std::shared_ptr<ZRServerSettings> asset = [] {
        auto packaged = Assets::Load<ZRServerSettings>("ServerSettings");
        return packaged ? std::move(packaged) : std::make_shared<ZRServerSettings>();
    }();
};

}  // namespace server_settings

void ZRServerSettings::Describe(Fields<ZRServerSettings>& f) {
    f.Base<DataAsset>();
    FIELD(m_S3LocalFileName);
    FIELD(m_S3LocalFileNameDev);
    FIELD(m_LocalConfigOverride);
    FIELD(m_DebugBuildUsesPreview);
    FIELD(m_MasterBuildUsesPreview);
    FIELD(m_forceLoadCachedSettings);
}

ZRServerSettings& ZRServerSettings::Instance() { return *PerRun<server_settings::Loaded>().asset; }
