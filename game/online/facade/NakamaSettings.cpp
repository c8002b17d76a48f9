#include "game/online/facade/NakamaSettings.h"

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace nakama_settings {

struct Loaded {
    std::shared_ptr<NakamaSettings> asset = [] {
        auto packaged = Assets::Load<NakamaSettings>("NakamaSettings");
        return packaged ? std::move(packaged) : std::make_shared<NakamaSettings>();
    }();
};

}  // namespace nakama_settings

void NakamaSettings::Describe(Fields<NakamaSettings>& f) {
    f.Base<DataAsset>();
    FIELD(sdkVersion);
    FIELD(apiKey);
    FIELD(credential);
    FIELD(apiSecret);
    FIELD(previewBuild);
    FIELD(debugBuild);
}

NakamaSettings& NakamaSettings::Instance() { return *PerRun<nakama_settings::Loaded>().asset; }
