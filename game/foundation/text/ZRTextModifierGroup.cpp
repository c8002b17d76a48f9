/*
 * Picks a font and a size multiplier by language from a list. The index of the matching entry is
 * cached, so a language change takes effect only after UpdateSettingIndex has run again.
 * RefreshAll does that for the groups found in the scenes.
 */
#include "game/foundation/text/ZRTextModifierGroup.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/text/Font.h"

void ZRTextModifier::Describe(Fields<ZRTextModifier>& f) {
    FIELD(m_font);
    FIELD(m_sizeMultiplier);
    FIELD(m_language);
}

void ZRTextModifierGroup::Describe(Fields<ZRTextModifierGroup>& f) {
    f.Base<Component>();
    FIELD(m_fontList);
}

void ZRTextModifierGroup::UpdateSettingIndex() {
    const auto match = std::ranges::find(m_fontList, ZRLanguages::GetCurrentLanguage(), &ZRTextModifier::m_language);
    m_fontIndexForCurrentLanguage = match == m_fontList.end() ? 0 : static_cast<int>(match - m_fontList.begin());
}

std::shared_ptr<Font> ZRTextModifierGroup::GetCurrentLanguageFont(float& sizeMultiplier) {
    // -1 means that no lookup has been made yet, as when a font is asked for before OnCreated.
    if (m_fontIndexForCurrentLanguage < 0) UpdateSettingIndex();
    // An empty list also has the index 0, so it must be tested before indexing.
    const ZRTextModifier entry = m_fontList.empty() ? ZRTextModifier() : m_fontList[m_fontIndexForCurrentLanguage];
    sizeMultiplier = entry.m_sizeMultiplier;
    return entry.m_font;
}

void ZRTextModifierGroup::RefreshAll() {
    for (ZRTextModifierGroup* group : Scenes::FindAll<ZRTextModifierGroup>()) group->UpdateSettingIndex();
}
