#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/text/FontFace.h"

class GlyphAtlas;
class Sprite;
struct AssetFile;

// Installed typefaces in the order in which they are asked for a character, and the pictures that stand among the
// letters. A ".font" file:
//
//     <font lineHeight="1.2" sprites="TextSprites" underlays="3 5 7">
//       <face file="truetype/…/Roboto-Regular.ttf" bold="truetype/…/Roboto-Bold.ttf" package="fonts-roboto-unhinted"/>
//       <face file="opentype/noto/NotoSansCJK-Regular.ttc" index="1" package="fonts-noto-cjk"/>
//     </font>
//
// Files lie under the system's font folder, and a player who lacks one is told its package. <sprite=8> is the sprite
// named "8" of the sheet; an underlay takes no room, so that the next sprite is drawn over it.
class Font final : public Asset {
public:
    using AssetKind = Font;

    Font();
    ~Font() override;
    static std::shared_ptr<Asset> Load(const AssetFile& file);
    static std::shared_ptr<Font> Default();  // of labels that name none

    // The missing-glyph box when no face has it.
    const FontFace::Glyph& GlyphOf(char32_t character, bool bold) const;
    bool HasCharacter(char32_t character) const;  // true for those that are never drawn, such as line breaks
    bool HasCharacters(std::string_view text) const;

    // In ems. They are the same for all faces, so that lines of mixed scripts keep their distance.
    float LineHeight() const { return m_lineHeight; }
    float Ascent() const { return (m_lineHeight + kCapitalHeight) / 2; }  // capitals stand in the middle of a line
    static constexpr float kCapitalHeight = 0.71f;

    std::shared_ptr<Sprite> InlineSprite(int index) const;
    bool IsUnderlay(int spriteIndex) const;

    GlyphAtlas& Atlas();

private:
    struct Face {
        FontFace* regular;
        FontFace* bold;
    };

    std::vector<Face> m_faces;
    float m_lineHeight = 1.2f;
    std::string m_spriteSheet;
    std::vector<int> m_underlays;
    std::unique_ptr<GlyphAtlas> m_atlas;
};
