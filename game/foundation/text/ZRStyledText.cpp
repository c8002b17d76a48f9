/*
 * Dresses a text label in the font, spacing, size and colour of its style, and swaps in a fallback
 * font when the style's font lacks characters. Creation applies the style unforced, while a
 * changed setting forces it, so that the same definition is applied again.
 */
#include "game/foundation/text/ZRStyledText.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/text/Font.h"
#include "game/foundation/text/ZRTextStyle.h"

void ZRStyledText::Describe(Fields<ZRStyledText>& f) {
    f.Base<TextLabel>();
    FIELD(m_textStyle);
    FIELD(m_useStyleSize);
    FIELD(m_styleColorIdx);
    FIELD(m_fallbackFont);
}

void ZRStyledText::OnCreated() {
    ApplyStyle();
    TextLabel::OnCreated();
}

void ZRStyledText::ApplyStyle(bool force) {
    if (!m_textStyle) return;
    // Puts the style's font back first, so that the character test below judges that font and not
    // the fallback. Without this, an unforced call that skips the definition would keep the
    // fallback even for a text that no longer needs it.
    if (m_fontBehindFallback) SetFont(std::exchange(m_fontBehindFallback, nullptr));

    const ZRTextStyleDef* definition = m_textStyle->GetActiveStyleDef();
    if (definition && (force || definition != m_currentStyleDef)) ApplyDefinition(*definition);
    m_currentStyleDef = definition;

    if (!m_fallbackFont || !HasUnsupportedCharacters(Text())) return;
    Log::Warning("Text has unsupported chars! Using fallback font!");
    m_fontBehindFallback = GetFont();
    SetFont(m_fallbackFont);
}

void ZRStyledText::ApplyDefinition(const ZRTextStyleDef& definition) {
    // A style without an active font leaves the label's font alone.
    if (m_textStyle->GetActiveFont()) SetFont(m_textStyle->GetActiveFont());
    SetCharacterSpacing(definition.m_charSpacing);
    SetDigitSpacing(definition.m_numberWidthAdjustment);
    // A label that sizes itself takes its size as the maximum.
    if (definition.m_size != 0 && m_useStyleSize) SetFontSize(definition.m_size);
    if (m_styleColorIdx >= 0) SetColor(m_textStyle->GetStyleColor(m_styleColorIdx));
}

bool ZRStyledText::HasUnsupportedCharacters(std::string_view text) const { return !GetFont()->HasCharacters(text); }

void SceneUtil::ForciblyRefreshStyledTextRecursive(const SceneObject& root) {
    for (ZRStyledText* text : root.GetAllBelow<ZRStyledText>())
        if (text->IsRunning()) text->Rebuild();
}
