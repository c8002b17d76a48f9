/*
 * Lists the fields of the atlas settings for the data system and splits an atlas reference into
 * its parts. The constructor keeps the reference as written and fills the character set, sharing
 * and font name from it through DecryptReference, whose result it ignores.
 */
#include "game/foundation/text/LocalisationSettings.h"

#include "engine/data/Fields.h"

void ZR::AtlasCreationSetting::Describe(Fields<AtlasCreationSetting>& f) {
    FIELD(SelectedForRebuild);
    FIELD(ValidForRebuild);
    FIELD(Reference);
    FIELD(Charset);
    FIELD(Shared);
    FIELD(ZRFont);
    FIELD(CharacterSetFile);
    FIELD(fontSourcePath);
    FIELD(fontSizingMode);
    FIELD(fontSize);
    FIELD(fontPadding);
    FIELD(fontPackingMode);
    FIELD(fontAtlasWidth);
    FIELD(fontAtlasHeight);
    FIELD(fontCharacterSet);
    FIELD(fontStyle);
    FIELD(fontStlyeModifier);
    FIELD(fontRenderMode);
    FIELD(fontKerning);
}

ZR::AtlasCreationSetting::AtlasCreationSetting(std::string_view reference) : Reference(reference) {
    DecryptReference(reference, Charset, Shared, ZRFont);
}

bool ZR::AtlasCreationSetting::DecryptReference(std::string_view reference, EZRFontSet& charset, bool& shared,
                                                std::string& fontName) {
    const std::vector<std::string_view> parts = Strings::Split(reference, ' ');
    // Exactly two parts are needed, the first an EZRFontSet name; "Latin (Open Sans)" splits into
    // three and is refused. `named` also guards each use of parts[1] below. "Latin (Roboto)" gives
    // the font name "Roboto", while a shared atlas gets an empty one.
    const std::optional<EZRFontSet> named = parts.size() == 2 ? EnumFromName<EZRFontSet>(parts[0]) : std::nullopt;
    charset = named.value_or(EZRFontSet::Latin);
    shared = named && parts[1].find("shared") != std::string_view::npos;
    fontName = named && !shared ? parts[1] : "";
    std::erase_if(fontName, [](char c) { return c == '(' || c == ')'; });
    if (!named) Log::Error("invalid atlas reference: " + std::string(reference));
    return named.has_value();
}

void ZR::LocalisationSettings::Describe(Fields<LocalisationSettings>& f) {
    f.Base<DataAsset>();
    FIELD(AtlasSetups);
}

std::shared_ptr<ZR::LocalisationSettings> ZR::LocalisationSettings::Instance() {
    return DataAssetUtility::FindOrCreateSettingsAsset<LocalisationSettings>("ZRLocSettings");
}
