#pragma once

#include <string_view>

#include "engine/assets/Assets.h"
#include "game/foundation/text/ZRTextStyle.h"

namespace ZR {

struct DataAssetUtility {
    template <class T>
    static std::shared_ptr<T> FindOrCreateSettingsAsset(std::string_view name) {
        return Assets::Load<T>(name);
    }
};

// How one atlas would be baked ahead of time. The game fills its own as it draws, and reads none of this.
struct AtlasCreationSetting {
    static void Describe(Fields<AtlasCreationSetting>& f);

    AtlasCreationSetting() = default;
    explicit AtlasCreationSetting(std::string_view reference);

    // "Japanese shared" or "Latin (Roboto)". For anything else it logs an error and gives Latin, not shared, no name.
    static bool DecryptReference(std::string_view reference, EZRFontSet& charset, bool& shared, std::string& fontName);

    bool SelectedForRebuild = true;
    bool ValidForRebuild = true;
    std::string Reference;
    EZRFontSet Charset = EZRFontSet::Latin;
    bool Shared = false;
    std::string ZRFont;
    std::string CharacterSetFile;
    std::string fontSourcePath;
    int fontSizingMode = 1;
    int fontSize = 30;
    int fontPadding = 5;
    int fontPackingMode = 0;
    int fontAtlasWidth = 0;
    int fontAtlasHeight = 0;
    int fontCharacterSet = 8;
    int fontStyle = 0;
    float fontStlyeModifier = 0;
    int fontRenderMode = 6;
    bool fontKerning = true;
};

class LocalisationSettings : public DataAsset {
public:
    static void Describe(Fields<LocalisationSettings>& f);
    static std::shared_ptr<LocalisationSettings> Instance();  // none without the asset "ZRLocSettings"

    std::vector<AtlasCreationSetting> AtlasSetups;
};

}  // namespace ZR
