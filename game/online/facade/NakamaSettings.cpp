/*
 * Names the fields that can be filled from data, and supplies the single instance that all the
 * static getters and setters share.
 */
#include "game/online/facade/NakamaSettings.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void NakamaSettings::Describe(Fields<NakamaSettings>& f) {
    f.Base<DataAsset>();
    FIELD(sdkVersion);
    FIELD(apiKey);
    FIELD(credential);
    FIELD(apiSecret);
    FIELD(previewBuild);
    FIELD(debugBuild);
}

NakamaSettings& NakamaSettings::Instance() { return LoadRegistry<NakamaSettings>("NakamaSettings"); }
