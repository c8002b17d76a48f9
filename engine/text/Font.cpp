/*
 * Loads a font description and answers for its characters, sprites and atlas. Load opens the
 * listed faces in order, and GlyphOf asks them in that same order, so the file decides which face
 * wins. The faces belong to the table inside FontFace::Open, and a font merely points at them.
 * What is wrong in the file is reported through the XML reader, and loading goes on as long as one
 * face opens.
 */
#include "engine/text/Font.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/PerRun.h"
#include "engine/data/XmlFile.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/Utf8.h"

namespace {

constexpr std::string_view kSystemFontFolder = "/usr/share/fonts/";
constexpr std::string_view kDefaultFont = "Sans";

// Control characters, and the marks that only steer joining, breaking and direction.
bool IsNeverDrawn(char32_t c) {
    // A tab falls under the first test, but GlyphOf calls StandIn before this and so gives it the
    // glyph of a blank.
    return c < ' ' || c == 0x7F || c == 0xAD || (c >= 0x200B && c <= 0x200F) || c == 0x2060 ||
           (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

// Numbers and times are grouped with narrow blanks, which few faces have.
char32_t StandIn(char32_t character) { return character == 0x202F || character == '\t' ? ' ' : character; }

struct MissingFaces : std::set<std::string> {};  // many fonts share a face, and each is reported once

// Returns null when the face cannot be opened. The set's insert tells whether the path is new,
// which keeps repeated reports away.
FontFace* OpenFace(const XmlFile& xml, pugi::xml_node node, const char* attribute) {
    const std::string file = fmt::format("{}{}", kSystemFontFolder, node.attribute(attribute).value());
    FontFace* face = FontFace::Open(file, xml.Attribute(node, "index", 0));
    if (!face && PerRun<MissingFaces>().insert(file).second)
        xml.Slip(node, fmt::format("the font {} is missing. To install it: sudo apt install {}", file,
                                   node.attribute("package").value()));
    return face;
}

}  // namespace

// Defined here because the unique_ptr to GlyphAtlas needs the complete type, which the header only
// declares.
Font::Font() = default;
Font::~Font() = default;

std::shared_ptr<Asset> Font::Load(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;

    const pugi::xml_node root = xml->Root();
    xml->SlipUnknownAttributes(root, {"lineHeight", "sprites", "underlays"});
    auto font = std::make_shared<Font>();
    font->m_lineHeight = std::clamp(xml->Attribute(root, "lineHeight", font->m_lineHeight), 0.5f, 4.f);
    font->m_spriteSheet = root.attribute("sprites").value();
    // The entry is added as -1 before it is parsed; sprites are drawn only for numbers from 0 up.
    for (std::string_view word : Strings::Words(root.attribute("underlays").value()))
        if (!ParseValue(word, font->m_underlays.emplace_back(-1))) xml->SlipUnreadable(root.attribute("underlays"));

    for (const pugi::xml_node node : root.children("face")) {
        xml->SlipUnknownAttributes(node, {"file", "bold", "index", "package"});
        FontFace* regular = OpenFace(*xml, node, "file");
        FontFace* bold = node.attribute("bold") ? OpenFace(*xml, node, "bold") : nullptr;
        // Without a bold file the regular face serves for both, so GlyphOf never meets a null
        // pointer. A missing regular file drops the pair, even if its bold one opened.
        if (regular) font->m_faces.push_back({regular, bold ? bold : regular});
    }
    if (!font->m_faces.empty()) return font;
    xml->Slip(root, "the font has no face");
    return nullptr;
}

std::shared_ptr<Font> Font::Default() {
    struct DefaultFont {
        // Without the file, texts take no room and show nothing, and the game goes on.
        DefaultFont() : font(Assets::Load<Font>(kDefaultFont)) {
            // A font without faces answers each character with an empty glyph, so callers get a
            // usable font and never null.
            if (!font) font = std::make_shared<Font>();
        }
        std::shared_ptr<Font> font;
    };
    return PerRun<DefaultFont>().font;
}

const FontFace::Glyph& Font::GlyphOf(char32_t character, bool bold) const {
    // Static, since the function returns a reference.
    static constexpr FontFace::Glyph kNothing;
    character = StandIn(character);
    if (IsNeverDrawn(character) || m_faces.empty()) return kNothing;
    for (const Face& face : m_faces)
        if (const FontFace::Glyph* glyph = (bold ? face.bold : face.regular)->Find(character)) return *glyph;
    // The last face is the widest in its reach, and unlike some it draws a box.
    return m_faces.back().regular->MissingGlyph();
}

bool Font::HasCharacter(char32_t character) const {
    // Index 0 marks both the missing-glyph box and the empty glyph of a font without faces, and
    // Find never returns it.
    return IsNeverDrawn(character) || GlyphOf(character, false).index != 0;
}

bool Font::HasCharacters(std::string_view text) const {
    for (size_t offset = 0; offset < text.size();)
        if (!HasCharacter(Utf8::Next(text, offset))) return false;
    return true;
}

std::shared_ptr<Sprite> Font::InlineSprite(int index) const {
    // Sprite 8 of the sheet "TextSprites" is loaded as "TextSprites#8".
    return m_spriteSheet.empty() ? nullptr : Assets::Load<Sprite>(fmt::format("{}#{}", m_spriteSheet, index));
}

bool Font::IsUnderlay(int spriteIndex) const { return std::ranges::count(m_underlays, spriteIndex) > 0; }

GlyphAtlas& Font::Atlas() {
    // Made on first request, so a font that is only measured has no atlas.
    if (!m_atlas) m_atlas = std::make_unique<GlyphAtlas>();
    return *m_atlas;
}
