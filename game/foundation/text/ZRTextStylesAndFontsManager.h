#pragma once

#include "game/foundation/text/ZRLanguages.h"
#include "game/foundation/text/ZRTextStyle.h"

class SceneObject;

// The asset that lists every text style, and switches them all to the script of the current language.
class ZRTextStylesAndFontsManager : public DataAsset {
public:
    using Styles = std::vector<std::shared_ptr<ZRTextStyle>>;

    static void Describe(Fields<ZRTextStylesAndFontsManager>& f);
    void OnLoaded() override;

    static ZRTextStylesAndFontsManager* Instance();  // none until it is loaded
    static void InstantiateIfNeededAndSwitchToFont();
    void UseFontSetForCurrentLanguage(bool force);
    void SelectFontSet(EZRFontSet fontSet, bool forceTextRefresh) {
        SelectFontSet(m_AllStyles, fontSet, forceTextRefresh);
    }
    // Also lets go of every font that none of the styles uses now, and with it of its atlas.
    static void SelectFontSet(const Styles& styles, EZRFontSet fontSet, bool forceTextRefresh);

    static void ForceReapplyTextStyle();  // of all texts under active screen groups, hidden ones too
    static void ForceRestyleRecursive(const SceneObject& root);

    std::shared_ptr<ZRTextStyle> GetDefaultStyle() const { return m_AllStyles.empty() ? nullptr : m_AllStyles.front(); }
    const Styles& GetAllStyles() const { return m_AllStyles; }
    static EZRFontSet GetFontSetFromLanguage(ZRLanguage language);

    // Where a tool that bakes atlases ahead of time keeps its files. The game reads none of them.
    static constexpr std::string_view ROOT_LOC_FOLDER = "Assets/Corvanite/UI/UI Fonts";
    static std::string_view GetCharsetName(EZRFontSet fontSet);
    static std::string GetFolderNameFromFontSet(EZRFontSet fontSet);
    static bool CharsetUsesSharedAtlases(EZRFontSet fontSet);
    static std::string GetAssetPath_UsedChars(EZRFontSet fontSet);
    static std::string GetAssetPath_FontAsset(EZRFontSet charset, std::string_view font, std::string_view variant);
    static std::string GetAssetPath_Material(EZRFontSet charset, std::string_view font, std::string_view variant);
    static std::string GetAssetPath_Atlas(EZRFontSet charset, std::string_view font);
    static void CheckUsedCharacters(const Font& font, std::string_view text);  // logs those that it lacks

private:
    Styles m_AllStyles;  // the first is the default
    EZRFontSet m_currentFontSet = EZRFontSet::Latin;
};
