#include "engine/text/LineBreaks.h"

#include <string_view>

namespace {

constexpr std::u32string_view kNeverFirst =
    U"!%),.:;?]}¢°’”‰′″℃»…‥、。〃々〉》」』】〕〗〙〜・ヽヾゝゞー！％），．：；？］｝～｡｣､･"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ";
constexpr std::u32string_view kNeverLast = U"$([{£¥‘“«〈《「『【〔〖〘＄（［｛｢￡￥";
constexpr std::u32string_view kGlue = U"\u00A0\u202F\u2060";
constexpr std::u32string_view kDashes = U"-‐–—";

bool IsAmong(std::u32string_view set, char32_t character) { return set.find(character) != set.npos; }

bool IsWrittenWithoutBlanks(char32_t c) {
    const bool hangulLetter = c >= 0x3130 && c <= 0x318F;
    return (c >= 0x2E80 && c <= 0x9FFF && !hangulLetter) || (c >= 0xF900 && c <= 0xFAFF) ||
           (c >= 0xFF00 && c <= 0xFF9F) || (c >= 0x20000 && c <= 0x3FFFF);
}

}  // namespace

bool LineBreaks::IsBlank(char32_t character) {
    return character == ' ' || character == '\t' || character == '\r' || character == 0x200B || character == 0x3000;
}

bool LineBreaks::IsAllowedBetween(char32_t before, char32_t after) {
    if (IsBlank(after)) return false;
    // French sets a blank before these marks and inside its quotes, several languages before a percent sign, and
    // Russian before a dash, which may end a line but not begin one.
    if (IsBlank(before)) return !IsAmong(U"!?:;»%—", after);
    if (IsWrittenWithoutBlanks(before) || IsWrittenWithoutBlanks(after))
        return !IsAmong(kNeverFirst, after) && !IsAmong(kNeverLast, before) && !IsAmong(kGlue, before) &&
               !IsAmong(kGlue, after);
    // A minus sign stays with its number.
    return IsAmong(kDashes, before) && after >= 'A' && !IsAmong(kDashes, after) && !IsAmong(kGlue, after);
}

bool LineBreaks::IsHiragana(char32_t character) { return character >= 0x3041 && character <= 0x309F; }

bool LineBreaks::BeginsJapanesePhrase(char32_t before, char32_t after) {
    if (IsBlank(before) || IsAmong(U"、。！？…」』）", before)) return true;
    return IsHiragana(before) && !IsHiragana(after);
}
