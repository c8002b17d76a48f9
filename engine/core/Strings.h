#pragma once

#include <string_view>
#include <vector>

// Small work on texts. The results are views into the argument.
namespace Strings {

std::string_view Trim(std::string_view text);

// The pieces between separators, empty ones included.
std::vector<std::string_view> Split(std::string_view text, char separator);

// The pieces between runs of any of the separators; none is empty.
std::vector<std::string_view> Words(std::string_view text, std::string_view separators = " \t\r\n");

// For unordered containers with std::string keys that are asked with views (beside std::equal_to<>).
struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

}  // namespace Strings
