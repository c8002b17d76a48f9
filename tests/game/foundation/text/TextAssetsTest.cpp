#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <regex>
#include <set>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/text/Font.h"
#include "engine/text/Markup.h"
#include "engine/text/Utf8.h"
#include "game/foundation/text/GameText.h"
#include "tests/support/TestWorld.h"

namespace {

using TextsById = std::map<std::string, std::string, std::less<>>;

constexpr std::string_view kBlockPrefix = "TextBlock_", kEnglish = "_en_GB";

// Names, and the sign for seconds: a translation leaves them out where it writes them as English does.
constexpr std::string_view kSameInMostLanguages[] = {"STR_GAME_TITLE",  "STR_LIVERY_LP44", "STR_LIVERY_LP47",
                                                     "STR_LIVERY_LP48", "STR_LIVERY_LP50", "STR_WEAPONRELOAD_SECS"};

// New texts, which the translations may still lack, each with the languages that do.
using NewTexts = std::map<std::string, std::vector<std::string_view>, std::less<>>;

constexpr std::string_view kNewTextsMark = " untranslated ";  // the comment after its entry

// Of all its lists. An id that stands twice in one of them fails the test.
TextsById ReadBlockFile(const std::string& path, NewTexts* newTexts = nullptr) {
    pugi::xml_document document;
    EXPECT_TRUE(
        document.load_string(Assets::Load<TextAsset>(path)->text.c_str(), pugi::parse_default | pugi::parse_comments))
        << path << " is not XML";
    TextsById texts;
    for (const pugi::xml_node list : document.document_element().child("ZRTextBlock").children("TextList")) {
        TextsById own;
        for (const pugi::xml_node entry : list.children("Str")) {
            const char* id = entry.attribute("ID").value();
            EXPECT_TRUE(own.emplace(id, entry.attribute("Loc").value()).second)
                << path << ": " << id << " stands twice";
            if (newTexts && entry.next_sibling().value() == kNewTextsMark) newTexts->try_emplace(id);
        }
        texts.merge(own);
    }
    return texts;
}

std::set<char> PlaceholdersOf(std::string_view text) {
    std::set<char> indices;
    for (size_t at = 0; at + 1 < text.size(); ++at)
        if (text[at] == '{') indices.insert(text[at + 1]);
    return indices;
}

// Beside tags and placeholders, which are the same in every language.
bool HasWords(std::string_view text) {
    const std::string shown = std::regex_replace(Markup::Strip(text), std::regex("\\{[^}]*\\}"), "");
    return std::ranges::any_of(shown, [](unsigned char letter) { return std::isalpha(letter); });
}

// Languages end a sentence with signs of their own, but none does with a letter.
bool EndsWithALetter(std::string_view text) { return !text.empty() && u_isalpha(Utf8::Decode(text).back()); }

void CompareWithEnglish(const TextsById& texts, const TextsById& english, ZRLanguage language, NewTexts& newTexts,
                        std::vector<std::string>& faults) {
    for (const auto& [id, text] : english) {
        if (texts.contains(id) || !HasWords(text) || std::ranges::count(kSameInMostLanguages, id)) continue;
        if (const auto newText = newTexts.find(id); newText != newTexts.end())
            newText->second.push_back(EnumName(language));
        else
            faults.push_back(id + " is missing");
    }
    for (const auto& [id, text] : texts) {
        const auto original = english.find(id);
        if (original == english.end()) {
            faults.push_back(id + " is not in the English block");
        } else if (PlaceholdersOf(text) != PlaceholdersOf(original->second)) {
            faults.push_back(id + " has other placeholders than the English");
        } else if (text == original->second && text.ends_with('.')) {
            faults.push_back(id + " is still English");
        } else if (original->second.ends_with('.') && EndsWithALetter(text)) {
            faults.push_back(id + " lacks its full stop");
        }
    }
}

void FindWhatCannotBeShown(const TextsById& texts, std::vector<std::string>& faults) {
    for (const auto& [id, text] : texts) {
        if (!Font::Default()->HasCharacters(text)) faults.push_back(id + " has characters that no font has");
        for (const Markup::Character& character : Markup::Parse(text, {}))
            if (character.sprite >= 0 && !Font::Default()->InlineSprite(character.sprite))
                faults.push_back(fmt::format("{} has <sprite={}>, which there is not", id, character.sprite));
    }
}

// Words like STR_OK and STRDLG_QUIT that stand right after a quote or a tag.
std::vector<std::string_view> TextIdsIn(std::string_view source) {
    std::vector<std::string_view> ids;
    for (size_t at = source.find("STR", 1); at != source.npos; at = source.find("STR", at + 1)) {
        if (source[at - 1] != '"' && source[at - 1] != '>') continue;
        size_t end = at;
        while (end < source.size() && (std::isalnum(static_cast<unsigned char>(source[end])) || source[end] == '_'))
            ++end;
        const std::string_view word = source.substr(at, end - at);
        if (word.find('_') <= std::string_view("STRDLG").size()) ids.push_back(word);
    }
    return ids;
}

// Code also builds ids from a stem: with a member's name, a number, a count form or an input method after it.
bool IsIdOrStem(const TextsById& texts, std::string_view word) {
    for (auto entry = texts.lower_bound(word); entry != texts.end() && entry->first.starts_with(word); ++entry) {
        const std::string_view rest = std::string_view(entry->first).substr(word.size());
        if (rest.empty() || word.ends_with('_') || rest == "_5PLUS" || rest[0] == '#' ||
            std::isdigit(static_cast<unsigned char>(rest[0])))
            return true;
    }
    return false;
}

}  // namespace

TEST(TextAssets, EveryIdThatCodeOrAssetsUseIsInAnEnglishBlock) {
    TestWorld world;
    TextsById english;
    for (const std::string& path : Assets::List<TextAsset>(kBlockPrefix))
        if (path.ends_with(kEnglish)) english.merge(ReadBlockFile(path));

    int uses = 0;
    for (const char* folder : {"game", "assets"}) {
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(std::filesystem::path(BuildInfo::kSourceFolder) / folder)) {
            if (!file.is_regular_file() || file.path().filename().string().starts_with(kBlockPrefix)) continue;
            const std::string source = Files::Read(file.path()).value_or("");
            for (const std::string_view id : TextIdsIn(source)) {
                ++uses;
                if (!IsIdOrStem(english, id))
                    ADD_FAILURE() << file.path().filename().string() << " uses " << id << ", which no block has";
            }
        }
    }
    EXPECT_GT(uses, 0);
}

TEST(TextAssets, TranslationsMatchTheEnglishAndCanBeShown) {
    TestWorld world;
    std::map<std::string, TextsById> englishBlocks;
    NewTexts newTexts;
    for (const std::string& path : Assets::List<TextAsset>(kBlockPrefix))
        if (path.ends_with(kEnglish))
            englishBlocks[path.substr(0, path.size() - kEnglish.size())] = ReadBlockFile(path, &newTexts);

    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        std::vector<std::string> faults;
        for (const auto& [block, english] : englishBlocks) {
            const std::string path = fmt::format("{}_{}", block, EnumName(language));
            if (!Assets::Exists<TextAsset>(path)) {
                faults.push_back(fmt::format("the file {}.xml is missing", path));
                continue;
            }
            const TextsById texts = ReadBlockFile(path);
            if (language != ZRLanguage::en_GB) CompareWithEnglish(texts, english, language, newTexts, faults);
            FindWhatCannotBeShown(texts, faults);
        }
        if (!faults.empty()) ADD_FAILURE() << EnumName(language) << ":\n" << fmt::format("{}", fmt::join(faults, "\n"));
    }
    for (const auto& [id, languages] : newTexts)
        fmt::print("{}{}\n", id,
                   languages.empty() ? " is in every language: take off its mark"
                                     : fmt::format(" is missing in {}", fmt::join(languages, ", ")));
}
