#pragma once

#include <memory>

#include "game/foundation/save/ZRKeyValueStore.h"

// The store that the game saves in: a device file that is also copied to the cloud, but only after the cloud's copy has
// been fetched and found not to conflict with it.
class ZRCloudSaveKeyValueStore final : public ZRKeyValueStore {
public:
    static constexpr std::string_view CLOUD_TIME_STAMP_ID = "DateTimeStampCloud";
    static constexpr std::string_view kSaveVersionId = "SaveVersion";
    // Of the device that sent the save to the cloud, since others may have its name. It is kept among the preferences,
    // for a save may come from another device.
    static constexpr std::string_view kDeviceGuidId = "DeviceGUID";

    explicit ZRCloudSaveKeyValueStore(std::string fileName);

    using ZRKeyValueStore::Load;
    bool Load(std::string_view text) override;
    // Does nothing unless something has changed, or the last save failed. The device's file is written when it returns.
    void Save(bool saveToCloud);

    void SetCloudSaveNeedsChecking() { m_CloudFileNeedsChecking = true; }
    void SetCloudSaveStatusKnown() { m_CloudFileStatusUnknown = false; }
    void SetCloudSaveStatusUnknown() { m_CloudFileStatusUnknown = true; }

    // Compares a cloud copy that has arrived with this, which may start a conflict. If not, the cloud gets the save
    // that had to wait for this.
    void CheckCloudSaveIfNeedsChecking();
    void LoadMemoryStreamIntoCloudData(std::string_view text);
    void OnCloudKitLoaded(std::string_view text);
    bool IsConflicted() const { return m_IsConflicted; }
    const ZRKeyValueStore* GetCloudData() const { return m_cloudData.get(); }

    // The ways out of a conflict. One with a copy that this game cannot use is nothing to ask the player about: the
    // copy is kept beside the save, and is then deleted from the cloud if it is older and left there if it is newer.
    void EndConflictWithOtherVersion(int ownSaveVersion);
    void SetUseCloudData(bool useCloudData);
    void RemoveCloudData();

private:
    bool ConflictsWith(const ZRKeyValueStore& cloud) const;
    void DropCloudData();
    static void KeepDamagedCloudCopy();

    bool m_IsConflicted = false;
    bool m_CloudFileNeedsChecking = false;
    bool m_CloudFileStatusUnknown = false;  // no read has been answered yet
    bool m_wasHeldBack = false;             // the last save went to the device alone, since the cloud was unchecked
    std::unique_ptr<ZRKeyValueStore> m_cloudData;
    DateTime m_lastSuccessfulCloudSave;  // the stamp of the last save that was sent, arrived or not
};
