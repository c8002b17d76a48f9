#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/math/Color.h"

class Font;

enum class EZRFontSet { Latin, Cyrillic, Chinese_Simplified, Chinese_Traditional, Japanese, Korean };
ENUM_NAMES(EZRFontSet, Latin, Cyrillic, Chinese_Simplified, Chinese_Traditional, Japanese, Korean);

struct ZRTextStyleDef {
    static void Describe(Fields<ZRTextStyleDef>& f);

    EZRFontSet m_fontSet = EZRFontSet::Latin;
    std::string m_fontName;
    float m_size = 0;                   // 0 keeps each text's own
    float m_charSpacing = 0;            // hundredths of an em
    float m_numberWidthAdjustment = 0;  // likewise
};

struct ZRTextStyleColor {
    static void Describe(Fields<ZRTextStyleColor>& f);

    std::string m_name;
    Color m_col = Color::White();
};

// How one kind of text looks in each script, and the colours that it may pick from.
class ZRTextStyle : public DataAsset {
public:
    static void Describe(Fields<ZRTextStyle>& f);
    void OnLoaded() override;

    void SelectFontSet(EZRFontSet fontSet);  // one without a definition takes the first
    const std::shared_ptr<Font>& GetActiveFont() const { return m_activeFont; }  // none when it cannot be loaded
    const std::shared_ptr<Font>& GetActiveFontSet() const { return m_activeFont; }
    const ZRTextStyleDef* GetActiveStyleDef() const { return m_activeStyleDef; }

    Color GetStyleColor(int index) const;                 // white for one that it does not have
    std::vector<std::string> GetStyleColorNames() const;  // "<Ignore>" first, for the index -1

private:
    void UpdateActiveStyleDef();

    std::vector<ZRTextStyleDef> m_styleDefs;
    std::vector<ZRTextStyleColor> m_styleColors;

    EZRFontSet m_activeFontSet = EZRFontSet::Latin;
    const ZRTextStyleDef* m_activeStyleDef = nullptr;
    std::shared_ptr<Font> m_activeFont;
};
