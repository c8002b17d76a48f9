/*
 * Spoils good files for tests of the code that reads them, either byte by byte or with some regard
 * for XML. The caller's generator makes all the choices, so the same text and generator state give
 * the same damage.
 */
#pragma once

#include <algorithm>
#include <random>
#include <string>

// A good file after a few accidents: bytes changed, runs lost, doubled or moved, the end cut off.
inline std::string Damaged(std::string bytes, std::mt19937& chance) {
    // An empty string ends the loop early, since the remainder by its size would divide by zero.
    for (unsigned accidents = 1 + chance() % 3; accidents > 0 && !bytes.empty(); --accidents) {
        const size_t at = chance() % bytes.size();
        const size_t length = 1 + chance() % 24;
        switch (chance() % 8) {
        case 0: bytes.resize(at); break;
        case 1: bytes.erase(at, length); break;
        case 2: bytes.insert(at, bytes.substr(chance() % bytes.size(), length)); break;
        case 3: bytes.insert(at, length, '9'); break;
        case 4:
        case 5: bytes[at] = bytes[chance() % bytes.size()]; break;
        default: bytes[at] = static_cast<char>(chance()); break;
        }
    }
    return bytes;
}

// Mostly in ways that leave the XML well-formed, so that the damage reaches the readers behind the parser.
inline std::string DamagedXml(std::string text, std::mt19937& chance) {
    static constexpr const char* kValues[] = {"",   "0", "-1", "1e30", "2147483647", "0 0 0", "nan",
                                              "..", "/", "@",  "#",    "true",       ";;,"};
    // The + 1 keeps the divisor above zero for an empty text.
    const auto somewhere = [&](const char* marks) { return text.find_first_of(marks, chance() % (text.size() + 1)); };
    for (int cuts = 1 + chance() % 4; cuts > 0; --cuts) {
        const int kind = chance() % 8;
        const size_t at = somewhere(kind < 4 ? "=" : kind < 6 ? "0123456789" : "\n");
        if (at == text.npos) continue;
        // For a value, at + 2 steps over the equals sign and the opening quote: in hp="12" exactly
        // the 12 is replaced.
        const size_t end = text.find_first_of(kind < 4 ? "\"\n" : "\n", at + 2);
        if (end == text.npos) continue;
        if (kind < 4) {
            text.replace(at + 2, end - at - 2, kValues[chance() % std::size(kValues)]);
        } else if (kind < 6) {
            text.insert(at, kind == 4 ? "-" : "99999");
        } else if (kind == 6) {
            // The line goes with the break before it, and the break after it stays.
            text.erase(at, end - at);
        } else {
            text.insert(at, text.substr(at, end - at));
        }
    }
    return text;
}
