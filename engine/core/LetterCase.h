#pragma once

#include <string>

// For names and ids: only A to Z change.
inline std::string LowerCase(std::string text) {
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    return text;
}
