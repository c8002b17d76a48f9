/*
 * Keeps each file as a pair, the current content and its backup, and guards both against being
 * lost. Save writes the new envelope under a third name, moves the old file to the backup's place
 * and then renames the new one into its own. Load tries the file and then the backup, and moves a
 * copy it cannot use out of the way. The two share a history for each path: a copy that Load finds
 * but cannot read blocks Save and KeepAside until a later Load clears the mark.
 */
#include "game/foundation/save/ZRFile.h"

#include <fmt/format.h>
#include <unicode/unistr.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <map>
#include <thread>
#include <utility>
#include <vector>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/foundation/save/SaveTroubles.h"
#include "game/foundation/save/ZRDataEncryption.h"

namespace {

const ZRModuleLog s_fileLog("ZRFile");

constexpr const char* kBackupEnding = ".backup";
// Load does not look under this name. If the run ends between the two renames in Save, the next
// Load finds no current file and takes the backup, which holds the content saved before.
constexpr const char* kUnrotatedEnding = ".next";
constexpr const char* kDamagedEnding = ".damaged";

// Four reads with three pauses between them, so a file that stays unreadable costs about 150 ms of
// waiting.
constexpr int kReadAttempts = 4;
constexpr std::chrono::milliseconds kPauseBetweenReads{50};

// What this run has learnt of one file.
struct FileHistory {
    std::string lastEnvelope;  // spares each save deciphering the one before it, which would double its time
    bool untouchable = false;  // it, or its backup, may hold a game that this run has not seen
    bool lastSaveFailed = false;
};

// Creates an empty history at the first request for a path. References into a std::map survive
// later insertions, so Save may hold one while Retire asks for it again.
FileHistory& HistoryOf(const std::string& path) { return PerRun<std::map<std::string, FileHistory>>()[path]; }

bool IsPlainFileName(std::string_view name) {
    // The length is given because the literal would otherwise end at its zero byte. A zero in a
    // name would cut the path short when it is passed on as a C string.
    constexpr std::string_view kForbidden("/\0", 2);
    if (!name.empty() && name != "." && name != ".." && name.find_first_of(kForbidden) == name.npos) return true;
    s_fileLog.WriteError(fmt::format("'{}' is not a plain file name", name));
    return false;
}

// A disk that does not answer has not said that the file is missing.
bool PathExists(const std::string& path) {
    return access(path.c_str(), F_OK) == 0 || (errno != ENOENT && errno != ENOTDIR);
}

std::optional<std::string> ReadPatiently(const std::string& path) {
    std::optional<std::string> bytes = Files::Read(path);
    for (int attempt = 1; !bytes && attempt < kReadAttempts; ++attempt) {
        std::this_thread::sleep_for(kPauseBetweenReads);
        bytes = Files::Read(path);
    }
    return bytes;
}

bool MovePath(const std::string& from, const std::string& to) {
    if (std::rename(from.c_str(), to.c_str()) == 0) return true;
    s_fileLog.WriteError(fmt::format("cannot rename {} to {}: {}", from, to, std::strerror(errno)));
    return false;
}

// Gives the place where the file now lies, or none when it could not be moved.
std::optional<std::string> SetAside(const std::string& path, std::string_view ending) {
    std::string aside = fmt::format("{}{}", path, ending);
    // Looks for a free name, since rename replaces what is already there: after "save.damaged"
    // come "save.damaged2" and "save.damaged3".
    for (int number = 2; access(aside.c_str(), F_OK) == 0; ++number)
        aside = fmt::format("{}{}{}", path, ending, number);
    s_fileLog.WriteWarning(fmt::format("{} cannot be used; keeping it as {}", path, aside));
    return MovePath(path, aside) ? std::optional(aside) : std::nullopt;
}

// The order matters to Load, which takes the first usable copy: the current file is newer than its
// backup.
std::array<std::string, 2> BothCopies(const std::string& path) { return {path, path + kBackupEnding}; }

void LeaveUntouched(const std::string& path, const std::string& copy) {
    s_fileLog.WriteError(fmt::format("cannot read {}; nothing will be saved over it", copy));
    HistoryOf(path).untouchable = true;
    SaveTroubles::Report({SaveTrouble::Kind::Unreadable, {copy}});
}

// Notes in `kept` where the copy has gone. One that cannot be moved is safe only while nothing is saved.
void KeepCopy(const std::string& path, const std::string& copy, std::string_view ending,
              std::vector<std::string>& kept) {
    const std::optional<std::string> aside = SetAside(copy, ending);
    if (!aside) return LeaveUntouched(path, copy);
    kept.push_back(*aside);
}

void AnnounceNewGame(const std::string& path, std::vector<std::string> kept) {
    // With nothing kept there was no earlier game to speak of, and an unreadable copy has already
    // been reported by LeaveUntouched.
    if (kept.empty() || HistoryOf(path).untouchable) return;
    SaveTroubles::Report({SaveTrouble::Kind::KeptAside, std::move(kept)});
}

// Clears the way for a new file. A damaged one must not push out the backup, which may be the only good copy.
bool Retire(const std::string& path) {
    // With no current file the backup stays where it is, so the save that follows does not cost
    // the last good copy.
    if (!PathExists(path)) return true;
    const std::optional<std::string> envelope = ReadPatiently(path);
    // The history's envelope is empty until this run has saved, and an empty file would equal it;
    // hence the test for emptiness comes first. A match with the last envelope spares the
    // deciphering.
    const bool sound = envelope && !envelope->empty() &&
                       (envelope == HistoryOf(path).lastEnvelope || ZRDataEncryption::Decrypt(*envelope));
    return sound ? MovePath(path, path + kBackupEnding) : SetAside(path, kDamagedEnding).has_value();
}

}  // namespace

void ZRFile::Header::SetCurrentVersion() {
    const ZRVersionNumber version = ZRVersionNumber::GetCurrentVersionNumber();
    const std::array parts{version.major, version.minor, version.bugfix};
    // Keeps each part within what the envelope's reader accepts: 10.2.25 is written as 9.2.19.
    // Without this, the game would take its own envelope for one without a header.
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
    // Two separate statements, so that the backup is removed whether or not there was a current
    // file. Copies that were set aside under other names stay.
    const bool hadFile = unlink(path.c_str()) == 0;
    const bool hadBackup = unlink((path + kBackupEnding).c_str()) == 0;
    return hadFile || hadBackup;
}

bool ZRFile::Save(std::string_view name, std::string_view bytes) {
    if (!IsPlainFileName(name)) return false;
    const std::string path = GetSavePath(name);
    FileHistory& history = HistoryOf(path);
    if (history.untouchable) return false;

    const std::string unrotated = path + kUnrotatedEnding;
    std::string envelope = ZRDataEncryption::Encrypt(bytes);
    // Nothing old is touched until the new file is wholly on the disk.
    if (!Files::Replace(unrotated, envelope) || !Retire(path) || !MovePath(unrotated, path)) {
        // Reports only the first of several failures in a row; a successful save replaces the
        // history and with it this mark.
        if (!std::exchange(history.lastSaveFailed, true)) SaveTroubles::Report({SaveTrouble::Kind::NotSaved, {path}});
        return false;
    }
    // The renames change the folder, not the file's content, so the folder has to be flushed for
    // them to outlast a loss of power.
    Files::FlushFolder(Engine::Instance().DataFolder());
    history = {.lastEnvelope = std::move(envelope)};
    return true;
}

void ZRFile::KeepAside(std::string_view name, std::string_view label) {
    if (!IsPlainFileName(name)) return;
    const std::string path = GetSavePath(name);
    // An unreadable copy must stay where a later Load can find it, so neither of the two is moved.
    if (HistoryOf(path).untouchable) return;
    std::vector<std::string> kept;
    for (const std::string& copy : BothCopies(path))
        if (PathExists(copy)) KeepCopy(path, copy, fmt::format(".{}", label), kept);
    AnnounceNewGame(path, std::move(kept));
}

std::optional<std::string> ZRFile::Load(std::string_view name) {
    std::optional<std::string> content;
    // The bytes belong to a local of the other Load and end with it, so the reader copies them
    // out. It accepts whatever deciphers.
    Load(name, [&content](std::string_view bytes) {
        content = bytes;
        return true;
    });
    return content;
}

bool ZRFile::Load(std::string_view name, const std::function<bool(std::string_view)>& read) {
    if (!IsPlainFileName(name)) return false;
    const std::string path = GetSavePath(name);
    // Each Load judges anew; a copy that could not be read last time may be readable now, and
    // saving is then allowed again.
    HistoryOf(path).untouchable = false;
    std::vector<std::string> kept;
    for (const std::string& copy : BothCopies(path)) {
        if (!PathExists(copy)) continue;
        const std::optional<std::string> envelope = ReadPatiently(copy);
        if (!envelope) {
            LeaveUntouched(path, copy);
            // The backup may still be loaded after this, but the mark stays, so the game runs
            // without being able to save over the unreadable file.
            continue;
        }
        const std::optional<std::string> content = ZRDataEncryption::Decrypt(*envelope);
        // The reader sees only content whose digest matched. It can be called twice, for the file
        // and then for the backup, so it must drop what a refused first call left behind. When the
        // backup serves, a damaged file has been set aside but no new game is announced.
        if (content && read(*content)) return true;
        KeepCopy(path, copy, kDamagedEnding, kept);
    }
    AnnounceNewGame(path, std::move(kept));
    return false;
}

// Takes a full path, not a name, and tries once. It moves nothing, reports nothing and leaves the
// history alone.
std::optional<std::string> ZRFile::AttemptLoad(const std::string& path) {
    const std::optional<std::string> envelope = Files::Read(path);
    return envelope ? ZRDataEncryption::Decrypt(*envelope) : std::nullopt;
}

std::optional<std::string> ZRFile::LoadString(std::string_view name) {
    const std::optional<std::string> bytes = Load(name);
    return bytes ? std::optional(GetString(*bytes)) : std::nullopt;
}

// Writes two bytes for each UTF-16 unit: "A" becomes 41 00 and the euro sign, U+20AC, becomes AC
// 20. A character beyond U+FFFF takes two units and so four bytes.
std::string ZRFile::GetBytes(std::string_view text) {
    const auto units = icu::UnicodeString::fromUTF8(text);
    std::string bytes;
    for (int32_t i = 0; i < units.length(); ++i)
        bytes += {static_cast<char>(units[i]), static_cast<char>(units[i] >> 8)};
    return bytes;
}

std::string ZRFile::GetString(std::string_view bytes) {
    icu::UnicodeString units;
    // An odd byte at the end is ignored. The casts to uint8_t keep a signed char from spreading
    // its sign: AC 20 would otherwise give FFAC instead of 20AC.
    for (size_t i = 0; i + 1 < bytes.size(); i += 2)
        units.append(static_cast<char16_t>(static_cast<uint8_t>(bytes[i]) | static_cast<uint8_t>(bytes[i + 1]) << 8));
    std::string text;
    units.toUTF8String(text);
    return text;
}
