#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/diagnostics/ZRModuleLog.h"

// The gateway to the one saved game in the cloud, which holds the same envelope as the device's file.
// Without a CloudSaveService, or while the player is not signed in to it, requests do nothing.
class ZRCloudFile {
public:
    enum class State { Unknown, NoData, DataExists };
    static constexpr std::string_view kSavedGameName = "savedata.dat";

    // This platform needs no preparing and leaves signing in to the service.
    static void Init() {}
    static bool IsSignedIn() { return true; }
    static bool CanLoad() { return true; }
    static State& StateOnBoot();

    static void Save(std::string_view content);
    static bool LastCommitFailed();
    static void Delete();
    // `onRead` runs on the main thread once the copy is here; a failure is only logged.
    static void RequestRead(std::function<void()> onRead);
    static bool IsBeingRead();
    static void Update();  // every frame: takes answers in, sends the next request

    static void SetRetrievedCloudSave(std::string envelope);
    static bool HasRetrievedCloudSave();
    // The content of the copy that was read last; none when it was empty or damaged.
    static std::optional<std::string> LoadToMemoryStream();
    // Writes that copy beside the device's save, as "savedata.dat.cloud-" and the label.
    static bool KeepRetrievedCloudSave(std::string_view label);

    // For the rest of the run nothing is written to the cloud or deleted there.
    static void LeaveCloudAlone();
    static bool IsCloudLeftAlone();

    static void SetMigrated();

private:
    static inline const ZRModuleLog s_Log{"ZRCloudFile"};
};
