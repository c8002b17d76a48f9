/*
 * Hashes two-byte text units alternately into two 32-bit halves, up to the first zero unit, and
 * joins them with wrapping unsigned arithmetic.
 */
#include "game/gamedata/hub/TextHash.h"

#include <cstdint>
#include <string>

#include "game/foundation/save/ZRFile.h"

int TextHash(std::string_view text) {
    const std::string utf16 = ZRFile::GetBytes(text);
    uint32_t halves[2] = {5381, 5381};
    for (size_t i = 0; i < utf16.size() / 2; ++i) {
        // Low byte first, whatever the machine's own order.
        const uint32_t unit = static_cast<uint8_t>(utf16[2 * i]) | static_cast<uint8_t>(utf16[2 * i + 1]) << 8;
        if (unit == 0) break;
        halves[i % 2] = (halves[i % 2] * 33) ^ unit;
    }
    return static_cast<int>(halves[0] + halves[1] * 1566083941u);
}
