#include "game/foundation/save/ZRCloudSaveManager.h"

#include <fmt/format.h>

#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/save/ZRCloudFile.h"
#include "game/foundation/save/ZRCloudFileMigration.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace {

struct ConflictState {
    bool flowInProgress = false;
    bool needToShowIDriveDialog = false;
    ZRCloudSaveManager::SaveInfo local;
    ZRCloudSaveManager::SaveInfo cloud;
    DateTime lastCloudRetrieval;
};

ConflictState& Conflict() { return PerRun<ConflictState>(); }

ZRCloudSaveKeyValueStore* SavedGame() { return GameData::GetInstance().GetSaveData(); }

bool AwaitsChoice() { return SavedGame() && SavedGame()->IsConflicted() && !Conflict().flowInProgress; }

template <class Dialog>
void QueueOverBlur(const Ref<Dialog>& dialog) {
    ZRUIDialogManager::QueueDialog(dialog.Get(), ZRUIDialogManager::BackgroundMode::Blur, 0);
}

template <class Dialog>
void ReplaceActiveDialog(const Ref<Dialog>& next) {
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    QueueOverBlur(next);
}

// The confirmations lie in the dialog scene, to which a manager in another scene cannot refer.
Ref<ZRUIDialogDefinition> OwnOrListed(ZRUIDialogDefinition* own, std::string_view listedName) {
    return own ? own : ZRUIDialogManager::GetListedDialogDef(listedName);
}

void RecordConflictActivity(std::string_view activity) {
    Analytics::GetCastedInstance().RecordEvent_CloudConflictDialogShown(activity);
}

}  // namespace

void ZRCloudSaveManager::SaveInfo::Populate(const ZRKeyValueStore& store, SaveLocation location) {
    device = store.GetString(ZRKeyValueStore::DEVICE_NAME_ID);
    timeStamp = store.GetSaveTimeStamp();
    if (location == SaveLocation::Cloud) {
        level = store.GetInt("Player.Level", 1);
        xpWithinLevel = store.GetInt("Player.XP");
        hardCurr = store.GetInt("Player.m_HardCurrency");
        softCurr = store.GetInt("Player.m_SoftCurrency");
        knightName = store.GetString("Player.KnightName");
        return;
    }
    GameData& game = GameData::GetInstance();
    const GameDataPlayer& player = game.GetPlayerData();
    level = player.GetCurrentLevel();
    xpWithinLevel = player.GetCurrentXP();
    hardCurr = player.GetCurrency(ECurrencyType::Hard);
    softCurr = player.GetCurrency(ECurrencyType::Soft);
    knightName = player.GetKnightName();
    prologueDone = game.IsPrologueDone();
}

void ZRCloudSaveManager::Describe(Fields<ZRCloudSaveManager>& f) {
    f.Base<Component>();
    FIELD(m_confirmCloudDialog);
    FIELD(m_confirmLocalDialog);
    FIELD(m_confirmCloudConflictDialog);
    OPERATION(OnTakeCloudSave);
    OPERATION(OnTakeLocalSave);
    OPERATION(OnConfirmCloud);
    OPERATION(OnConfirmLocal);
    OPERATION(OnCancelChoice);
    OPERATION(OnConfirmCloudConflict);
    OPERATION(IDriveHelperDialogTrigger);
}

void ZRCloudSaveManager::OnCreated() {
    s_instance = this;
    Object().KeepAcrossScenes();
    DistrustCloud();
}

void ZRCloudSaveManager::OnFrame(float) { ZRCloudFile::Update(); }

void ZRCloudSaveManager::OnApplicationResumed() { DistrustCloud(); }

// Another device may have played on: until the cloud has been read, nothing is sent there.
void ZRCloudSaveManager::DistrustCloud() {
    SetCloudSaveNeedsChecking();
    SetCloudSaveStatusUnknown();
    Conflict().lastCloudRetrieval = DateTime::MinValue();
}

void ZRCloudSaveManager::RequestCloudSaveRead() {
    Conflict().lastCloudRetrieval = DateTime::UtcNow();
    ZRCloudFile::RequestRead([] {
        const bool wasPausedSince = GetLastCloudRetrieval() == DateTime::MinValue();
        if (!SavedGame() || wasPausedSince) return;
        SavedGame()->SetCloudSaveStatusKnown();
        SavedGame()->SetCloudSaveNeedsChecking();
    });
}

DateTime ZRCloudSaveManager::GetLastCloudRetrieval() { return Conflict().lastCloudRetrieval; }

void ZRCloudSaveManager::SetCloudSaveNeedsChecking() {
    if (SavedGame()) SavedGame()->SetCloudSaveNeedsChecking();
}

void ZRCloudSaveManager::SetCloudSaveStatusUnknown() {
    if (SavedGame()) SavedGame()->SetCloudSaveStatusUnknown();
}

void ZRCloudSaveManager::SetCloudSaveStatusKnown() {
    if (SavedGame()) SavedGame()->SetCloudSaveStatusKnown();
}

void ZRCloudSaveManager::CheckCloudSave() {
    ZRCloudSaveKeyValueStore* store = SavedGame();
    if (!store) return;
    store->CheckCloudSaveIfNeedsChecking();
    store->EndConflictWithOtherVersion(GameData::GetSaveVersion());
    if (!store->IsConflicted()) return;
    Conflict().cloud.Populate(*store->GetCloudData(), SaveInfo::SaveLocation::Cloud);
    Conflict().local.Populate(*store, SaveInfo::SaveLocation::Local);
}

bool ZRCloudSaveManager::NeedsResolve() {
    CheckCloudSave();
    return AwaitsChoice();
}

bool ZRCloudSaveManager::NeedsResolveOrResolveInProgress() { return NeedsResolve() || Conflict().flowInProgress; }

bool ZRCloudSaveManager::MayReplaceGame() {
    const ZRGPGServicesManager& account = ZRGPGServicesManager::GetInstance();
    if (account.IsInitialized() && !account.AuthenticationAttempted()) return true;
    const bool isUnread = GetLastCloudRetrieval() == DateTime::MinValue();
    return (account.IsAuthenticated() && isUnread) || ZRCloudFile::IsBeingRead() || NeedsResolveOrResolveInProgress();
}

const ZRCloudSaveManager::SaveInfo& ZRCloudSaveManager::GetCloudSaveInfo() { return Conflict().cloud; }

const ZRCloudSaveManager::SaveInfo& ZRCloudSaveManager::GetLocalSaveInfo() { return Conflict().local; }

void ZRCloudSaveManager::CheckConflicts() {
    if (!s_instance || !AwaitsChoice() || !ZRUIDialogManager::IsReady()) return;
    Conflict().flowInProgress = true;
    s_instance->StartConflictFlow();
}

void ZRCloudSaveManager::TakeCloudSave(bool takeCloud) {
    if (!s_instance) return;
    if (takeCloud) return s_instance->OnTakeCloudSave();
    s_instance->OnTakeLocalSave();
}

void ZRCloudSaveManager::OnTakeCloudSave() {
    ReplaceActiveDialog(OwnOrListed(m_confirmCloudDialog, "DialogDef_ConfirmCloudSave"));
    RecordConflictActivity("OnTakeCloudSave()");
}

void ZRCloudSaveManager::OnTakeLocalSave() {
    ReplaceActiveDialog(OwnOrListed(m_confirmLocalDialog, "DialogDef_ConfirmLocalSave"));
    RecordConflictActivity("OnTakeLocalSave()");
}

void ZRCloudSaveManager::OnConfirmCloud() {
    Conflict().flowInProgress = false;
    GameData::GetInstance().OnSetUseCloudData(true);
    RecordConflictActivity("OnConfirmCloud()");
}

void ZRCloudSaveManager::OnConfirmLocal() {
    Conflict().flowInProgress = false;
    GameData::GetInstance().OnSetUseCloudData(false);
    RecordConflictActivity("OnConfirmLocal()");
}

void ZRCloudSaveManager::OnCancelChoice() {
    ReplaceActiveDialog(m_saveConflictedDialog);
    RecordConflictActivity("OnCancelChoice()");
}

ZRCloudSaveManager::SaveInfo ZRCloudSaveManager::GetConflictedCloudSaveInfo() {
    ZRKeyValueStore store;
    if (const auto text = ZRCloudFileMigration::GetConflictFile(ZRCloudFile::kSavedGameName)) store.Load(*text);
    SaveInfo info;
    info.Populate(store, SaveInfo::SaveLocation::Cloud);
    return info;
}

void ZRCloudSaveManager::ChooseCloudConflict(std::function<void()> onConfirm) {
    if (s_instance) s_instance->OnChooseCloudConflict(std::move(onConfirm));
}

void ZRCloudSaveManager::OnChooseCloudConflict(std::function<void()> onConfirm) {
    ReplaceActiveDialog(OwnOrListed(m_confirmCloudConflictDialog, "DialogDef_ConfirmCloudConflict"));
    m_onConfirmCloudConflict = std::move(onConfirm);
}

void ZRCloudSaveManager::OnConfirmCloudConflict() {
    Conflict().flowInProgress = false;
    if (const auto onConfirm = std::exchange(m_onConfirmCloudConflict, nullptr)) onConfirm();
}

void ZRCloudSaveManager::IDriveHelperDialogTrigger() { Conflict().needToShowIDriveDialog = true; }

bool ZRCloudSaveManager::TakeNeedToShowIDriveDialog() {
    return std::exchange(Conflict().needToShowIDriveDialog, false);
}

void ZRCloudSaveManager::ShowConflictDialog(std::string_view name) {
    if (!m_saveConflictedDialog) m_saveConflictedDialog = ZRUIDialogManager::GetListedDialog(name);
    QueueOverBlur(m_saveConflictedDialog);
    RecordConflictActivity(fmt::format("{} Displayed", name));
}
