#pragma once

#include "game/foundation/save/ZRFile.h"

// The envelope of saves, on the device and in the cloud. Its digest detects damage; its cipher is only format.
//
//     magic (5)  game version (3)  layout version (1)  origin (1)  IV (8)  pad count (1)  MD5 of the content (16)
//     the content and its padding of zeros, in DES-CBC under ZRSettings::SaveKeyText
//
// Older layouts are still read: versions 0 and 1 have no origin, and the first began at the IV.
class ZRDataEncryption {
public:
    // The header keeps its origin, and takes all else that is written.
    static std::string Encrypt(std::string_view content, ZRFile::Header& header);
    static std::string Encrypt(std::string_view content);

    // The whole content or none.
    static std::optional<std::string> Decrypt(std::string_view envelope, ZRFile::Header& header);
    static std::optional<std::string> Decrypt(std::string_view envelope);

    // Takes the header off the front of `envelope`.
    static bool TryReadHeader(std::string_view& envelope, ZRFile::Header& header);
};
