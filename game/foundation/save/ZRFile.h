#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The game's own files in the data folder. Each is written whole inside an envelope (see ZRDataEncryption) and keeps
// its previous content as "name.backup". Whenever the game or the power goes, one of the two is complete.
// What the player has to hear of goes to SaveTroubles.
// A name is a plain file name; one that would lead out of the folder is refused.
class ZRFile {
public:
    // What an envelope says about its content.
    struct Header {
        enum class SavedataOrigin : uint8_t { Unknown, CreatedIOS, CreatedTVOS, Migrated };

        static constexpr std::array<uint8_t, 5> sk_magicNumber{0xF1, 0x2E, 0xE8, 0x14, 0xDE};
        static constexpr uint8_t sk_currentSaveDataVersion = 2;
        // Major, minor and bugfix; beyond these an envelope is taken for one without a header.
        static constexpr std::array<uint8_t, 3> kLowestVersion{5, 0, 0};
        static constexpr std::array<uint8_t, 3> kHighestVersion{9, 19, 19};

        Header() { SetCurrentVersion(); }
        void SetMagicNumber() { m_magicNumber = sk_magicNumber; }
        void SetCurrentVersion();

        std::array<uint8_t, 5> m_magicNumber = sk_magicNumber;
        std::array<uint8_t, 3> m_version{};
        uint8_t m_savedataVersion = 0;
        SavedataOrigin m_origin = SavedataOrigin::Unknown;
        std::array<uint8_t, 8> m_cryptoIV{};
        std::array<uint8_t, 16> m_hash{};
        int m_padByteCount = 0;
    };

    static std::string GetSavePath(std::string_view name);
    static bool FileExists(std::string_view name);  // the backup does not count
    static bool Delete(std::string_view name);      // with its backup; true when there was either

    // False, with the reason in the log, when it could not be written; what was there can then still be loaded.
    static bool Save(std::string_view name, std::string_view bytes);
    // The backup's content when the file is missing or damaged; a damaged one is set aside as "name.damaged", where no
    // save overwrites it. A copy that is there but cannot be read makes every Save fail, until a Load can read it.
    static std::optional<std::string> Load(std::string_view name);
    // The same for a reader that may find fault with the content.
    static bool Load(std::string_view name, const std::function<bool(std::string_view bytes)>& read);
    static std::optional<std::string> AttemptLoad(const std::string& path);
    // Moves file and backup to "name.label" and "name.backup.label", for a sound save that this game cannot use.
    static void KeepAside(std::string_view name, std::string_view label);

    // Texts are kept as UTF-16, low byte first.
    static bool SaveString(std::string_view name, std::string_view text) { return Save(name, GetBytes(text)); }
    static std::optional<std::string> LoadString(std::string_view name);
    static std::string GetBytes(std::string_view text);
    static std::string GetString(std::string_view bytes);
};
