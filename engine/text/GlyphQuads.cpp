/*
 * Turns an arranged text into quads, from back to front: shadow, outline, letters, underlines and
 * sprites. The writer first collects the visible letters with their places in the atlas, and each
 * coat of letters then runs over that same list. Growth and softness are converted to units of the
 * distance field and travel in the vertices to the text material. The writer holds references to
 * all its inputs, which must outlive it.
 */
#include "engine/text/GlyphQuads.h"

#include <algorithm>
#include <optional>

#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIMesh.h"
#include "engine/core/PerRun.h"
#include "engine/core/Recycled.h"
#include "engine/render/Material.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace {

constexpr float kItalicSlant = 0.2f;       // sideways for each unit upwards
constexpr float kUnderlineDepth = 0.16f;   // ems below the baseline
constexpr float kUnderlineWeight = 0.06f;  // ems
constexpr float kFieldReach = 0.44f;       // of the 0.5 that a field has outside the edge; the rest is for smoothing
// One unit is the field's whole run from 0 to 255, so an em spans 48 / 16 = 3 units. An effect
// therefore ends at 0.44 / 3, about 0.147 em.
constexpr float kFieldPerEm = FontFace::kPixelsPerEm / (2.f * FontFace::kSpread);

struct TextMaterial {
    std::shared_ptr<Material> material = Material::FromShader("CanvasText");
};

// One drawing of all the letters.
struct Coat {
    Vec2 offset;
    float growth = 0, softness = 0;  // canvas units
    std::optional<Color> color;      // none: each letter's own
};

class GlyphQuadWriter {
public:
    // A negative count shows nothing, and one beyond the text shows all of it.
    GlyphQuadWriter(UIMesh& mesh, const TextLayout& layout, Font& font, const TextLook& look)
        : m_mesh(mesh),
          m_layout(layout),
          m_font(font),
          m_look(look),
          m_visible(layout.Characters().first(
              std::clamp<ptrdiff_t>(look.visibleCharacters, 0, std::ssize(layout.Characters())))) {
        // Blanks have no width and need no quad. The pointers to places survive later additions,
        // since an unordered_map does not move its elements. Within a page, sorting by address
        // keeps the letters in text order.
        for (const TextLayout::Character& character : m_visible)
            if (character.glyph && character.glyph->width > 0)
                m_letters.push_back({&character, &font.Atlas().PlaceOf(*character.glyph)});
        // Each change of page is another draw.
        std::ranges::sort(m_letters, {},
                          [](const Letter& letter) { return std::pair(letter.place->page, letter.character); });
    }

    void AddLetters(const Coat& coat) {
        for (const auto& [character, place] : m_letters) {
            m_mesh.Use(m_font.Atlas().Page(place->page), PerRun<TextMaterial>().material);
            const FontFace::Glyph& glyph = *character->glyph;
            const float em = EmOf(*character);
            // Guards the divisions by em below.
            if (em <= 0) continue;

            // Softness takes its share of the reach first, and growth gets what is left. For text
            // of size 20 with softness 1 and growth 2, softness is 1 / 20 * 3 = 0.15, and growth
            // is cut from 0.3 to 0.44 - 0.15 = 0.29.
            const float softness = std::min(coat.softness / em * kFieldPerEm, kFieldReach);
            const float growth = std::min(coat.growth / em * kFieldPerEm, kFieldReach - softness);
            const Color32 color = Color32::From(coat.color ? *coat.color : ColorOf(*character, m_look.color));
            const Vec2 origin = character->pen + coat.offset + Vec2(character->inset * m_layout.Scale(), 0);
            // The same share picks the point in the glyph's box and in its uv rectangle, so the
            // two cannot drift apart. The position is in ems from the pen until it is multiplied
            // by em.
            const auto corner = [&](Vec2 share) {
                Vec2 at = (Vec2(glyph.left, glyph.bottom) + Vec2(glyph.width, glyph.height) * share) /
                          Vec2(FontFace::kPixelsPerEm);
                // The slant turns about half the capital height, so letters lean without shifting:
                // the baseline moves 0.071 em left and the top of a capital as much right.
                if (character->style.italic) at.x += (at.y - Font::kCapitalHeight / 2) * kItalicSlant;
                return UIVertex{
                    Vec3(origin + at * em, 0), color, place->uv.Min() + place->uv.Size() * share, {growth, softness}};
            };
            m_mesh.AddQuad(corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0}));
        }
    }

    void AddUnderlines() {
        for (const TextLayout::Line& line : m_layout.Lines()) {
            // m_visible is a prefix of the layout's characters, so the line's indices fit it. With
            // 15 visible, a line from 10 to 20 stops after 14.
            for (int i = line.first; i < std::min<ptrdiff_t>(line.end, std::ssize(m_visible)); ++i) {
                const TextLayout::Character& character = m_visible[i];
                // Cut at the end of the line, so blanks that hang beyond its width get no
                // underline.
                const float right =
                    std::min(character.pen.x + character.advance * m_layout.Scale(), line.left + line.width);
                if (!character.style.underlined || right <= character.pen.x) continue;
                // At least one screen pixel thick: at size 10 the weight of 0.6 units becomes 1
                // when a unit is one pixel. pixelsPerUnit must be above 0.
                const float weight = std::max(kUnderlineWeight * EmOf(character), 1 / m_look.pixelsPerUnit);
                const Vec2 min(character.pen.x, line.baseline - kUnderlineDepth * EmOf(character));
                AddPlainRect(nullptr, Rect::FromMinMax(min, {right, min.y + weight}), {0, 0, 1, 1},
                             ColorOf(character, m_look.color));
            }
        }
    }

    void AddSprites() {
        for (const TextLayout::Character& character : m_visible) {
            const std::shared_ptr<Sprite> sprite =
                character.sprite >= 0 ? m_font.InlineSprite(character.sprite) : nullptr;
            if (!sprite) continue;
            const float side = TextLayout::kSpriteWidth * EmOf(character);
            // Centres the square on half the capital height; one taller than the capitals reaches
            // below the baseline.
            const Rect rect{character.pen.x, character.pen.y + (Font::kCapitalHeight * EmOf(character) - side) / 2,
                            side, side};
            // White leaves a sprite its own colours, while a colour tag tints it.
            AddPlainRect(sprite->GetTexture(), rect, sprite->Uv(), ColorOf(character, Color::White()));
        }
    }

private:
    struct Letter {
        const TextLayout::Character* character;
        const GlyphAtlas::Place* place;
    };

    float EmOf(const TextLayout::Character& character) const { return character.style.size * m_layout.Scale(); }

    // The text's alpha replaces that of an untagged colour but multiplies that of a tag: 0.5 in
    // both gives 0.25.
    Color ColorOf(const TextLayout::Character& character, Color untagged) const {
        if (!character.style.color) return untagged.WithAlpha(m_look.color.a);
        return character.style.color->ToColor() * Color::White().WithAlpha(m_look.color.a);
    }

    void AddPlainRect(const std::shared_ptr<Texture>& texture, const Rect& rect, const Rect& uv, Color color) {
        m_mesh.Use(texture);
        m_mesh.AddRect(rect, uv, Color32::From(color));
    }

    UIMesh& m_mesh;
    const TextLayout& m_layout;
    Font& m_font;
    const TextLook& m_look;
    std::span<const TextLayout::Character> m_visible;
    RecycledVector<Letter> m_letters;
};

}  // namespace

void AddGlyphQuads(UIMesh& mesh, const TextLayout& layout, Font& font, const TextLook& look) {
    const TextEffects& effects = look.effects;
    const Color fade = Color::White().WithAlpha(look.color.a);
    GlyphQuadWriter writer(mesh, layout, font, look);
    // The shadow grows by the outline's width, so that it is cast by the outlined letter.
    if (effects.shadowOffset != Vec2() || effects.shadowSoftness > 0)
        writer.AddLetters({effects.shadowOffset, effects.outline, effects.shadowSoftness, effects.shadowColor * fade});
    if (effects.outline > 0) writer.AddLetters({.growth = effects.outline, .color = effects.outlineColor * fade});
    writer.AddLetters({});
    writer.AddUnderlines();
    writer.AddSprites();
}
