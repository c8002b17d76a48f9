#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/text/Font.h"
#include "engine/text/Markup.h"
#include "game/foundation/text/GameText.h"
#include "tests/support/TestWorld.h"

namespace {

using TextsById = std::map<std::string, std::string, std::less<>>;

constexpr std::string_view kBlockPrefix = "TextBlock_";

// Of all its lists. An id that stands twice in one of them fails the test.
TextsById ReadBlockFile(const std::string& path) {
    pugi::xml_document document;
    EXPECT_TRUE(document.load_string(Assets::Load<TextAsset>(path)->text.c_str())) << path << " is not XML";
    TextsById texts;
    for (const pugi::xml_node list : document.document_element().child("ZRTextBlock").children("TextList")) {
        TextsById own;
        for (const pugi::xml_node entry : list.children("Str")) {
            const char* id = entry.attribute("ID").value();
            EXPECT_TRUE(own.emplace(id, entry.attribute("Loc").value()).second)
                << path << ": " << id << " stands twice";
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
        if (path.ends_with("_en_GB")) english.merge(ReadBlockFile(path));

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
    for (const char* block : {"TextBlock_Main", "TextBlock_Codex"})
        for (const ZRLanguage language : GameText::s_supportedLanguages)
            EXPECT_TRUE(Assets::Exists<TextAsset>(fmt::format("{}_{}", block, EnumName(language))))
                << block << " in " << EnumName(language);

    for (const std::string& path : Assets::List<TextAsset>(kBlockPrefix)) {
        const std::string englishPath = ZRLanguages::GetStringWithoutLanguageExtension(path).value_or(path) + "_en_GB";
        ASSERT_TRUE(Assets::Exists<TextAsset>(englishPath)) << englishPath;
        const TextsById english = ReadBlockFile(englishPath), texts = ReadBlockFile(path);
        for (const auto& [id, text] : english)
            EXPECT_TRUE(texts.contains(id) || !text.ends_with('.')) << path << " lacks the sentence " << id;
        for (const auto& [id, text] : texts) {
            const auto original = english.find(id);
            ASSERT_NE(original, english.end()) << path << ": " << id << " is not in the English block";
            EXPECT_EQ(PlaceholdersOf(text), PlaceholdersOf(original->second)) << path << ": " << id;
            EXPECT_TRUE(Font::Default()->HasCharacters(text)) << path << ": " << id;
            for (const Markup::Character& character : Markup::Parse(text, {}))
                EXPECT_TRUE(character.sprite < 0 || Font::Default()->InlineSprite(character.sprite))
                    << path << ": " << id;
        }
    }
}
