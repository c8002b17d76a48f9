/*
 * Makes a random version 4 UUID as text.
 */
#include "game/foundation/data/Guid.h"

#include <fmt/ranges.h>
#include <openssl/rand.h>

#include <cstdint>

std::string NewGuid() {
    uint8_t bytes[16]{};
    RAND_bytes(bytes, sizeof bytes);
    bytes[6] = (bytes[6] & 0x0F) | 0x40;  // these two mark it as a random one
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    std::string guid = fmt::format("{:02x}", fmt::join(bytes, ""));
    // Each place counts the hyphens already put in, so they must go in from left to right.
    for (size_t at : {8, 13, 18, 23}) guid.insert(at, 1, '-');
    return guid;
}
