#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

// The members' names are the language ids in file names and in the stored preference.
enum class ZRLanguage {
    None,
    en_GB,
    fr_FR,
    it_IT,
    de_DE,
    es_ES,
    pt_PT,
    pl_PL,
    ru_RU,
    ja_JP,
    zh_CN,
    zh_TW,
    ko_KR,
    en_US,
    pt_BR,
    es_MX,
    fr_CA,
    tr_TR,
};
ENUM_NAMES(ZRLanguage, None, en_GB, fr_FR, it_IT, de_DE, es_ES, pt_PT, pl_PL, ru_RU, ja_JP, zh_CN, zh_TW, ko_KR, en_US,
           pt_BR, es_MX, fr_CA, tr_TR);

// Which language the game speaks. A change reloads the text blocks and sets the Culture; texts that are already shown
// follow with GameText::RefreshAllTextInScene.
class ZRLanguages {
public:
    static constexpr std::string_view m_prefsLanguageIDKey = "SA_Current_Language";

    // Starts in the stored language, or without one in the device's; in the first when that is not supported.
    static void Initialise(std::span<const ZRLanguage> supportedLanguages);

    static ZRLanguage GetCurrentLanguage();  // en_GB until initialised
    static std::string_view GetCurrentLanguageID() { return GetLanguageID(GetCurrentLanguage()); }
    static std::string_view GetLanguageID(ZRLanguage language) { return EnumName(language); }
    static ZRLanguage GetLanguageFromID(std::string_view partOfId);  // the first supported one, or None
    static bool IsSupportedLanguage(ZRLanguage language);
    static ZRLanguage systemZRLanguage();  // the device's; None for one that we do not know

    static void SetSupportedLanguage(ZRLanguage language);  // for this run only
    static void CycleSupportedLanguage();                   // to the next, and stores the choice

    static void SetCulture();
    static std::string GetCurrentCulture();  // "French (France)"
    static std::string_view GetDeviceCountryString() { return "GB"; }

    static std::string GetFilenameWithLanguage(std::string_view fileName);  // "a.txt" gives "afr_FR.txt"
    // "Main_fr_FR.xml" gives "Main"; none when it names no language.
    static std::optional<std::string> GetStringWithoutLanguageExtension(std::string_view text);
};
