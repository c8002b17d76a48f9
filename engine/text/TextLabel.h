#pragma once

#include <climits>
#include <optional>
#include <string>

#include "engine/canvas/Graphic.h"
#include "engine/text/GlyphQuads.h"
#include "engine/text/TextLayout.h"

class Font;

// A text in a rectangle, sharp at any size. What does not fit runs over the edges, unless it has a minSize to shrink
// to. It lets the pointer through. Markup.h has the tags, docs/texts.md the fields.
//
//     <TextLabel text="Mission complete" font="SansHeavy" size="64" minSize="40" align="Center" outline="3"/>
class TextLabel : public Graphic, public ILayoutElement {
public:
    static constexpr int kAllCharacters = INT_MAX;

    static void Describe(Fields<TextLabel>& f);
    TextLabel() { m_blocksPointer = false; }

    const std::string& Text() const { return m_text; }
    void SetText(std::string_view text);  // costs nothing when it is the same
    // For a name or a message from outside, shown alone: switches the tags off, until SetTags.
    void SetPlainText(std::string_view text) { SetTags(false), SetText(text); }
    std::string ShownText() const;  // without tags and sprites

    std::shared_ptr<Font> GetFont() const;  // the default one when it has none
    void SetFont(std::shared_ptr<Font> font);

    TextFormat Format() const;
    float FontSize() const { return m_size; }  // with a minimum size, the maximum
    void SetFontSize(float size) { Change(m_size, size); }
    void SetAlign(TextAlign align) { Change(m_align, align); }
    void SetWrap(bool wrap) { Change(m_wrap, wrap); }
    void SetTags(bool on) { Change(m_tags, on); }
    void SetCharacterSpacing(float hundredthsOfEm) { Change(m_characterSpacing, hundredthsOfEm); }
    void SetDigitSpacing(float hundredthsOfEm) { Change(m_digitSpacing, hundredthsOfEm); }
    // Keeps a corner of that width and height free at the top left. Zero clears it.
    void SetIndent(Vec2 corner) { Change(m_indent, corner); }

    // The rest keep their places, unseen. Tags do not count; a sprite does.
    int VisibleCharacters() const { return m_visibleCharacters; }
    void SetVisibleCharacters(int count);

    // Measures are right at once after any change, hidden or not. A rectangle that a layout sizes needs Layout::Force.
    int CharacterCount() const;
    int LineCount() const;                                   // 0 for the empty text
    Rect TextBounds() const { return Arranged().Extent(); }  // in the object's space
    float FittedFontSize() const { return m_size * Arranged().Scale(); }
    float PreferredWidth() const;   // without wrapping
    float PreferredHeight() const;  // at the rectangle's width
    const TextLayout& Arranged() const;

    void Rebuild();  // as if its text had changed

    SizeWish Wish(Axis axis) override;
    void OnFieldsWritten() override;

protected:
    void BuildMesh(UIMesh& mesh) override;

private:
    template <class T>
    void Change(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Rebuild();
    }
    const TextLayout& Measured() const;

    std::string m_text;
    std::shared_ptr<Font> m_font;
    // As in TextFormat:
    float m_size = TextFormat().size;
    float m_minSize = 0;
    TextAlign m_align = TextAlign::Left;
    bool m_wrap = true;
    bool m_tags = true;
    bool m_bold = false;
    bool m_italic = false;
    float m_characterSpacing = 0;
    float m_digitSpacing = 0;
    float m_lineSpacing = 1;
    Vec2 m_indent;
    // As in TextEffects:
    float m_outline = 0;
    Color m_outlineColor = TextEffects().outlineColor;
    Vec2 m_shadowOffset;
    float m_shadowSoftness = 0;
    Color m_shadowColor = TextEffects().shadowColor;
    int m_visibleCharacters = kAllCharacters;

    mutable TextLayout m_layout;
    mutable bool m_measured = false;
    mutable std::optional<Rect> m_arrangedIn;
};
