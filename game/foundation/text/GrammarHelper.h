#pragma once

#include <string>
#include <string_view>

enum class EGrammaticalGender { Neuter, Masculine, Feminine };

// Lets a translated sentence agree with a count and a gender. A text may begin with a tag such as "$g:FP$": M
// masculine, F feminine, P plural, A adjective, 2 stands after its noun. The blocks hold adjectives in the masculine
// singular.
class GrammarHelper {
public:
    static std::string GetCountedNoun(std::string_view stringId, int count);  // the id with "_1", "_234" or "_5PLUS"

    static std::string GetGrammarTag(std::string_view text);
    static std::string StripGrammarTag(std::string_view text, std::string& tag);

    static EGrammaticalGender GetNounGender(std::string_view tag);
    static bool IsNounPlural(std::string_view tag) { return tag.find('P') != tag.npos; }
    static bool IsAdjective(std::string_view tag) { return tag.find('A') != tag.npos; }
    static bool IsAfterNoun(std::string_view tag) { return tag.find('2') != tag.npos; }

    // Both by the current language.
    static bool IsAfterNounFromAdjectiveString(std::string_view adjective);
    static std::string GetAdjective(std::string_view adjective, bool plural, EGrammaticalGender gender,
                                    bool withCountedNoun);
};
