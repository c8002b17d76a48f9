#include "engine/core/Strings.h"

#include "engine/core/EnumNames.h"

std::string_view Strings::Trim(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n";
    const size_t first = text.find_first_not_of(kBlanks);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

std::vector<std::string_view> Strings::Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::vector<std::string_view> Strings::Words(std::string_view text, std::string_view separators) {
    std::vector<std::string_view> words;
    for (size_t begin = text.find_first_not_of(separators); begin != text.npos;) {
        const size_t end = text.find_first_of(separators, begin);
        words.push_back(text.substr(begin, end - begin));
        begin = text.find_first_not_of(separators, end);
    }
    return words;
}

std::vector<std::string_view> detail::SplitMemberNames(std::string_view list) { return Strings::Words(list, ", "); }
