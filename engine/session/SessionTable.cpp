/*
 * Maps patterns to functions and turns the words of a line into something that can be played.
 * Actions and checks have separate tables, shared by the whole process, and these must be filled
 * before a line is bound. Bind looks for an action first and otherwise takes the line as a check
 * behind "wait" or "expect". What it returns owns copies of its function and arguments, so it may
 * be played later, and more than once.
 */
#include "engine/session/SessionTable.h"

#include <fmt/format.h>

#include <map>

#include "engine/session/Session.h"

namespace {

constexpr float kUsualPatience = 30;  // seconds that "wait" gives a check

template <class Function>
using ByPattern = std::map<std::string, Function>;

template <class Function>
ByPattern<Function>& PatternsOf() {
    // One table for each function type, made at its first use, so it exists however early a
    // pattern is added.
    static ByPattern<Function> patterns;
    return patterns;
}

template <class Function>
struct Fit {
    Function function;
    SessionArguments arguments;
};

template <class Function>
std::optional<Fit<Function>> BestFit(std::span<const SessionWord> words) {
    std::optional<Fit<Function>> best;
    for (const auto& [pattern, function] : PatternsOf<Function>()) {
        const auto arguments = SessionArguments::Match(pattern, words);
        // Only a pattern with more words of its own replaces the best so far. In a tie the first
        // in alphabetical order stays, as the map is sorted.
        if (arguments && (!best || arguments->OwnWordCount() > best->arguments.OwnWordCount()))
            best = {function, *arguments};
    }
    return best;
}

// Removes the word from the front if it is there unquoted, and otherwise leaves the words
// untouched.
bool TakeWord(std::span<const SessionWord>& words, std::string_view text) {
    if (words.empty() || words.front().quoted || words.front().text != text) return false;
    words = words.subspan(1);
    return true;
}

float TakePatience(std::span<const SessionWord>& words) {
    // Needs more than two words, so that something is left to check. From "text Play within 5" it
    // takes the last two and gives 5.
    const auto within = words.size() > 2 ? SessionArguments::Match("within #SECONDS", words.last(2)) : std::nullopt;
    if (!within) return kUsualPatience;
    words = words.first(words.size() - 2);
    return within->Number(0);
}

// Takes the words off in a fixed order: "wait" or "expect", then "no", then a closing "within".
// The last is read just for "wait"; behind "expect" it stays among the words and no check fits.
std::function<void(Session&)> BindCheck(std::span<const SessionWord> words) {
    const bool waits = TakeWord(words, "wait");
    if (!waits && !TakeWord(words, "expect")) return {};
    const bool wanted = !TakeWord(words, "no");
    const float patience = waits ? TakePatience(words) : 0;
    const auto check = BestFit<SessionTable::Check>(words);
    if (!check) return {};

    return [=](Session& session) {
        // Overwritten each time the check is asked, so a message tells what was there at the end
        // of the wait, not at its start.
        Finding finding;
        const auto isAsWanted = [&] {
            finding = check->function(session, check->arguments);
            return finding.holds == wanted;
        };
        if (session.PlayUntil(isAsWanted, patience)) return;
        session.Fail(waits ? fmt::format("after {} s, {}", patience, finding.seen) : finding.seen);
    };
}

}  // namespace

void SessionTable::AddAction(std::string pattern, Action action) {
    PatternsOf<Action>()[std::move(pattern)] = std::move(action);
}

void SessionTable::AddCheck(std::string pattern, Check check) {
    PatternsOf<Check>()[std::move(pattern)] = std::move(check);
}

std::function<void(Session&)> SessionTable::Bind(std::span<const SessionWord> words) {
    const auto action = BestFit<Action>(words);
    // Actions come first so that "wait 3" lets time pass, while "wait text Play" fits no action
    // and goes on as a check.
    if (!action) return BindCheck(words);
    return [action](Session& session) { action->function(session, action->arguments); };
}

void SessionTable::Play(Session& session, std::string_view line) {
    const auto words = SplitSessionLine(line);
    const auto play = words ? Bind(*words) : nullptr;
    if (!play) session.Fail(fmt::format("there is no line \"{}\"", line));
    try {
        play(session);
    } catch (const Session::Failure& failed) {
        // The failure is thrown anew with this line in front, so that a message from the line that
        // called Play also shows which inner line failed.
        session.Fail(fmt::format("{}: {}", line, failed.why));
    }
}

std::vector<std::string> SessionTable::LinesBeginningWith(const std::string& word) {
    std::vector<std::string> lines;
    // Compares the beginning as text, not as a whole word, so an unfinished "s" lists "scene",
    // "set" and "size" among others.
    for (const auto& [pattern, action] : PatternsOf<Action>())
        if (pattern.starts_with(word)) lines.push_back(pattern);
    if (word == "expect" || word == "wait")
        for (const auto& [pattern, check] : PatternsOf<Check>()) lines.push_back(word + " [no] " + pattern);
    return lines;
}

// Expects the words without "wait" or "expect", since it serves to notice that these were
// forgotten.
bool SessionTable::IsCheck(std::span<const SessionWord> words) { return BestFit<Check>(words).has_value(); }
