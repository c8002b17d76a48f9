/*
 * Bends a masculine singular adjective to a noun's gender and number by the rules of each
 * language, and reads the grammar tag that carries these facts. StripGrammarTag parts the tag from
 * the text; the gender that GetNounGender reads from it is the one GetAdjective expects.
 * GetAdjective picks one rule by the current language and nothing is stored, so the same word can
 * come out differently after a language change.
 */
#include "game/foundation/text/GrammarHelper.h"

#include <algorithm>

#include "engine/text/Utf8.h"
#include "game/foundation/text/GameText.h"

namespace {

using Gender = EGrammaticalGender;

constexpr std::string_view kGrammarTagStart = "$g:";

// Counts in characters, not bytes: a Cyrillic letter takes two bytes in UTF-8, so cutting by bytes
// could split one. The word must have at least `droppedCharacters` characters.
std::string WithEnding(std::string_view word, int droppedCharacters, std::string_view ending) {
    return std::string(Utf8::Prefix(word, Utf8::Length(word) - droppedCharacters)) += ending;
}

std::string ReplaceAdjectiveEnding_French(std::string_view phrase, bool plural, Gender gender) {
    // Only the first word is bent and the rest is put back unchanged; without a blank the whole
    // phrase is that word. "exceptionnel" in the feminine plural gains "le", then "s":
    // "exceptionnelles".
    const size_t blank = std::min(phrase.find(' '), phrase.size());
    std::string word(phrase.substr(0, blank));
    if (gender == Gender::Feminine && !word.ends_with('e')) word += word.ends_with("el") ? "le" : "e";
    if (plural) word += 's';
    return word += phrase.substr(blank);
}

std::string ReplaceAdjectiveEnding_Italian(std::string_view word, bool plural, Gender gender) {
    const bool masculine = gender == Gender::Masculine;
    if (!plural)
        return gender == Gender::Feminine && word.ends_with('o') ? WithEnding(word, 1, "a") : std::string(word);
    // Must come before the general case, as the "i" of the stem already serves as the ending:
    // "proprio" gives "propri" or "proprie".
    if (word.ends_with("io")) return WithEnding(word, 1, masculine ? "" : "e");
    // The feminine takes an "h" to keep the hard sound: "magico" gives "magici" but "magiche".
    if (word.ends_with("co")) return WithEnding(word, 1, masculine ? "i" : "he");
    return WithEnding(word, 1, masculine || word.ends_with('e') ? "i" : "e");
}

std::string ReplaceAdjectiveEnding_German(std::string_view word, bool plural, Gender gender) {
    return WithEnding(word, 0, plural || gender == Gender::Feminine ? "e" : gender == Gender::Masculine ? "" : "es");
}

std::string IberianSingular(std::string_view word, Gender gender) {
    return gender == Gender::Feminine && word.ends_with('o') ? WithEnding(word, 1, "a") : std::string(word);
}

std::string ReplaceAdjectiveEnding_Spanish(std::string_view masculine, bool plural, Gender gender) {
    // Gender comes first, because the plural ending depends on the result: "raro" becomes "rara",
    // then "raras". A final "z" after "o" turns into "c", so "feroz" gives "feroces".
    const std::string word = IberianSingular(masculine, gender);
    if (!plural) return word;
    if (word.ends_with("oz")) return WithEnding(word, 1, "ces");
    return word + (word.ends_with('o') || word.ends_with('e') || word.ends_with('a') ? "s" : "es");
}

std::string ReplaceAdjectiveEnding_Portuguese(std::string_view word, bool plural, Gender gender) {
    return IberianSingular(word, gender) + (plural ? "s" : "");
}

std::string ReplaceAdjectiveEnding_Russian(std::string_view word, bool plural, Gender gender, bool withCountedNoun) {
    // "золотой" gives "золотые". Other words lose one letter: "редкий" gives "редкие", or "редких"
    // beside a counted noun.
    if (plural)
        return word.ends_with("ой") ? WithEnding(word, 2, "ые") : WithEnding(word, 1, withCountedNoun ? "х" : "е");
    if (gender == Gender::Masculine) return std::string(word);
    return WithEnding(word, 2, gender == Gender::Feminine ? "ая" : word.ends_with("щий") ? "ее" : "ое");
}

}  // namespace

// The number form is chosen through the id, so a block holds separate texts for one noun, such as
// "GEM_1", "GEM_234" and "GEM_5PLUS".
std::string GrammarHelper::GetCountedNoun(std::string_view stringId, int count) {
    return GameText::Get(std::string(stringId) + (count == 1 ? "_1" : count > 4 ? "_5PLUS" : "_234"));
}

std::string GrammarHelper::GetGrammarTag(std::string_view text) {
    // In "$g:FP$Gems" the last '$' is at 6, so the three characters from 3 up to it are cut to
    // "FP". With no closing '$' the last one is the opening one at 0, which is below 3, and the
    // tag is empty.
    const size_t end = text.rfind('$');
    if (text.find(kGrammarTagStart) == text.npos || end < kGrammarTagStart.size()) return {};
    return std::string(text.substr(kGrammarTagStart.size(), end - kGrammarTagStart.size()));
}

// Text without a tag comes back whole and leaves `tag` empty. `text` must not view the string
// passed as `tag`, which is overwritten before `text` is read again.
std::string GrammarHelper::StripGrammarTag(std::string_view text, std::string& tag) {
    tag = GetGrammarTag(text);
    return std::string(text.find(kGrammarTagStart) == text.npos ? text : text.substr(text.rfind('$') + 1));
}

// M is tested first, so it wins over F; a tag with neither, also an empty one, means neuter.
EGrammaticalGender GrammarHelper::GetNounGender(std::string_view tag) {
    return tag.find('M') != tag.npos   ? Gender::Masculine
           : tag.find('F') != tag.npos ? Gender::Feminine
                                       : Gender::Neuter;
}

bool GrammarHelper::IsAfterNounFromAdjectiveString(std::string_view adjective) {
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    // The comparison is exact, so this needs the adjective as the block holds it, before
    // GetAdjective has bent it: "Rara" would count as standing after the noun.
    if (language == ZRLanguage::es_MX) return adjective != "Raro";
    return language == ZRLanguage::fr_FR || language == ZRLanguage::it_IT || language == ZRLanguage::pt_BR;
}

// A language without a rule here gets the adjective back unchanged. `withCountedNoun` matters to
// Russian alone.
std::string GrammarHelper::GetAdjective(std::string_view adjective, bool plural, Gender gender, bool withCountedNoun) {
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    if (language == ZRLanguage::fr_FR) return ReplaceAdjectiveEnding_French(adjective, plural, gender);
    if (language == ZRLanguage::it_IT) return ReplaceAdjectiveEnding_Italian(adjective, plural, gender);
    if (language == ZRLanguage::de_DE) return ReplaceAdjectiveEnding_German(adjective, plural, gender);
    if (language == ZRLanguage::es_MX) return ReplaceAdjectiveEnding_Spanish(adjective, plural, gender);
    if (language == ZRLanguage::pt_BR) return ReplaceAdjectiveEnding_Portuguese(adjective, plural, gender);
    if (language == ZRLanguage::ru_RU)
        return ReplaceAdjectiveEnding_Russian(adjective, plural, gender, withCountedNoun);
    return std::string(adjective);
}
