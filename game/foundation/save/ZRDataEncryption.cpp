/*
 * Wraps content in an envelope and opens it again. Encrypt completes the header, digests the plain
 * content, pads and enciphers it, and writes the header's fields one after another with the body
 * behind them. Decrypt goes the other way: TryReadHeader takes the fields off the front, the rest
 * is deciphered and cut to length, and the digest decides whether the caller gets it. The order of
 * fields in Encrypt has to match the order in which TryReadHeader takes them.
 */
#include "game/foundation/save/ZRDataEncryption.h"

// OpenSSL's current interface has DES only in a module that systems may lack, or as triple DES at a third of the speed.
#define OPENSSL_SUPPRESS_DEPRECATED
#include <openssl/des.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cstring>

#include "engine/core/Log.h"
#include "game/foundation/data/ZRSettings.h"

namespace {

using Origin = ZRFile::Header::SavedataOrigin;

constexpr size_t kCipherBlock = 8;
constexpr uint8_t kFirstLayoutWithOrigin = 2;

std::array<uint8_t, 16> Md5Of(std::string_view bytes) {
    std::array<uint8_t, 16> digest{};
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    return digest;
}

void RunCipher(std::string& blocks, const ZRFile::Header& header, int direction) {
    DES_cblock key{};
    ZRSettings::GetInstance().SaveKeyText.copy(reinterpret_cast<char*>(key), sizeof key);
    DES_key_schedule schedule;
    DES_set_key_unchecked(&key, &schedule);
    // DES_ncbc_encrypt writes the last cipher block back into the IV it is given, so it gets a
    // copy; the header must keep the IV that goes into the envelope.
    DES_cblock iv;
    std::memcpy(iv, header.m_cryptoIV.data(), sizeof iv);
    auto* bytes = reinterpret_cast<unsigned char*>(blocks.data());
    DES_ncbc_encrypt(bytes, bytes, static_cast<long>(blocks.size()), &schedule, &iv, direction);
}

template <class Field>
void PutField(std::string& envelope, const Field& field) {
    envelope.append(reinterpret_cast<const char*>(&field), sizeof field);
}

// When too few bytes are left, both the view and the field stay as they were.
template <class Field>
bool TakeField(std::string_view& envelope, Field& field) {
    if (envelope.size() < sizeof field) return false;
    std::memcpy(&field, envelope.data(), sizeof field);
    envelope.remove_prefix(sizeof field);
    return true;
}

// Compares each part by itself, not the version as a whole: 6.20.0 is refused because its minor
// part exceeds 19, though it lies between 5.0.0 and 9.19.19.
bool HasReadableVersion(const ZRFile::Header& header) {
    for (size_t i = 0; i < header.m_version.size(); ++i)
        if (header.m_version[i] < header.kLowestVersion[i] || header.m_version[i] > header.kHighestVersion[i])
            return false;
    return true;
}

}  // namespace

std::string ZRDataEncryption::Encrypt(std::string_view content, ZRFile::Header& header) {
    header.SetCurrentVersion();
    header.SetMagicNumber();
    RAND_bytes(header.m_cryptoIV.data(), static_cast<int>(header.m_cryptoIV.size()));
    // The outer remainder turns a full block of padding into none: 13 bytes of content get 3
    // zeros, 16 bytes get 0 rather than 8.
    const auto padCount = static_cast<uint8_t>((kCipherBlock - content.size() % kCipherBlock) % kCipherBlock);
    header.m_padByteCount = padCount;
    header.m_hash = Md5Of(content);

    std::string body = std::string(content).append(padCount, '\0');
    RunCipher(body, header, DES_ENCRYPT);

    std::string envelope;
    PutField(envelope, header.m_magicNumber);
    PutField(envelope, header.m_version);
    PutField(envelope, header.m_savedataVersion);
    PutField(envelope, header.m_origin);
    PutField(envelope, header.m_cryptoIV);
    // The local byte is written, not the header's m_padByteCount, which is an int and would take
    // more than the one byte that TryReadHeader expects.
    PutField(envelope, padCount);
    PutField(envelope, header.m_hash);
    envelope += body;
    return envelope;
}

std::string ZRDataEncryption::Encrypt(std::string_view content) {
    ZRFile::Header header;
    return Encrypt(content, header);
}

std::optional<std::string> ZRDataEncryption::Decrypt(std::string_view envelope, ZRFile::Header& header) {
    if (!TryReadHeader(envelope, header)) return std::nullopt;
    if (envelope.size() % kCipherBlock != 0) {
        Log::Info("*** DecryptCloudKitData: Exception: the body is not a whole number of blocks");
        return std::nullopt;
    }
    std::string content(envelope);
    RunCipher(content, header, DES_DECRYPT);
    const auto padCount = static_cast<size_t>(header.m_padByteCount);
    // TryReadHeader has kept the count below 8, so this is false only for an empty body, which has
    // nothing to cut. The digest was taken before padding, so the zeros must go before it is
    // compared.
    if (padCount < content.size()) content.resize(content.size() - padCount);
    if (Md5Of(content) != header.m_hash) return std::nullopt;
    return content;
}

std::optional<std::string> ZRDataEncryption::Decrypt(std::string_view envelope) {
    ZRFile::Header header;
    return Decrypt(envelope, header);
}

bool ZRDataEncryption::TryReadHeader(std::string_view& envelope, ZRFile::Header& header) {
    // The magic and versions are read from a copy, because an envelope of the first layout has its
    // IV at the front; `envelope` moves on only once they are accepted. From the IV on it is
    // consumed directly, so after a false result it may already be shortened.
    std::string_view rest = envelope;
    if (!TakeField(rest, header.m_magicNumber)) return false;
    const bool hasMagic = header.m_magicNumber == header.sk_magicNumber;
    if (hasMagic && !TakeField(rest, header.m_version)) return false;

    if (hasMagic && HasReadableVersion(header)) {
        if (!TakeField(rest, header.m_savedataVersion)) return false;
        header.m_origin = Origin::Migrated;
        if (header.m_savedataVersion >= kFirstLayoutWithOrigin && !TakeField(rest, header.m_origin)) return false;
        envelope = rest;
    } else {
        // The bytes after the magic have overwritten m_version and turned out not to be a version,
        // so the header gets the running game's again.
        if (hasMagic) header.SetCurrentVersion();
        header.SetMagicNumber();
    }

    uint8_t padCount = 0;
    const bool hasPadCount = TakeField(envelope, header.m_cryptoIV) && TakeField(envelope, padCount);
    header.m_padByteCount = padCount;
    return hasPadCount && padCount < kCipherBlock && TakeField(envelope, header.m_hash);
}
