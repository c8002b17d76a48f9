/*
 * Keeps the list of supported languages and the index of the current one in state that belongs to
 * the run, and derives language ids, file names and the culture from it. Initialise fills the list
 * and chooses the start; later changes go through SetSupportedLanguage, which moves the index
 * before it reloads the texts and sets the culture. Both later steps read the current language, so
 * this order matters.
 */
#include "game/foundation/text/ZRLanguages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cassert>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/ZRText.h"

namespace {

struct LanguageState {
    std::vector<ZRLanguage> supported;
    // Stays -1 until Initialise; GetCurrentLanguage then answers en_GB instead of indexing the
    // empty list.
    int currentIndex = -1;

    int IndexOf(ZRLanguage language) const {
        const auto found = std::ranges::find(supported, language);
        return found == supported.end() ? -1 : static_cast<int>(found - supported.begin());
    }
};

// Serves two lookups: from the device's language to the game's, and the search for a language id
// in a file name. A language absent here, such as en_US, is found by neither.
constexpr std::pair<std::string_view, ZRLanguage> kLanguageDictionary[] = {
    {"en", ZRLanguage::en_GB},      {"fr", ZRLanguage::fr_FR},      {"it", ZRLanguage::it_IT},
    {"de", ZRLanguage::de_DE},      {"es", ZRLanguage::es_MX},      {"pt", ZRLanguage::pt_BR},
    {"pl", ZRLanguage::pl_PL},      {"ru", ZRLanguage::ru_RU},      {"ja", ZRLanguage::ja_JP},
    {"zh-Hans", ZRLanguage::zh_CN}, {"zh-Hant", ZRLanguage::zh_TW}, {"ko", ZRLanguage::ko_KR},
    {"tr", ZRLanguage::tr_TR},
};

// The system names a region where the script is meant.
std::string_view WrittenLanguageOf(const DeviceFacts& device) {
    if (device.language != "zh") return device.language;
    return device.region == "TW" || device.region == "HK" || device.region == "MO" ? "zh-Hant" : "zh-Hans";
}

}  // namespace

void ZRLanguages::Initialise(std::span<const ZRLanguage> supportedLanguages) {
    assert(!supportedLanguages.empty());
    LanguageState& state = PerRun<LanguageState>();
    state.supported.insert(state.supported.end(), supportedLanguages.begin(), supportedLanguages.end());
    const std::string stored = Preferences::GetString(m_prefsLanguageIDKey);
    // The list must be filled before this, as both lookups search it. With en_GB and fr_FR
    // supported, a stored "fr_FR" gives 1; an id that matches nothing becomes None, then -1, and
    // is raised to 0, the first language.
    state.currentIndex = std::max(0, state.IndexOf(stored.empty() ? systemZRLanguage() : GetLanguageFromID(stored)));
    // A text that was asked for earlier has loaded its block in English.
    if (GetCurrentLanguage() != ZRLanguage::en_GB) ZRText::ReloadAllBlocks();
    SetCulture();
}

ZRLanguage ZRLanguages::GetCurrentLanguage() {
    const LanguageState& state = PerRun<LanguageState>();
    return state.currentIndex < 0 ? ZRLanguage::en_GB : state.supported[state.currentIndex];
}

// Any part of an id matches, with case: "FR" finds fr_FR. An empty part would match the first
// language, so Initialise tests for an empty preference itself and asks the device instead.
ZRLanguage ZRLanguages::GetLanguageFromID(std::string_view partOfId) {
    for (const ZRLanguage language : PerRun<LanguageState>().supported)
        if (GetLanguageID(language).find(partOfId) != std::string_view::npos) return language;
    return ZRLanguage::None;
}

bool ZRLanguages::IsSupportedLanguage(ZRLanguage language) { return PerRun<LanguageState>().IndexOf(language) >= 0; }

// The answer may be a language the game does not support; Initialise checks it against its list.
ZRLanguage ZRLanguages::systemZRLanguage() {
    for (const auto& [deviceLanguage, language] : kLanguageDictionary)
        if (deviceLanguage == WrittenLanguageOf(Device::Facts())) return language;
    return ZRLanguage::None;
}

void ZRLanguages::SetSupportedLanguage(ZRLanguage language) {
    LanguageState& state = PerRun<LanguageState>();
    const int index = state.IndexOf(language);
    // An unsupported language leaves index, texts and culture as they were.
    if (index < 0) return Log::Error(fmt::format("the language {} is not supported", GetLanguageID(language)));
    state.currentIndex = index;
    ZRText::ReloadAllBlocks();
    SetCulture();
}

void ZRLanguages::CycleSupportedLanguage() {
    const LanguageState& state = PerRun<LanguageState>();
    // Before Initialise the list is empty, and the remainder below would divide by zero. With
    // three languages, index 2 leads to (2 + 1) % 3 = 0, back to the first.
    if (state.supported.empty()) return;
    const ZRLanguage next = state.supported[(state.currentIndex + 1) % state.supported.size()];
    Preferences::SetString(m_prefsLanguageIDKey, GetLanguageID(next));
    Preferences::Save();
    SetSupportedLanguage(next);
}

void ZRLanguages::SetCulture() {
    std::string name(GetCurrentLanguageID());
    // Culture names take a hyphen where the enum names have an underscore: "pt_BR" becomes
    // "pt-BR". The test for Turkish below relies on this having been done.
    std::ranges::replace(name, '_', '-');
    // Turkish capitalises "i" as "İ", which would spoil ids; Italian writes numbers as Turkish does.
    Culture::Set(name == "tr-TR" ? "it-IT" : name);
}

std::string ZRLanguages::GetCurrentCulture() { return Culture::DisplayName(); }

std::string ZRLanguages::GetFilenameWithLanguage(std::string_view fileName) {
    // Without a dot, rfind gives npos and min turns it into the end of the name, so "Main_"
    // becomes "Main_fr_FR". The separating underscore must come from the caller.
    return std::string(fileName).insert(std::min(fileName.rfind('.'), fileName.size()), GetCurrentLanguageID());
}

std::optional<std::string> ZRLanguages::GetStringWithoutLanguageExtension(std::string_view text) {
    for (const auto& [deviceLanguage, language] : kLanguageDictionary) {
        const size_t at = text.find(fmt::format("_{}", GetLanguageID(language)));
        if (at != text.npos) return std::string(text.substr(0, at));
    }
    return std::nullopt;
}
