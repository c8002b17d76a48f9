#pragma once

// Where a line may end, by the customs of each script: Latin, Cyrillic and Korean between words and after hyphens;
// Chinese and Japanese between any two characters, as long as no line begins with a closing mark or a small kana, or
// ends with an opening mark.
namespace LineBreaks {

bool IsBlank(char32_t character);  // one that separates words, and takes no room at the end of a line
bool IsAllowedBetween(char32_t before, char32_t after);

// Japanese is easier to read when a line begins with a phrase: after a mark, or where hiragana, which end most words,
// give way to another script.
bool IsHiragana(char32_t character);
bool BeginsJapanesePhrase(char32_t before, char32_t after);

}  // namespace LineBreaks
