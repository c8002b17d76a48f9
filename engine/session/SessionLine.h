#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

// One word of a session's line. A quoted one is never a number, nor one of a line's own words.
struct SessionWord {
    std::string text;
    bool quoted = false;

    std::optional<float> Number() const;
};

// Up to a "#" that begins a word. Inside quotes, \" \\ and \n stand for what they do in C++. None: a quote is left
// open.
std::optional<std::vector<SessionWord>> SplitSessionLine(std::string_view line);

// A place on the screen as a line gives it: an object's name or a shown text, or else pixels from the top left.
struct SessionPoint {
    std::string target;
    Vec2 pixels;
};

// What a line has where its pattern has a placeholder, counted from 0.
//
// In a pattern, words in lower case stand for themselves. NAME is any word, #NAME a number, and @NAME a SessionPoint.
// Placeholders in brackets may be left out at the end: "hold @TARGET [#SECONDS]".
class SessionArguments {
public:
    static std::optional<SessionArguments> Match(std::string_view pattern, std::span<const SessionWord> words);

    bool Has(size_t index) const { return index < m_values.size(); }
    const SessionWord& Word(size_t index) const { return m_values.at(index).word; }
    const std::string& Text(size_t index) const { return Word(index).text; }
    float Number(size_t index, float whenLeftOut = 0) const;
    int Int(size_t index, int whenLeftOut = 0) const;
    const SessionPoint& Point(size_t index) const { return m_values.at(index).point; }

    int OwnWordCount() const { return m_ownWords; }  // of two patterns that fit, the one with more holds

private:
    struct Value {
        SessionWord word;
        SessionPoint point;
    };

    std::vector<Value> m_values;
    int m_ownWords = 0;
};
