/*
 * Resolves a text style for one font set: it picks the definition, then loads the font which that
 * definition names. Both results stay in the style until the next SelectFontSet, so that has to
 * run again when the font set changes. Colours do not depend on the font set and are looked up by
 * index.
 */
#include "game/foundation/text/ZRTextStyle.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/text/Font.h"
#include "game/foundation/text/ZRTextStylesAndFontsManager.h"

void ZRTextStyleDef::Describe(Fields<ZRTextStyleDef>& f) {
    FIELD(m_fontSet);
    FIELD(m_fontName);
    FIELD(m_size);
    FIELD(m_charSpacing);
    FIELD(m_numberWidthAdjustment);
}

void ZRTextStyleColor::Describe(Fields<ZRTextStyleColor>& f) {
    FIELD(m_name);
    FIELD(m_col);
}

void ZRTextStyle::Describe(Fields<ZRTextStyle>& f) {
    f.Base<DataAsset>();
    FIELD(m_styleDefs);
    FIELD(m_styleColors);
}

// A scene that is opened by itself, before the manager has been loaded, has its styles all the same.
void ZRTextStyle::OnLoaded() {
    SelectFontSet(ZRTextStylesAndFontsManager::GetFontSetFromLanguage(ZRLanguages::GetCurrentLanguage()));
}

void ZRTextStyle::SelectFontSet(EZRFontSet fontSet) {
    m_activeFontSet = fontSet;
    // Must come before the font is loaded, since the font's name is taken from the definition
    // chosen here.
    UpdateActiveStyleDef();
    if (!m_activeStyleDef) return Log::Error("the text style " + AssetPath() + " has no definition");
    m_activeFont = Assets::Load<Font>(m_activeStyleDef->m_fontName);
    if (!m_activeFont) Log::Error("Unable to load font resource: " + m_activeStyleDef->m_fontName);
}

void ZRTextStyle::UpdateActiveStyleDef() {
    const auto match = std::ranges::find(m_styleDefs, m_activeFontSet, &ZRTextStyleDef::m_fontSet);
    // The pointer leads into m_styleDefs, so it must be worked out again if that vector ever
    // changes. With definitions for Latin and Korean in this order, Japanese gets the Latin one.
    m_activeStyleDef = match != m_styleDefs.end() ? &*match : m_styleDefs.empty() ? nullptr : &m_styleDefs.front();
}

Color ZRTextStyle::GetStyleColor(int index) const {
    return index >= 0 && index < std::ssize(m_styleColors) ? m_styleColors[index].m_col : Color::White();
}

std::vector<std::string> ZRTextStyle::GetStyleColorNames() const {
    // The extra entry shifts the names by one: position 0 stands for index -1, and position 3 for
    // colour index 2.
    std::vector<std::string> names{"<Ignore>"};
    for (const ZRTextStyleColor& color : m_styleColors) names.push_back(color.m_name);
    return names;
}
