#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/Invariant.h"

// What can stand for a placeholder. A text is only lent.
struct TextArgument {
    TextArgument(std::integral auto number) : value(static_cast<int64_t>(number)) {}
    TextArgument(bool flag) : value(Invariant::FormatBool(flag)) {}
    TextArgument(float number) : value(number) {}
    TextArgument(double number) : value(number) {}
    TextArgument(std::string_view text) : value(text) {}
    TextArgument(const std::string& text) : value(std::string_view(text)) {}
    TextArgument(const char* text) : value(std::string_view(text)) {}
    TextArgument(DateTime moment) : value(moment) {}

    std::variant<int64_t, float, double, std::string_view, DateTime> value;
};

// Numbers, dates and capitals as the player's language writes them. Not for files or servers: see Invariant.
//
// A placeholder is {0} or {0:form}; {{ and }} are the braces themselves. The forms, as they come out in English:
//     n0 n1 n2   1,234.5      p1   12.5% (of 0.125)     0 0.0 0.00   1234.5      cEUR   €1,234.50
//     D2 D6      07           X X2   0F                 d   01/06/2026      g   01/06/2026, 12:30
// One that is malformed, or has no value, stays as it stands. What is filled in is never read as a placeholder, so a
// name that a player typed is safe as a value (through Markup::Escape where tags are on), but never as the format.
class Culture {
public:
    static void Set(std::string_view name);  // "fr-FR"; "en-GB" at first
    static const std::string& Name();
    static std::string DisplayName();  // in English

    template <class... Values>
    static std::string Format(std::string_view format, const Values&... values) {
        return Fill(format, std::initializer_list<TextArgument>{values...});
    }
    static std::string Fill(std::string_view format, std::span<const TextArgument> values);
    static std::string ToString(const TextArgument& value, std::string_view form = {});  // ToString(1234, "n0")

    static const std::string& DecimalSeparator();
    static std::string ToUpper(std::string_view text);  // tags are left alone
    static std::string ToLower(std::string_view text);
};
