/*
 * Turns bytes into Base64 text and back through OpenSSL's block functions, with the checks on
 * padding and length that those leave to the caller.
 */
#include "game/foundation/data/Base64.h"

#include <openssl/evp.h>

#include "engine/core/Strings.h"

std::string Base64::Encode(std::string_view bytes) {
    // Each 3 bytes begun take 4 characters, so 4 bytes take 8. The 1 more is for the zero that the
    // library writes after the text, and the resize cuts it off again.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> Base64::Decode(std::string_view text) {
    std::string packed;
    for (const std::string_view run : Strings::Words(text)) packed += run;

    // The library takes "=" anywhere, and gives a byte of 0 for each.
    const size_t padding = packed.size() - (packed.find_last_not_of('=') + 1);
    if (packed.size() % 4 != 0 || padding > 2 || packed.find('=') < packed.size() - padding) return std::nullopt;

    std::string bytes(packed.size() / 4 * 3, '\0');
    const int length =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(packed.data()), static_cast<int>(packed.size()));
    // The library gives -1 for text it cannot read, which matches no size.
    if (length != std::ssize(bytes)) return std::nullopt;
    // "QQ==" decodes to 3 bytes, of which the 2 for the padding are dropped, leaving "A".
    bytes.resize(bytes.size() - padding);
    return bytes;
}
