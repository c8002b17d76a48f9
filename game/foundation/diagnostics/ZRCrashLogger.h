#pragma once

#include <optional>
#include <string_view>

#include "engine/scene/Component.h"

// Tells whether the last run ended in a crash, by a lock file that reads "NotReady" while the game is in front.
class ZRCrashLogger final : public Component {
public:
    static constexpr std::string_view LOCK_FILE = "ZRLockFile";
    static constexpr std::string_view REASON_FILE = "ZRReasonFile";  // plain text, from CrashTrace

    static void Describe(Fields<ZRCrashLogger>& f);

    // Once at start-up. Reports a crash of the last run to analytics, and gives its type: "StackTrace" or "Other".
    static std::optional<std::string_view> Init();

    static bool GetIsReadyForClose();
    static bool GetCrashedWithReason();
    static void MarkNotReadyForClose();
    static void MarkReadyForClose();

    // In the background the system may end the game without a word, and that is no crash.
    void OnApplicationPaused() override { MarkReadyForClose(); }
    void OnApplicationResumed() override { MarkNotReadyForClose(); }
    void OnApplicationQuitting() override { MarkReadyForClose(); }
};
