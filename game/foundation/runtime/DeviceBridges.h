#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Service.h"
#include "engine/scene/Component.h"

// What only phones have. A platform that has it keeps a subclass of the service alive; the desktop has none.

class PermissionService : public Service<PermissionService> {
public:
    virtual ~PermissionService() = default;

    virtual int GetPermissionState(std::string_view permission) = 0;  // the number of a ZRAndroid::PermissionState
    virtual void RequestPermission(int requestId, const std::vector<std::string>& permissions) = 0;
};

class ExpansionFileService : public Service<ExpansionFileService> {
public:
    virtual ~ExpansionFileService() = default;

    virtual std::optional<std::string> GetDirectory() = 0;
    virtual std::optional<std::string> GetMainFilePath(const std::string& directory) = 0;
    virtual void RemoveOldFiles() = 0;
    virtual void Fetch() = 0;  // with a download screen of its own
};

// Permissions that are asked for at run time. Without the service everything is granted.
class ZRAndroid {
public:
    enum class PermissionState { Unknown = -2, Blocked, Denied, Granted, FirstTime };

    static PermissionState GetPermissionState(std::string_view permission);
    static void RequestPermission(const std::vector<std::string>& permissions, int requestId);
    static void ClearFirstTimePermissionState(std::string_view permission);  // notes that the game has asked
};

// The expansion file, in which a phone gets most assets. Without the service they are all here.
class ZRDownloadOBB {
public:
    static bool ExpansionStorageAvailable();
    static bool ShouldTriggerDownload();
    static void DownloadOBB();
};

class ZRDeviceInfo {
public:
    static bool IsWideAspectRatioIphone() { return false; }
};

// Where the native side sends its messages; this platform heeds none.
class ZRGenericBridge final : public Component {
public:
    static void Describe(Fields<ZRGenericBridge>& f);

    static void Init() {}
    void OnReceiveLowMemoryWarning(std::string_view /*message*/) {}
};
