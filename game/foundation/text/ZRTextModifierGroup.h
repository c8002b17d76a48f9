#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/text/ZRLanguages.h"

class Font;

struct ZRTextModifier {
    static void Describe(Fields<ZRTextModifier>& f);

    std::shared_ptr<Font> m_font;
    float m_sizeMultiplier = 1;
    ZRLanguage m_language = ZRLanguage::None;
};

// Fonts by language, for texts that have no style. The first entry serves the languages that have none.
class ZRTextModifierGroup : public Component {
public:
    static void Describe(Fields<ZRTextModifierGroup>& f);
    void OnCreated() override { UpdateSettingIndex(); }

    void UpdateSettingIndex();
    std::shared_ptr<Font> GetCurrentLanguageFont(float& sizeMultiplier);  // none, and 1, when the list is empty
    static void RefreshAll();                                             // on active objects

private:
    std::vector<ZRTextModifier> m_fontList;
    int m_fontIndexForCurrentLanguage = -1;
};
