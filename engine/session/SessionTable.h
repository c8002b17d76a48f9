#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/session/SessionLine.h"

class Session;

// What a check found.
struct Finding {
    bool holds = false;
    std::string seen;  // what is there, for when that is not what the line asked for: "the screen is Shop"
};

// The lines that sessions may have. The game adds its own at start-up, beside its classes:
//
//     SessionTable::AddAction("give gold #AMOUNT", [](Session&, const SessionArguments& a) { Give(a.Int(0)); });
//     SessionTable::AddCheck("screen NAME", [](Session&, const SessionArguments& a) {
//         return Finding{CurrentScreen() == a.Text(0), "the screen is " + CurrentScreen()};
//     });
//
// A check serves four lines: expect …, expect no …, wait … and wait no …. SessionArguments explains the patterns.
// Lines stay for the life of the program; adding a pattern again replaces it.
class SessionTable {
public:
    using Action = std::function<void(Session&, const SessionArguments&)>;
    using Check = std::function<Finding(Session&, const SessionArguments&)>;

    static void AddAction(std::string pattern, Action action);
    static void AddCheck(std::string pattern, Check check);

    // The line, ready to be played; empty when no pattern fits.
    static std::function<void(Session&)> Bind(std::span<const SessionWord> words);
    // For actions that are made of others.
    static void Play(Session& session, std::string_view line);
    static std::vector<std::string> LinesBeginningWith(const std::string& word);
    static bool IsCheck(std::span<const SessionWord> words);  // one that lacks its "expect" or "wait"
};

// The engine's own lines.
void RegisterPlayLines();
void RegisterInputLines();
