#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/foundation/data/DateTime.h"

class ZRKeyValueStore;
class ZRUIDialogBase;
class ZRUIDialogDefinition;

// Fetches the cloud's copy of the saved game and, when it conflicts with the device's, leads the player through the
// choice between them. It lives for the whole run; the front end polls NeedsResolve.
class ZRCloudSaveManager final : public Component {
public:
    // What the conflict dialog shows of one save.
    struct SaveInfo {
        enum class SaveLocation { Local, Cloud };

        void Populate(const ZRKeyValueStore& store, SaveLocation location);

        DateTime timeStamp;
        std::string device;
        int level = 1;
        int hardCurr = 0;
        int softCurr = 0;
        int xpWithinLevel = 0;
        std::string knightName;
        bool prologueDone = true;
    };

    static void Describe(Fields<ZRCloudSaveManager>& f);
    static ZRCloudSaveManager* GetInstance() { return s_instance; }

    void RequestCloudSaveRead();
    static DateTime GetLastCloudRetrieval();  // UTC; MinValue at first and after a pause
    void SetCloudSaveNeedsChecking();
    void SetCloudSaveStatusUnknown();
    void SetCloudSaveStatusKnown();

    static void CheckCloudSave();
    static bool NeedsResolve();
    static bool NeedsResolveOrResolveInProgress();
    // Until the cloud's saved game has been seen, and the player has chosen between the two: what is given to the
    // player now may be lost with this game.
    static bool MayReplaceGame();
    static const SaveInfo& GetCloudSaveInfo();
    static const SaveInfo& GetLocalSaveInfo();

    // The choice: the conflict dialog calls TakeCloudSave, the confirmation's buttons the last three.
    static void CheckConflicts();
    void StartConflictFlow() { ShowConflictDialog("UIDialog_SaveConflict"); }
    static void TakeCloudSave(bool takeCloud);
    void OnTakeCloudSave();
    void OnTakeLocalSave();
    void OnConfirmCloud();
    void OnConfirmLocal();
    void OnCancelChoice();

    // The same for a conflict between two kinds of cloud storage (see ZRCloudFileMigration).
    void StartCloudConflictFlow() { ShowConflictDialog("UIDialog_CloudSaveConflict"); }
    static SaveInfo GetConflictedCloudSaveInfo();
    static void ChooseCloudConflict(std::function<void()> onConfirm);
    void OnChooseCloudConflict(std::function<void()> onConfirm);
    void OnConfirmCloudConflict();

    void IDriveHelperDialogTrigger();
    static bool TakeNeedToShowIDriveDialog();  // true once after the trigger

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnApplicationResumed() override;

    // None: those that the dialog scene lists.
    Ref<ZRUIDialogDefinition> m_confirmCloudDialog;
    Ref<ZRUIDialogDefinition> m_confirmLocalDialog;
    Ref<ZRUIDialogDefinition> m_confirmCloudConflictDialog;

private:
    void DistrustCloud();
    void ShowConflictDialog(std::string_view name);

    static inline Ref<ZRCloudSaveManager> s_instance;

    Ref<ZRUIDialogBase> m_saveConflictedDialog;
    std::function<void()> m_onConfirmCloudConflict;
};
