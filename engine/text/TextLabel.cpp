/*
 * Holds a text with its look and caches its layout in two stages: Measured depends on text, font
 * and format, Arranged also on the rectangle. Rebuild makes the first stage stale, while a changed
 * rectangle is noticed by comparison when the layout is next asked for. Sizes wished for come from
 * the first stage, the mesh from the second.
 */
#include "engine/text/TextLabel.h"

#include "engine/data/Fields.h"
#include "engine/text/Font.h"

void TextLabel::Describe(Fields<TextLabel>& f) {
    f.Base<Graphic>();
    f.Base<ILayoutElement>();
    f.Field("text", &TextLabel::m_text);
    f.Field("font", &TextLabel::m_font);
    f.Field("size", &TextLabel::m_size);
    f.Field("minSize", &TextLabel::m_minSize);
    f.Field("align", &TextLabel::m_align);
    f.Field("wrap", &TextLabel::m_wrap);
    f.Field("tags", &TextLabel::m_tags);
    f.Field("bold", &TextLabel::m_bold);
    f.Field("italic", &TextLabel::m_italic);
    f.Field("characterSpacing", &TextLabel::m_characterSpacing);
    f.Field("digitSpacing", &TextLabel::m_digitSpacing);
    f.Field("lineSpacing", &TextLabel::m_lineSpacing);
    f.Field("indent", &TextLabel::m_indent);
    f.Field("outline", &TextLabel::m_outline);
    f.Field("outlineColor", &TextLabel::m_outlineColor);
    f.Field("shadowOffset", &TextLabel::m_shadowOffset);
    f.Field("shadowSoftness", &TextLabel::m_shadowSoftness);
    f.Field("shadowColor", &TextLabel::m_shadowColor);
    f.Field("visibleCharacters", &TextLabel::m_visibleCharacters);
    OPERATION(SetText);
}

void TextLabel::SetText(std::string_view text) {
    if (text == m_text) return;
    m_text = text;
    Rebuild();
}

std::string TextLabel::ShownText() const { return m_tags ? Markup::Strip(m_text) : m_text; }

// The default is looked up at each call and never stored, so m_font stays empty.
std::shared_ptr<Font> TextLabel::GetFont() const { return m_font ? m_font : Font::Default(); }

void TextLabel::SetFont(std::shared_ptr<Font> font) { Change(m_font, font); }

TextFormat TextLabel::Format() const {
    return {.size = m_size,
            .minSize = m_minSize,
            .align = m_align,
            .wrap = m_wrap,
            .tags = m_tags,
            .bold = m_bold,
            .italic = m_italic,
            .characterSpacing = m_characterSpacing,
            .digitSpacing = m_digitSpacing,
            .lineSpacing = m_lineSpacing,
            .indent = m_indent};
}

void TextLabel::SetVisibleCharacters(int count) {
    if (count == m_visibleCharacters) return;
    m_visibleCharacters = count;
    // Hidden characters keep their places, so the mesh alone is renewed and the cached layout
    // stays.
    MarkMeshDirty();
}

int TextLabel::CharacterCount() const { return static_cast<int>(Measured().Characters().size()); }

// The layout has one line even for an empty text, so zero is decided here.
int TextLabel::LineCount() const { return CharacterCount() == 0 ? 0 : static_cast<int>(Arranged().Lines().size()); }

float TextLabel::PreferredWidth() const { return Measured().UnwrappedWidth(); }

// Depends on the present width of the rectangle, so a width has to be set before the height is
// asked for.
float TextLabel::PreferredHeight() const { return Measured().HeightAt(GetRect().Width()); }

const TextLayout& TextLabel::Measured() const {
    if (m_measured) return m_layout;
    m_layout.SetText(m_text, *GetFont(), Format());
    m_measured = true;
    // Setting the text has cleared the layout's lines, so they must be arranged again even in the
    // same box.
    m_arrangedIn.reset();
    return m_layout;
}

const TextLayout& TextLabel::Arranged() const {
    const Rect box = GetRect().LocalRect();
    // Has to come before the comparison, since it may reset m_arrangedIn. Otherwise a new text in
    // an unchanged box would be left without lines.
    Measured();
    if (m_arrangedIn != box) m_layout.Arrange(box);
    m_arrangedIn = box;
    return m_layout;
}

void TextLabel::Rebuild() {
    m_measured = false;
    MarkMeshDirty();
    // The wished size may have changed too, which concerns the layout around this label.
    Layout::MarkDirty(Object());
}

SizeWish TextLabel::Wish(Axis axis) {
    return {.preferred = axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight()};
}

void TextLabel::OnFieldsWritten() {
    Graphic::OnFieldsWritten();
    // Fields are written without passing through Change, so everything is taken as changed.
    Rebuild();
}

void TextLabel::BuildMesh(UIMesh& mesh) {
    // Effects are no part of the format: they alter the mesh but neither measures nor line breaks.
    const TextEffects effects{m_outline, m_outlineColor, m_shadowOffset, m_shadowSoftness, m_shadowColor};
    AddGlyphQuads(mesh, Arranged(), *GetFont(), {GetColor(), effects, m_visibleCharacters, PixelsPerUnit()});
}
