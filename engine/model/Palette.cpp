/*
 * Reads an XML file of named colours into swatches, and looks one up by name in the palette asset
 * called `Project`.
 */
#include "engine/model/Palette.h"

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"

std::shared_ptr<Palette> Palette::Read(const AssetFile& file) {
    const auto xml = file.ReadXml();
    if (!xml) return nullptr;
    auto palette = std::make_shared<Palette>();
    for (const pugi::xml_node entry : xml->Root().children()) {
        xml->SlipUnknownAttributes(entry, {"color", "glow", "coat"});
        // A name that occurs twice keeps its last entry.
        palette->m_swatches[entry.name()] = {xml->Attribute(entry, "color", Color::White()),
                                             xml->Attribute(entry, "glow", 0.f), xml->Attribute(entry, "coat", 0)};
    }
    return palette;
}

std::optional<Swatch> Palette::Find(std::string_view name) {
    const auto palette = Assets::Load<Palette>("Project");
    // A missing palette answers like an unknown name, so callers need only one test.
    if (!palette) return std::nullopt;
    const auto found = palette->m_swatches.find(name);
    return found == palette->m_swatches.end() ? std::nullopt : std::optional(found->second);
}
