#pragma once

#include <algorithm>
#include <random>
#include <string>

// A good file after a few accidents: bytes changed, runs lost, doubled or moved, the end cut off.
inline std::string Damaged(std::string bytes, std::mt19937& chance) {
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
