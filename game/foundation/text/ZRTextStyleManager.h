#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/text/ZRTextStylesAndFontsManager.h"

// The font-set switch for a list of styles that a scene holds. The game's own are in ZRTextStylesAndFontsManager.
class ZRTextStyleManager : public Component {
public:
    static void Describe(Fields<ZRTextStyleManager>& f);
    void OnLoaded() override { s_instance = this; }

    void SelectFontSet(EZRFontSet fontSet, bool forceTextRefresh) {
        ZRTextStylesAndFontsManager::SelectFontSet(m_AllStyles, fontSet, forceTextRefresh);
    }

    static inline Ref<ZRTextStyleManager> s_instance;

private:
    ZRTextStylesAndFontsManager::Styles m_AllStyles;
};
