#include "game/foundation/save/ZRFile.h"

#include <fmt/format.h>
#include <unicode/unistr.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <map>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/foundation/save/ZRDataEncryption.h"

namespace {

const ZRModuleLog s_fileLog("ZRFile");

constexpr const char* kBackupEnding = ".backup";
constexpr const char* kUnrotatedEnding = ".next";
constexpr const char* kDamagedEnding = ".damaged";

// Spares each save deciphering the one before it, which would double its time.
struct LastWritten {
    std::map<std::string, std::string> envelopes;  // by path
};

bool IsPlainFileName(std::string_view name) {
    constexpr std::string_view kForbidden("/\0", 2);
    if (!name.empty() && name != "." && name != ".." && name.find_first_of(kForbidden) == name.npos) return true;
    s_fileLog.WriteError(fmt::format("'{}' is not a plain file name", name));
    return false;
}

bool PathExists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

bool MovePath(const std::string& from, const std::string& to) {
    if (std::rename(from.c_str(), to.c_str()) == 0) return true;
    s_fileLog.WriteError(fmt::format("cannot rename {} to {}: {}", from, to, std::strerror(errno)));
    return false;
}

bool SetAside(const std::string& path) {
    std::string aside = path + kDamagedEnding;
    for (int number = 2; PathExists(aside); ++number) aside = fmt::format("{}{}{}", path, kDamagedEnding, number);
    s_fileLog.WriteWarning(fmt::format("{} is damaged; keeping it as {}", path, aside));
    return MovePath(path, aside);
}

// Clears the way for a new file. A damaged one must not push out the backup, which may be the only good copy.
bool Retire(const std::string& path) {
    if (!PathExists(path)) return true;
    const std::optional<std::string> envelope = Files::Read(path);
    const bool sound = envelope && !envelope->empty() &&
                       (envelope == PerRun<LastWritten>().envelopes[path] || ZRDataEncryption::Decrypt(*envelope));
    return sound ? MovePath(path, path + kBackupEnding) : SetAside(path);
}

}  // namespace

void ZRFile::Header::SetCurrentVersion() {
    const ZRVersionNumber version = ZRVersionNumber::GetCurrentVersionNumber();
    const std::array parts{version.major, version.minor, version.bugfix};
    for (size_t i = 0; i < parts.size(); ++i)
        m_version[i] = static_cast<uint8_t>(std::clamp<int>(parts[i], kLowestVersion[i], kHighestVersion[i]));
    m_savedataVersion = sk_currentSaveDataVersion;
}

std::string ZRFile::GetSavePath(std::string_view name) {
    return fmt::format("{}/{}", Engine::Instance().DataFolder(), name);
}

bool ZRFile::FileExists(std::string_view name) { return IsPlainFileName(name) && PathExists(GetSavePath(name)); }

bool ZRFile::Delete(std::string_view name) {
    if (!IsPlainFileName(name)) return false;
    const std::string path = GetSavePath(name);
    const bool hadFile = unlink(path.c_str()) == 0;
    const bool hadBackup = unlink((path + kBackupEnding).c_str()) == 0;
    return hadFile || hadBackup;
}

bool ZRFile::Save(std::string_view name, std::string_view bytes) {
    if (!IsPlainFileName(name)) return false;
    const std::string path = GetSavePath(name);
    const std::string unrotated = path + kUnrotatedEnding;
    std::string envelope = ZRDataEncryption::Encrypt(bytes);
    // Nothing old is touched until the new file is wholly on the disk.
    if (!Files::Replace(unrotated, envelope) || !Retire(path) || !MovePath(unrotated, path)) return false;
    Files::FlushFolder(Engine::Instance().DataFolder());
    PerRun<LastWritten>().envelopes[path] = std::move(envelope);
    return true;
}

std::optional<std::string> ZRFile::Load(std::string_view name) {
    std::optional<std::string> content;
    Load(name, [&content](std::string_view bytes) {
        content = bytes;
        return true;
    });
    return content;
}

bool ZRFile::Load(std::string_view name, const std::function<bool(std::string_view)>& read) {
    if (!IsPlainFileName(name)) return false;
    for (const std::string& path : {GetSavePath(name), GetSavePath(name) + kBackupEnding}) {
        const std::optional<std::string> content = AttemptLoad(path);
        if (!content) continue;
        if (read(*content)) return true;
        SetAside(path);
    }
    return false;
}

std::optional<std::string> ZRFile::AttemptLoad(const std::string& path) {
    const std::optional<std::string> envelope = Files::Read(path);
    return envelope ? ZRDataEncryption::Decrypt(*envelope) : std::nullopt;
}

std::optional<std::string> ZRFile::LoadString(std::string_view name) {
    const std::optional<std::string> bytes = Load(name);
    return bytes ? std::optional(GetString(*bytes)) : std::nullopt;
}

std::string ZRFile::GetBytes(std::string_view text) {
    const auto units = icu::UnicodeString::fromUTF8(text);
    std::string bytes;
    for (int32_t i = 0; i < units.length(); ++i)
        bytes += {static_cast<char>(units[i]), static_cast<char>(units[i] >> 8)};
    return bytes;
}

std::string ZRFile::GetString(std::string_view bytes) {
    icu::UnicodeString units;
    for (size_t i = 0; i + 1 < bytes.size(); i += 2)
        units.append(static_cast<char16_t>(static_cast<uint8_t>(bytes[i]) | static_cast<uint8_t>(bytes[i + 1]) << 8));
    std::string text;
    units.toUTF8String(text);
    return text;
}
