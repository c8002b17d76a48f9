/*
 * Measures a text and sets it in lines within a box. SetText measures each character once at full
 * size, and the const method Break flows them for any width and scale, so the searches for a
 * fitting scale and for even lines can try it repeatedly. Arrange chooses the scale, aligns the
 * lines and writes the pen positions. LineOf, CaretX and CaretNearest read those lines and need an
 * Arrange after each SetText; UnwrappedWidth and HeightAt do not.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <limits>
#include <string_view>

#include "engine/text/Font.h"
#include "engine/text/LineBreaks.h"

namespace {

constexpr float kEndlessWidth = std::numeric_limits<float>::infinity();
constexpr float kFitTolerance =
    0.01f;  // canvas units; a box made as wide as its text must not wrap it through rounding
// Each step halves the range, so seven leave 1/128 of it.
constexpr int kFittingSteps = 7;
constexpr size_t kMostLinesOfCaption = 4;
constexpr float kWidowWidth = 0.3f;       // of the widest line
constexpr float kShortestPhrases = 0.3f;  // of the room: a line that would be shorter ends within a phrase

// Blanks and line breaks may hang over the edge: they neither force a new line nor count in its
// width.
bool TakesRoomAtEnd(char32_t character) { return character != '\n' && !LineBreaks::IsBlank(character); }

// In "Go! Now" index 4 qualifies: stepping back over the blank leads to the "!". The start of the
// text does not count.
bool BeginsSentence(std::span<const TextLayout::Character> text, int index) {
    if (!text[index].mayBeginLine) return false;
    while (index > 0 && !TakesRoomAtEnd(text[index - 1].code)) --index;
    return index > 0 && std::u32string_view(U".!?。！？").find(text[index - 1].code) != std::u32string_view::npos;
}

void MeasureCharacter(TextLayout::Character& character, const Font& font, const TextFormat& format) {
    const Markup::Style& style = character.style;
    if (character.sprite >= 0) {
        // A sprite gets no glyph, by which Break knows to leave it out of the line's height. An
        // underlay takes no width, so what follows starts at the same place.
        character.advance = font.IsUnderlay(character.sprite) ? 0 : TextLayout::kSpriteWidth * style.size;
        return;
    }
    character.glyph = &font.GlyphOf(character.code, style.bold);
    const float own = character.glyph->advance * style.size;
    // A glyph without a width of its own gets neither cell nor spacing, so it opens no gap.
    if (own == 0) return;

    const float hundredth = style.size / 100;
    const bool isDigit = character.code >= '0' && character.code <= '9';
    const float cell = style.cellWidth > 0 ? style.cellWidth : own + (isDigit ? format.digitSpacing * hundredth : 0);
    // The glyph is centred in its cell: 20 wide in a cell of 30 gives an inset of 5. The character
    // spacing comes behind the cell and does not shift it.
    character.inset = (cell - own) / 2;
    character.advance = cell + format.characterSpacing * hundredth;
}

}  // namespace

void TextLayout::SetText(std::string_view text, const Font& font, const TextFormat& format) {
    m_format = format;
    m_lineHeight = font.LineHeight();
    m_ascent = font.Ascent();
    m_lines.clear();
    m_characters.clear();

    const Markup::Style base{.size = format.size, .bold = format.bold, .italic = format.italic};
    char32_t before = 0;
    for (const Markup::Character& parsed : format.tags ? Markup::Parse(text, base) : Markup::Literal(text, base)) {
        Character& character = m_characters.emplace_back(Character{parsed});
        MeasureCharacter(character, font, format);
        // An icon stays with the amount that follows it.
        character.mayBeginLine =
            before != Markup::Character::kSprite && LineBreaks::IsAllowedBetween(before, parsed.code);
        // The blank behind an opening quote does not part it from its words.
        if (before != U'«' || !LineBreaks::IsBlank(parsed.code)) before = parsed.code;
    }
    // Phrases are sought only in a text with hiragana; elsewhere the ordinary break rules decide
    // alone.
    if (std::ranges::none_of(m_characters, LineBreaks::IsHiragana, &Character::code)) return;
    for (size_t i = 1; i < m_characters.size(); ++i)
        m_characters[i].beginsPhrase = m_characters[i].mayBeginLine &&
                                       LineBreaks::BeginsJapanesePhrase(m_characters[i - 1].code, m_characters[i].code);
}

float TextLayout::UnwrappedWidth() const { return Break(kEndlessWidth, 1).size.x; }

float TextLayout::HeightAt(float width) const { return Break(width, 1).size.y; }

// Returns the index behind the line's last character. The room is in unscaled units. splitsWord is
// set but never cleared, so it tells of the whole flow.
int TextLayout::EndOfLine(int first, float room, bool& splitsWord) const {
    float used = 0;
    int lastBreak = first;
    bool endsWithPhrase = false;
    for (int i = first; i < std::ssize(m_characters); ++i) {
        const Character& character = m_characters[i];
        if (character.code == '\n') return i + 1;
        if (character.mayBeginLine && (!endsWithPhrase || character.beginsPhrase)) lastBreak = i;
        // Once a phrase begins far enough in, only further phrases move the break. In a room of
        // 100, one at 40 holds against an ordinary break at 70, while one at 20 is still passed
        // over for later breaks.
        endsWithPhrase |= character.beginsPhrase && used >= kShortestPhrases * room;
        used += character.advance;
        // The first character is taken even when it is too wide; otherwise the line would be empty
        // and Break would never advance.
        if (used <= room || i == first || !TakesRoomAtEnd(character.code)) continue;
        if (lastBreak > first) return lastBreak;
        splitsWord = true;
        return i;
    }
    return static_cast<int>(m_characters.size());
}

float TextLayout::WidthOf(int first, int end) const {
    while (end > first && !TakesRoomAtEnd(m_characters[end - 1].code)) --end;
    float width = 0;
    for (int i = first; i < end; ++i) width += m_characters[i].advance;
    return width;
}

// Lines run downwards from 0 into negative values; Arrange moves them into the box later.
TextLayout::Flow TextLayout::Break(float width, float scale) const {
    Flow flow;
    const int count = static_cast<int>(m_characters.size());
    float top = 0;
    for (int first = 0;;) {
        Line& line = flow.lines.emplace_back(Line{.first = first, .top = top});
        if (-top < m_format.indent.y) line.left = m_format.indent.x;
        // The room is divided by the scale so that the advances can stay as measured: a width of
        // 300 at scale 0.5 has room for 600.
        const float room = m_format.wrap ? (width - line.left + kFitTolerance) / scale : kEndlessWidth;
        line.end = EndOfLine(first, room, flow.splitsWord);
        line.width = WidthOf(first, line.end) * scale;

        // Sprites do not count: columns of lines with and without them must stay level.
        float em = 0;
        for (int i = first; i < line.end; ++i)
            if (m_characters[i].glyph) em = std::max(em, m_characters[i].style.size);
        // A line without glyphs takes the size of its first character, or of the text's last one
        // when it is the empty line behind a final break. An empty text takes the format's.
        if (em == 0) em = count > 0 ? m_characters[std::min(first, count - 1)].style.size : m_format.size;
        line.baseline = top - m_ascent * em * scale;
        line.bottom = top - m_lineHeight * em * scale;
        // An empty text has no height, though it keeps a line on which a caret can stand.
        flow.size = {std::max(flow.size.x, line.left + line.width), count > 0 ? -line.bottom : 0};

        // A break at the very end opens one more, empty line: "a" and a break make two.
        const bool endsWithBreak = line.end > first && m_characters[line.end - 1].code == '\n';
        if (line.end == count && !endsWithBreak) return flow;
        // The spacing stretches only the step to the next line: with a height of 40 and a spacing
        // of 1.5 it begins 60 lower, while the last line adds its plain height.
        top -= (top - line.bottom) * m_format.lineSpacing;
        first = line.end;
    }
}

// Looks at the character before the last line, so the flow must have at least two lines. With a
// widest line of 200, a last line of up to 60 counts as a widow even if it holds several words.
bool TextLayout::EndsInWidow(const Flow& flow) const {
    const Line& last = flow.lines.back();
    const auto isBlank = [](const Character& character) { return LineBreaks::IsBlank(character.code); };
    const auto begin = m_characters.begin() + last.first;
    const bool isLoneWord = isBlank(*std::prev(begin)) && std::none_of(begin, m_characters.begin() + last.end, isBlank);
    return isLoneWord || last.width <= kWidowWidth * flow.size.x;
}

// A caption gives two sentences a line each if they fit. One that would end in a lone word or syllable has its lines
// set evenly.
TextLayout::Flow TextLayout::BreakWithoutWidow(float width, float scale) const {
    Flow flow = Break(width, scale);
    const size_t lines = flow.lines.size();
    if (lines < 2 || lines > kMostLinesOfCaption || flow.splitsWord ||
        std::ranges::find(m_characters, U'\n', &Character::code) != m_characters.end())
        return flow;

    if (lines == 2) {
        Line &upper = flow.lines.front(), &lower = flow.lines.back();
        int second = upper.end;
        while (second > upper.first && !BeginsSentence(m_characters, second)) --second;
        const float above = WidthOf(upper.first, second) * scale, below = WidthOf(second, lower.end) * scale;
        // The lower line must still fit with the words it gains, and neither line may be too short
        // beside the other: 100 over 250 passes, as 100 > 75, but 60 over 250 does not.
        if (lower.left + below <= width + kFitTolerance &&
            std::min(above, below) > kWidowWidth * std::max(above, below)) {
            upper.end = lower.first = second;
            upper.width = above;
            lower.width = below;
            return flow;
        }
    }
    if (!EndsInWidow(flow)) return flow;

    // Seeks the narrowest width that keeps the number of lines and splits no word, which makes the
    // lines about equal. From 400 it tries 300 first, then 250 if that held or 350 if not. If no
    // try holds, the plain flow remains.
    float narrow = width / 2, wide = width;
    for (int step = 0; step < kFittingSteps; ++step) {
        const float middle = (narrow + wide) / 2;
        Flow evener = Break(middle, scale);
        const bool holds = evener.lines.size() == lines && !evener.splitsWord;
        (holds ? wide : narrow) = middle;
        if (holds) flow = std::move(evener);
    }
    return flow;
}

float TextLayout::ScaleThatFits(Vec2 box) const {
    const auto fits = [&](float scale) {
        const Flow flow = Break(box.x, scale);
        return !flow.splitsWord && flow.size.x <= box.x + kFitTolerance && flow.size.y <= box.y + kFitTolerance;
    };
    if (m_format.minSize <= 0 || m_format.minSize >= m_format.size || fits(1)) return 1;

    // With a size of 40 and a minimum of 20 the search runs from 0.5 to 1. The lower end is not
    // tested itself, so a text too big even for the minimum gets that scale and runs over the
    // edges.
    float small = m_format.minSize / m_format.size, large = 1;
    for (int step = 0; step < kFittingSteps; ++step) {
        const float middle = (small + large) / 2;
        (fits(middle) ? small : large) = middle;
    }
    return small;
}

void TextLayout::Arrange(const Rect& box) {
    m_scale = ScaleThatFits(box.Size());
    Flow flow = BreakWithoutWidow(box.width, m_scale);
    m_lines = std::move(flow.lines);

    const int align = static_cast<int>(m_format.align);
    // The alignment counts through a grid of three columns and three rows: a value of 5 gives (2,
    // 1) / 2 = (1, 0.5), so right and halfway down.
    const Vec2 shareOfSlack = Vec2(align % 3, align / 3) / 2.f;
    // The last line's bottom is negative, so the sum is the free height: 100 and -60 leave 40, of
    // which the middle row puts 20 above the text.
    const float top = box.Max().y - (box.height + m_lines.back().bottom) * shareOfSlack.y;
    float left = kEndlessWidth, right = -kEndlessWidth;
    for (Line& line : m_lines) {
        // Until here line.left is only the indent, which is therefore taken off the free width as
        // well.
        line.left += box.x + (box.width - line.left - line.width) * shareOfSlack.x;
        line.top += top;
        line.baseline += top;
        line.bottom += top;
        left = std::min(left, line.left);
        right = std::max(right, line.left + line.width);

        Vec2 pen(line.left, line.baseline);
        for (int i = line.first; i < line.end; ++i) {
            m_characters[i].pen = pen;
            pen.x += m_characters[i].advance * m_scale;
        }
    }
    m_extent = Rect::FromMinMax({left, top - flow.size.y}, {right, top});
}

// The place where a line wraps belongs to the next line. A caret behind the whole text has no such
// line and takes the last.
const TextLayout::Line& TextLayout::LineOf(int caret) const {
    const auto line = std::ranges::find_if(m_lines, [&](const Line& candidate) { return caret < candidate.end; });
    return line == m_lines.end() ? m_lines.back() : *line;
}

float TextLayout::CaretX(int caret) const {
    const Line& line = LineOf(caret);
    // Places outside the text are allowed: those before it give the left end, those beyond it the
    // right end of the last character.
    if (caret <= line.first || line.first == line.end) return line.left;
    const Character& before = m_characters[std::min(caret, line.end) - 1];
    return before.pen.x + before.advance * m_scale;
}

int TextLayout::CaretNearest(Vec2 point) const {
    const auto above = [&](const Line& line) { return line.bottom > point.y; };
    // The last line is left out of the search, so a point below all lines finds it; a point above
    // them finds the first.
    const Line& line = *std::find_if_not(m_lines.begin(), m_lines.end() - 1, above);
    // The place behind a wrapped line's last character is already the next line's first: for
    // characters 0 to 5 the last choice is 5.
    const int last = &line == &m_lines.back() ? line.end : line.end - 1;
    // The middle of a character decides: with a pen at 10 and an advance of 8, a point at 15 lands
    // behind it and one at 13 before it.
    int caret = line.first;
    while (caret < last && m_characters[caret].pen.x + m_characters[caret].advance * m_scale / 2 < point.x) ++caret;
    return caret;
}
