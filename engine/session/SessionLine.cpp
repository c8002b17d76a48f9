/*
 * Splits a line into words and fits the words to a pattern, which yields the values for its
 * placeholders. Splitting notes which words were quoted, and matching relies on that to tell text
 * from numbers and from a line's own words. The arguments hold copies, so they outlive the words
 * they were matched from. An open quote or a pattern that does not fit gives an empty optional,
 * not an exception.
 */
#include "engine/session/SessionLine.h"

#include <cctype>

#include "engine/core/Strings.h"
#include "engine/data/Values.h"

namespace {

// From behind the opening quote; leaves `rest` behind the closing one.
std::optional<std::string> TakeQuoted(std::string_view& rest) {
    std::string text;
    for (size_t i = 0; i < rest.size(); ++i) {
        if (rest[i] == '"') {
            rest.remove_prefix(i + 1);
            return text;
        }
        // A backslash as the very last character has nothing to escape and stands for itself; the
        // quote is then open anyway.
        const bool escaped = rest[i] == '\\' && i + 1 < rest.size();
        if (escaped) ++i;
        // After a backslash, n becomes a line break and any other character is taken as it is,
        // which covers \" and \\.
        text += escaped && rest[i] == 'n' ? '\n' : rest[i];
    }
    return std::nullopt;
}

}  // namespace

std::optional<float> SessionWord::Number() const {
    float number = 0;
    if (quoted || !ParseValue(text, number)) return std::nullopt;
    return number;
}

std::optional<std::vector<SessionWord>> SplitSessionLine(std::string_view line) {
    std::vector<SessionWord> words;
    // Trimmed again in each round, since both branches leave the blanks behind their word.
    for (line = Strings::Trim(line); !line.empty() && line.front() != '#'; line = Strings::Trim(line)) {
        if (line.front() != '"') {
            // Runs to the next blank or the end, so a quote in the middle of a word is an ordinary
            // character.
            words.push_back({std::string(line.substr(0, line.find_first_of(" \t")))});
            line.remove_prefix(words.back().text.size());
            continue;
        }
        line.remove_prefix(1);
        std::optional<std::string> text = TakeQuoted(line);
        if (!text) return std::nullopt;
        words.push_back({std::move(*text), true});
    }
    return words;
}

std::optional<SessionArguments> SessionArguments::Match(std::string_view pattern, std::span<const SessionWord> words) {
    SessionArguments arguments;
    for (std::string_view part : Strings::Words(pattern)) {
        const bool mayBeLeftOut = part.front() == '[';
        // Only the first part without a word is looked at, which is why parts in brackets must
        // come last.
        if (words.empty()) return mayBeLeftOut ? std::optional(arguments) : std::nullopt;

        const SessionWord& word = words.front();
        words = words.subspan(1);
        const char kind = part[mayBeLeftOut ? 1 : 0];
        if (std::islower(static_cast<unsigned char>(kind))) {
            if (word.quoted || word.text != part) return std::nullopt;
            ++arguments.m_ownWords;
        } else if (kind == '@' && word.Number()) {
            // Two numbers make one value, so later indexes do not shift: for "hold @TARGET
            // [#SECONDS]", "hold 100 200 2" gives the point (100, 200) at 0 and 2 at 1. A single
            // number fits nothing; an object named 7 has to be quoted.
            if (words.empty() || !words.front().Number()) return std::nullopt;
            arguments.m_values.push_back({word, {.pixels = {*word.Number(), *words.front().Number()}}});
            words = words.subspan(1);
        } else {
            if (kind == '#' && !word.Number()) return std::nullopt;
            if (kind == '@' && word.text.empty()) return std::nullopt;
            arguments.m_values.push_back({word, {.target = word.text}});
        }
    }
    return words.empty() ? std::optional(arguments) : std::nullopt;
}

float SessionArguments::Number(size_t index, float whenLeftOut) const {
    // value() throws if the word is no number. Match has ruled that out for # placeholders, but
    // not for the others.
    return Has(index) ? Word(index).Number().value() : whenLeftOut;
}

int SessionArguments::Int(size_t index, int whenLeftOut) const {
    if (!Has(index)) return whenLeftOut;
    // As a float, 16777217 would become 16777216. Text that is not whole, such as 2.6, is rounded
    // to 3.
    int whole = 0;  // a float would round a patrol's seed
    return ParseValue(Text(index), whole) ? whole : Math::RoundToInt(Number(index));
}
