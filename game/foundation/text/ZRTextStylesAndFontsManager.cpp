/*
 * Switches text styles to the font set of the current language and releases the fonts that drop
 * out of use. Loading the asset binds it as the instance of the run and makes the first switch;
 * UseFontSetForCurrentLanguage makes the later ones. Both end in the static SelectFontSet, which
 * also takes style lists held elsewhere. The remaining functions build the paths of baked font
 * files and log the characters that a font lacks.
 */
#include "game/foundation/text/ZRTextStylesAndFontsManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/text/Font.h"
#include "engine/text/Utf8.h"
#include "game/foundation/text/ZRStyledText.h"
#include "game/ui/screens/ZRUIScreenGroup.h"

namespace {

constexpr std::string_view kStylesAsset = "ZRTextStylesAndFontsManager";

// A shared pointer, so the manager stays alive for as long as it is bound here.
struct LoadedStyles {
    std::shared_ptr<ZRTextStylesAndFontsManager> manager;
};

struct CharsetNames {
    std::string_view folder, usedCharacters;
};

// The rows follow the order of EZRFontSet, so a new font set needs its row at the same position.
// Chinese_Traditional has the value 3 and gets "ChineseT" and "chineseT".
CharsetNames NamesOfCharset(EZRFontSet fontSet) {
    constexpr CharsetNames kNames[] = {{"Latin", "latin"},       {"Russian", "russian"},   {"ChineseS", "chineseS"},
                                       {"ChineseT", "chineseT"}, {"Japanese", "japanese"}, {"Korean", "korean"}};
    const auto index = static_cast<size_t>(fontSet);
    // A negative value turns into a huge index in the cast, so this one test catches both ends.
    return index < std::size(kNames) ? kNames[index] : CharsetNames{"Unknown", "no_used_chars"};
}

}  // namespace

void ZRTextStylesAndFontsManager::Describe(Fields<ZRTextStylesAndFontsManager>& f) {
    f.Base<DataAsset>();
    FIELD(m_AllStyles);
}

void ZRTextStylesAndFontsManager::OnLoaded() {
    // Asks for the asset at its own path, because the instance needs a shared pointer and a plain
    // this carries no ownership.
    PerRun<LoadedStyles>().manager = Assets::Load<ZRTextStylesAndFontsManager>(AssetPath());
    // Forced, because m_currentFontSet starts as Latin: for a language in Latin script an unforced
    // call would return early, with no text restyled and no font released.
    UseFontSetForCurrentLanguage(true);
}

ZRTextStylesAndFontsManager* ZRTextStylesAndFontsManager::Instance() { return PerRun<LoadedStyles>().manager.get(); }

void ZRTextStylesAndFontsManager::InstantiateIfNeededAndSwitchToFont() {
    Assets::Load<ZRTextStylesAndFontsManager>(kStylesAsset);  // becomes the instance when it is new
    if (!Instance()) return Log::Error(fmt::format("the asset {} is missing", kStylesAsset));
    // Serves the asset that had been loaded before; force repeats the switch even when the font
    // set is the same.
    Instance()->UseFontSetForCurrentLanguage(true);
}

void ZRTextStylesAndFontsManager::UseFontSetForCurrentLanguage(bool force) {
    const EZRFontSet fontSet = GetFontSetFromLanguage(ZRLanguages::GetCurrentLanguage());
    if (fontSet == m_currentFontSet && !force) return;
    m_currentFontSet = fontSet;
    SelectFontSet(fontSet, true);
}

void ZRTextStylesAndFontsManager::SelectFontSet(const Styles& styles, EZRFontSet fontSet, bool forceTextRefresh) {
    // Holds paths and not pointers, because the fonts are listed and released by path below.
    std::set<std::string> fontsInUse;
    for (const auto& style : styles) {
        if (!style) continue;
        style->SelectFontSet(fontSet);
        if (style->GetActiveFont()) fontsInUse.insert(style->GetActiveFont()->AssetPath());
    }
    // Comes after all styles have their new fonts and before the old ones are released, so that
    // texts move over while both are still there.
    if (forceTextRefresh) ForceReapplyTextStyle();
    for (const std::string& path : Assets::List<Font>())
        if (!fontsInUse.contains(path)) Assets::Release(path);
}

void ZRTextStylesAndFontsManager::ForceReapplyTextStyle() {
    for (const ZRUIScreenGroup* group : Scenes::FindAll<ZRUIScreenGroup>()) ForceRestyleRecursive(group->Object());
}

void ZRTextStylesAndFontsManager::ForceRestyleRecursive(const SceneObject& root) {
    for (ZRStyledText* text : root.GetAllBelow<ZRStyledText>(Hidden::Include)) text->ApplyStyle(true);
}

// Any language not named here gets Latin, ZRLanguage::None included, so a new language in another
// script needs its own line.
EZRFontSet ZRTextStylesAndFontsManager::GetFontSetFromLanguage(ZRLanguage language) {
    if (language == ZRLanguage::ru_RU) return EZRFontSet::Cyrillic;
    if (language == ZRLanguage::ja_JP) return EZRFontSet::Japanese;
    if (language == ZRLanguage::zh_CN) return EZRFontSet::Chinese_Simplified;
    if (language == ZRLanguage::zh_TW) return EZRFontSet::Chinese_Traditional;
    if (language == ZRLanguage::ko_KR) return EZRFontSet::Korean;
    return EZRFontSet::Latin;
}

std::string_view ZRTextStylesAndFontsManager::GetCharsetName(EZRFontSet fontSet) {
    return NamesOfCharset(fontSet).folder;
}

std::string ZRTextStylesAndFontsManager::GetFolderNameFromFontSet(EZRFontSet fontSet) {
    return fmt::format("{}/{}", ROOT_LOC_FOLDER, GetCharsetName(fontSet));
}

bool ZRTextStylesAndFontsManager::CharsetUsesSharedAtlases(EZRFontSet fontSet) {
    // Relies on the order of the enum, where the four sets from Chinese_Simplified to Korean stand
    // together. A set inserted between them would count as shared too.
    return fontSet >= EZRFontSet::Chinese_Simplified && fontSet <= EZRFontSet::Korean;
}

// Takes the second name of the row: Chinese_Simplified gives used_characters_chineseS.txt,
// directly under the root folder.
std::string ZRTextStylesAndFontsManager::GetAssetPath_UsedChars(EZRFontSet fontSet) {
    return fmt::format("{}/used_characters_{}.txt", ROOT_LOC_FOLDER, NamesOfCharset(fontSet).usedCharacters);
}

// Cyrillic with the font "Body" and the variant "Bold" gives
// Russian/Body/Resources/Body_Russian_Bold.asset below the root folder.
std::string ZRTextStylesAndFontsManager::GetAssetPath_FontAsset(EZRFontSet charset, std::string_view font,
                                                                std::string_view variant) {
    return fmt::format("{0}/{1}/Resources/{1}_{2}_{3}.asset", GetFolderNameFromFontSet(charset), font,
                       GetCharsetName(charset), variant);
}

std::string ZRTextStylesAndFontsManager::GetAssetPath_Material(EZRFontSet charset, std::string_view font,
                                                               std::string_view variant) {
    return fmt::format("{0}/{1}/{1}_{2}_{3}_Material.asset", GetFolderNameFromFontSet(charset), font,
                       GetCharsetName(charset), variant);
}

std::string ZRTextStylesAndFontsManager::GetAssetPath_Atlas(EZRFontSet charset, std::string_view font) {
    const std::string folder = GetFolderNameFromFontSet(charset);
    // Sets that share have one atlas beside the font folders, as in Japanese/Japanese_Atlas.asset.
    // The others have one for each font, as in Latin/Body/Body_Latin_Atlas.asset.
    if (CharsetUsesSharedAtlases(charset)) return fmt::format("{}/{}_Atlas.asset", folder, GetCharsetName(charset));
    return fmt::format("{0}/{1}/{1}_{2}_Atlas.asset", folder, font, GetCharsetName(charset));
}

void ZRTextStylesAndFontsManager::CheckUsedCharacters(const Font& font, std::string_view text) {
    Log::Info("Check font: " + font.AssetName());
    std::set<char32_t> seen;
    for (const char32_t character : Utf8::Decode(text)) {
        // The insert runs first, so that a character is remembered whether the font has it or not:
        // "ABBA" is looked up twice, not four times.
        if (!seen.insert(character).second || font.HasCharacter(character)) continue;
        Log::Info(fmt::format("Missing char from font: {} {}", static_cast<uint32_t>(character),
                              Utf8::Encode({&character, 1})));
    }
}
