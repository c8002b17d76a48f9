/*
 * Keeps a lock file in step with the state of the game and reads at start-up what the last run
 * left in it. Init has to judge that run first, because it then overwrites the lock and deletes
 * the reason file. The component it creates changes the lock on pause, resume and quit.
 */
#include "game/foundation/diagnostics/ZRCrashLogger.h"

#include <cstdio>

#include "engine/core/Files.h"
#include "engine/data/Fields.h"
#include "game/foundation/save/ZRFile.h"
#include "game/services/analytics/Analytics.h"

namespace {

constexpr std::string_view kLockReady = "Ready";
constexpr std::string_view kLockNotReady = "NotReady";

}  // namespace

void ZRCrashLogger::Describe(Fields<ZRCrashLogger>& f) { f.Base<Component>(); }

std::optional<std::string_view> ZRCrashLogger::Init() {
    std::optional<std::string_view> crashType;
    if (!GetIsReadyForClose()) {
        crashType = GetCrashedWithReason() ? "StackTrace" : "Other";
        Analytics::GetCastedInstance().RecordEvent_CrashLastSession(*crashType, "Unset");
    }
    MarkNotReadyForClose();
    // A reason left behind would make a later crash without one count as "StackTrace" instead of
    // "Other".
    std::remove(ZRFile::GetSavePath(REASON_FILE).c_str());

    SceneObject& object = SceneObject::Create("[ZRCrashLogger]");
    object.KeepAcrossScenes();
    object.Add<ZRCrashLogger>();
    return crashType;
}

// Any text but "NotReady", an empty one included, counts as a proper end.
bool ZRCrashLogger::GetIsReadyForClose() { return ZRFile::LoadString(LOCK_FILE) != kLockNotReady; }

bool ZRCrashLogger::GetCrashedWithReason() {
    return !Files::Read(ZRFile::GetSavePath(REASON_FILE)).value_or("").empty();
}

void ZRCrashLogger::MarkNotReadyForClose() { ZRFile::SaveString(LOCK_FILE, kLockNotReady); }

void ZRCrashLogger::MarkReadyForClose() { ZRFile::SaveString(LOCK_FILE, kLockReady); }
