#include "game/foundation/runtime/DeviceBridges.h"

#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"

namespace {

std::string HasRequestedKey(std::string_view permission) {
    return std::string("HasRequestedPermission.").append(permission);
}

}  // namespace

ZRAndroid::PermissionState ZRAndroid::GetPermissionState(std::string_view permission) {
    if (!PermissionService::Exists()) return PermissionState::Granted;
    const auto state = static_cast<PermissionState>(PermissionService::Instance().GetPermissionState(permission));
    // The system cannot tell "never asked" from "never ask again".
    const bool neverAsked = Preferences::GetInt(HasRequestedKey(permission)) == 0;
    return state == PermissionState::Blocked && neverAsked ? PermissionState::FirstTime : state;
}

void ZRAndroid::RequestPermission(const std::vector<std::string>& permissions, int requestId) {
    if (PermissionService::Exists()) PermissionService::Instance().RequestPermission(requestId, permissions);
}

void ZRAndroid::ClearFirstTimePermissionState(std::string_view permission) {
    Preferences::SetInt(HasRequestedKey(permission), 1);
    Preferences::Save();
}

bool ZRDownloadOBB::ExpansionStorageAvailable() {
    return !ExpansionFileService::Exists() || ExpansionFileService::Instance().GetDirectory();
}

bool ZRDownloadOBB::ShouldTriggerDownload() {
    if (!ExpansionFileService::Exists()) return false;
    ExpansionFileService& service = ExpansionFileService::Instance();
    const bool hasMainFile = service.GetMainFilePath(service.GetDirectory().value_or("")).has_value();
    service.RemoveOldFiles();
    return !hasMainFile;
}

void ZRDownloadOBB::DownloadOBB() {
    if (ExpansionFileService::Exists()) ExpansionFileService::Instance().Fetch();
}

void ZRGenericBridge::Describe(Fields<ZRGenericBridge>& f) {
    f.Base<Component>();
    OPERATION(OnReceiveLowMemoryWarning);
}
