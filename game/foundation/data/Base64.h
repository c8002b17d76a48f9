#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as text, in the standard alphabet with "=" padding (RFC 4648).
namespace Base64 {

std::string Encode(std::string_view bytes);                // one line
std::optional<std::string> Decode(std::string_view text);  // white space is passed over

}  // namespace Base64
