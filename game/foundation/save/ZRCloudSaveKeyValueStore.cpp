#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/save/ZRCloudFile.h"
#include "game/foundation/save/ZRFile.h"

namespace {

std::string DrawDeviceGuidOnce() {
    constexpr std::string_view key = ZRCloudSaveKeyValueStore::kDeviceGuidId;
    if (!Preferences::Has(key)) {
        Preferences::SetString(key, NewGuid());
        Preferences::Save();
    }
    return Preferences::GetString(key);
}

}  // namespace

ZRCloudSaveKeyValueStore::ZRCloudSaveKeyValueStore(std::string fileName) : ZRKeyValueStore(std::move(fileName)) {
    m_nonHashedIDs.push_back(CLOUD_TIME_STAMP_ID);
}

bool ZRCloudSaveKeyValueStore::Load(std::string_view text) {
    if (!ZRKeyValueStore::Load(text)) return false;
    m_lastSuccessfulCloudSave = GetDateTime(CLOUD_TIME_STAMP_ID);
    const bool wasEverSent = m_lastSuccessfulCloudSave != DateTime::MinValue();
    m_wasHeldBack = wasEverSent && GetSaveTimeStamp() != m_lastSuccessfulCloudSave;
    return true;
}

void ZRCloudSaveKeyValueStore::Save(bool saveToCloud) {
    // A commit that queued up behind a read would replace a copy that nobody has looked at.
    const bool unchecked = m_CloudFileNeedsChecking || ZRCloudFile::IsBeingRead();
    const bool toCloud = saveToCloud && !m_IsConflicted && !unchecked && !ZRCloudFile::IsCloudLeftAlone();
    const bool cloudLacksOne = m_wasHeldBack || ZRCloudFile::LastCommitFailed();
    if (m_iDirtyCount <= 0 && !(toCloud && cloudLacksOne)) return;
    m_wasHeldBack = saveToCloud && unchecked;

    if (toCloud) SetString(kDeviceGuidId, DrawDeviceGuidOnce());
    SetString(HASH_ID, CalculateHash());
    std::optional<std::string> text = ConvertKeyValueDataToMemoryStream();
    if (!text) return;
    std::string forCloud;
    if (toCloud) {
        forCloud = *std::move(text);
        m_lastSuccessfulCloudSave = GetSaveTimeStamp();
        SetDateTime(CLOUD_TIME_STAMP_ID, m_lastSuccessfulCloudSave);
        text = ConvertKeyValueDataToMemoryStream();
    }
    if (!ZRFile::Save(m_strFileName, *text)) m_iDirtyCount = 1;
    // The device came first, or a game that is killed in between would find a newer save in the cloud, and would ask
    // which of the two to go on with.
    if (toCloud) ZRCloudFile::Save(forCloud);
}

void ZRCloudSaveKeyValueStore::CheckCloudSaveIfNeedsChecking() {
    if (!m_CloudFileNeedsChecking || m_CloudFileStatusUnknown) return;
    m_CloudFileNeedsChecking = false;
    if (const std::optional<std::string> text = ZRCloudFile::LoadToMemoryStream()) {
        LoadMemoryStreamIntoCloudData(*text);
    } else {
        Log::Info("GPGS Cloud Save: Memory stream is null, returning");
        KeepDamagedCloudCopy();
    }
    if (m_wasHeldBack && !m_IsConflicted) Save(true);
}

void ZRCloudSaveKeyValueStore::LoadMemoryStreamIntoCloudData(std::string_view text) {
    auto cloud = std::make_unique<ZRKeyValueStore>();
    if (!cloud->Load(text)) return KeepDamagedCloudCopy();
    const int keys = cloud->GetNumKeys();
    Log::Info(keys == 0 ? "*** No Keys Loaded" : fmt::format("*** Cloud data loaded ({} keys)", keys));
    m_IsConflicted |= ConflictsWith(*cloud);
    m_cloudData = std::move(cloud);
}

void ZRCloudSaveKeyValueStore::OnCloudKitLoaded(std::string_view text) {
    m_lastSuccessfulCloudSave = GetDateTime(CLOUD_TIME_STAMP_ID);
    LoadMemoryStreamIntoCloudData(text);
}

void ZRCloudSaveKeyValueStore::EndConflictWithOtherVersion(int ownSaveVersion) {
    if (!m_IsConflicted) return;
    const int cloudVersion = m_cloudData->GetInt(kSaveVersionId, -1);
    if (cloudVersion == ownSaveVersion) return;

    const bool kept = ZRCloudFile::KeepRetrievedCloudSave(fmt::format("v{}", cloudVersion));
    if (kept && cloudVersion < ownSaveVersion) return RemoveCloudData();
    ZRCloudFile::LeaveCloudAlone();
    DropCloudData();
}

void ZRCloudSaveKeyValueStore::SetUseCloudData(bool useCloudData) {
    if (!useCloudData || !m_cloudData) {
        m_iDirtyCount = GetNumKeys();
        return RemoveCloudData();
    }
    TakeEntriesOf(*m_cloudData);
    // A pause since the question would have it asked again: what is in the cloud is this game now.
    m_lastSuccessfulCloudSave = GetSaveTimeStamp();
    SetDateTime(CLOUD_TIME_STAMP_ID, m_lastSuccessfulCloudSave);
    m_iDirtyCount = 1;
    DropCloudData();
    Save(true);
}

void ZRCloudSaveKeyValueStore::RemoveCloudData() {
    ZRCloudFile::Delete();
    DropCloudData();
    m_lastSuccessfulCloudSave = DateTime::MinValue();
    SetDateTime(CLOUD_TIME_STAMP_ID, m_lastSuccessfulCloudSave);
}

bool ZRCloudSaveKeyValueStore::ConflictsWith(const ZRKeyValueStore& cloud) const {
    if (!cloud.ContainsKey(TIME_STAMP_ID)) return cloud.GetNumKeys() != GetNumKeys();
    const DateTime cloudStamp = cloud.GetSaveTimeStamp();
    if (cloudStamp == m_lastSuccessfulCloudSave) return false;
    // Another device's may be the newer one although its stamp is earlier: no two clocks agree. Our own may still be
    // one from before devices had a GUID, if the first save that names ours was lost on the way.
    const std::string sender = cloud.GetString(kDeviceGuidId);
    const bool ours = cloud.GetString(DEVICE_NAME_ID) == GetString(DEVICE_NAME_ID) &&
                      (sender.empty() || sender == Preferences::GetString(kDeviceGuidId)) &&
                      cloud.GetString(SAVE_GUID_ID) == GetString(SAVE_GUID_ID);
    return !(ours && cloudStamp < m_lastSuccessfulCloudSave);
}

void ZRCloudSaveKeyValueStore::DropCloudData() {
    m_cloudData.reset();
    m_IsConflicted = false;
}

// It counts as no copy, so the next save replaces it.
void ZRCloudSaveKeyValueStore::KeepDamagedCloudCopy() {
    if (ZRCloudFile::HasRetrievedCloudSave() && !ZRCloudFile::KeepRetrievedCloudSave("damaged"))
        ZRCloudFile::LeaveCloudAlone();
}
