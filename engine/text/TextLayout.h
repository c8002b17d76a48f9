#pragma once

#include <span>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Recycled.h"
#include "engine/text/FontFace.h"
#include "engine/text/Markup.h"

class Font;

enum class TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(TextAlign, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// All that decides where the characters of a text stand, but for its font and its box. Lengths are in canvas units.
struct TextFormat {
    float size = 28;    // of an em
    float minSize = 0;  // above 0: the text shrinks as far as this to fit its box
    TextAlign align = TextAlign::Left;
    bool wrap = true;
    bool tags = true;
    bool bold = false;
    bool italic = false;
    float characterSpacing = 0;  // hundredths of an em after each character
    float digitSpacing = 0;      // likewise, added to the width of each digit
    float lineSpacing = 1;       // times the font's line height
    Vec2 indent;                 // lines that begin less than y below the top start x further right: room for a picture
};

// Breaks a text into lines and places its characters. It knows nothing of scenes or drawing.
class TextLayout {
public:
    static constexpr float kSpriteWidth = 1.1f;  // ems

    struct Character : Markup::Character {
        const FontFace::Glyph* glyph = nullptr;  // none for a sprite
        float advance = 0;
        float inset = 0;  // from the pen to the glyph, in a cell that is wider than the glyph
        bool mayBeginLine = false;
        bool beginsPhrase = false;  // and does so best; in Japanese only
        Vec2 pen;                   // on the baseline, once arranged
    };
    struct Line {
        int first = 0, end = 0;     // characters, with the blanks and the line break at its end
        float left = 0, width = 0;  // without them
        float top = 0, baseline = 0, bottom = 0;
    };

    void SetText(std::string_view text, const Font& font, const TextFormat& format);

    // At the full size, whatever has been arranged.
    float UnwrappedWidth() const;
    float HeightAt(float width) const;

    void Arrange(const Rect& box);
    std::span<const Character> Characters() const { return m_characters; }
    std::span<const Line> Lines() const { return m_lines; }  // one at least, once arranged
    float Scale() const { return m_scale; }  // of all sizes and advances: below 1 when the text has shrunk to fit
    Rect Extent() const { return m_extent; }

    // A caret stands before the character of its index, or after the last.
    const Line& LineOf(int caret) const;
    float CaretX(int caret) const;
    int CaretNearest(Vec2 point) const;

private:
    struct Flow {
        RecycledVector<Line> lines;  // from (0, 0) at the top left
        Vec2 size;
        bool splitsWord = false;
    };

    Flow Break(float width, float scale) const;
    bool EndsInWidow(const Flow& flow) const;  // of more than one line
    Flow BreakWithoutWidow(float width, float scale) const;
    int EndOfLine(int first, float room, bool& splitsWord) const;
    float WidthOf(int first, int end) const;
    float ScaleThatFits(Vec2 box) const;

    TextFormat m_format;
    float m_lineHeight = 1, m_ascent = 1;  // ems
    std::vector<Character> m_characters;
    RecycledVector<Line> m_lines;
    float m_scale = 1;
    Rect m_extent;
};
