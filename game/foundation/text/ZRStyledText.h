#pragma once

#include "engine/text/TextLabel.h"

class ZRTextStyle;
struct ZRTextStyleDef;

// The label of every screen: its font, size, spacing and colour come from a style that follows the language.
//
//     <ZRStyledText m_textStyle="styles/Heading" m_styleColorIdx="2" text="Play" align="Center"/>
class ZRStyledText : public TextLabel {
public:
    static void Describe(Fields<ZRStyledText>& f);
    void OnCreated() override;

    const std::shared_ptr<ZRTextStyle>& TextStyle() const { return m_textStyle; }
    void SetTextStyle(std::shared_ptr<ZRTextStyle> style) { Restyle(m_textStyle, std::move(style)); }
    bool UseStyleScale() const { return m_useStyleSize; }
    void SetUseStyleScale(bool use) { Restyle(m_useStyleSize, use); }
    int StyleColorIndex() const { return m_styleColorIdx; }
    void SetStyleColorIndex(int index) { Restyle(m_styleColorIdx, index); }

    // Unforced, a definition is applied only once. Either way it chooses anew between the style's font and the
    // fallback.
    void ApplyStyle(bool force = false);
    bool HasUnsupportedCharacters(std::string_view text) const;

private:
    template <class T>
    void Restyle(T& setting, T value) {
        if (setting == value) return;
        setting = std::move(value);
        ApplyStyle(true);
    }
    void ApplyDefinition(const ZRTextStyleDef& definition);

    std::shared_ptr<ZRTextStyle> m_textStyle;
    bool m_useStyleSize = true;
    int m_styleColorIdx = -1;              // -1 keeps the label's own colour
    std::shared_ptr<Font> m_fallbackFont;  // for a text with characters that the style's font lacks

    const ZRTextStyleDef* m_currentStyleDef = nullptr;
    std::shared_ptr<Font> m_fontBehindFallback;
};

namespace SceneUtil {
// Every running styled text at or below `root` is laid out and built anew.
void ForciblyRefreshStyledTextRecursive(const SceneObject& root);
}  // namespace SceneUtil
