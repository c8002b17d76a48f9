#pragma once

#include <string>
#include <string_view>

// Every text in the game is UTF-8. Places in a text are byte offsets; counts are of characters.
namespace Utf8 {

inline constexpr char32_t kReplacement = 0xFFFD;

// The character at `offset`, which moves past it. A byte that begins no valid character reads as kReplacement.
char32_t Next(std::string_view text, size_t& offset);
void Append(std::string& text, char32_t character);

std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);
int Length(std::string_view text);
std::string_view Prefix(std::string_view text, int characters);  // all of it when it has fewer

}  // namespace Utf8
