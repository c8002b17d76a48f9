/*
 * Fills two like sets of widgets from the manager's cloud and local save details when the dialog
 * opens, then highlights the button of the save with more progress. The choice goes back to
 * ZRCloudSaveManager as a flag, true for the cloud. A separate component passes the presses in the
 * confirmation dialogs on to the same manager, so the dialogs need no reference to it.
 */
#include "game/shell/dialogs/UIDialog_SaveConflict.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/shell/widgets/UIPlayerLevelDisplay.h"
#include "game/ui/screens/UINavButton.h"

namespace {

// Serves both sides, so that they can be compared line by line. A widget that is not set is passed
// over and the rest are still filled.
void ShowSaveInfo(const ZRCloudSaveManager::SaveInfo& save, UISaveConflictLevelDisplay* level, TextLabel* timeStamp,
                  TextLabel* device, TextLabel* currencies) {
    if (level) level->Setup(save.knightName, save.level, save.xpWithinLevel);
    if (timeStamp) timeStamp->SetText(Culture::ToString(save.timeStamp, "g"));
    if (device) device->SetPlainText(save.device);
    if (currencies) currencies->SetText(GameText::GetDualCurrencyString(save.hardCurr, save.softCurr));
}

}  // namespace

void UISaveConflictLevelDisplay::Describe(Fields<UISaveConflictLevelDisplay>& f) {
    f.Base<Component>();
    FIELD(m_levelText);
    FIELD(m_nameText);
    FIELD(m_xpBar);
}

void UISaveConflictLevelDisplay::Setup(std::string_view name, int level, int xpWithinLevel) {
    // Clamped before both uses, so the label and the bar agree on the level: a save at level 0 is
    // shown as level 1, and one above the cap as the cap.
    level = std::clamp(level, 1, GameDataLevelling::GetPlayerLevelCap());
    if (m_levelText) m_levelText->SetText(GameText::Format("STR_FORMAT_INT", level));
    if (m_xpBar) m_xpBar->SetFillAmount(UIPlayerLevelDisplay::BarFill(level, xpWithinLevel));
    if (m_nameText) m_nameText->SetPlainText(name);
}

void UIDialog_SaveConflict::Describe(Fields<UIDialog_SaveConflict>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_cloudSaveLevelDisplay);
    FIELD(m_cloudSaveTimeStamp);
    FIELD(m_cloudSaveDevice);
    FIELD(m_cloudSaveCurrencies);
    FIELD(m_localSaveLevelDisplay);
    FIELD(m_localSaveTimeStamp);
    FIELD(m_localSaveDevice);
    FIELD(m_localSaveCurrencies);
    FIELD(m_localSaveInfo);
    FIELD(m_localSaveNone);
    FIELD(m_useCloudButton);
    FIELD(m_useLocalButton);
    OPERATION(TakeCloudSave);
    OPERATION(TakeLocalSave);
}

void UIDialog_SaveConflict::Open() {
    ZRUIDialogBase::Open();
    const auto& cloud = ZRCloudSaveManager::GetCloudSaveInfo();
    const auto& local = ZRCloudSaveManager::GetLocalSaveInfo();
    ShowSaveInfo(cloud, m_cloudSaveLevelDisplay, m_cloudSaveTimeStamp, m_cloudSaveDevice, m_cloudSaveCurrencies);
    ShowSaveInfo(local, m_localSaveLevelDisplay, m_localSaveTimeStamp, m_localSaveDevice, m_localSaveCurrencies);
    // Exactly one of the two is asked to be active. The local widgets have been filled by then in
    // either case.
    SceneUtil::SetActive(m_localSaveInfo, local.prologueDone);
    SceneUtil::SetActive(m_localSaveNone, !local.prologueDone);

    // Pairs compare by level first and by XP only when the levels are equal: level 12 with 50 XP
    // leads level 11 with 900. If both match, neither button is highlighted. The levels are
    // compared as saved, without the clamp used for display.
    const auto lead = std::pair(cloud.level, cloud.xpWithinLevel) <=> std::pair(local.level, local.xpWithinLevel);
    if (m_useCloudButton) m_useCloudButton->SetHighlighted(lead > 0);
    if (m_useLocalButton) m_useLocalButton->SetHighlighted(lead < 0);
}

// Both answers go through the same call and differ only in the flag.
void UIDialog_SaveConflict::TakeCloudSave() { ZRCloudSaveManager::TakeCloudSave(true); }
void UIDialog_SaveConflict::TakeLocalSave() { ZRCloudSaveManager::TakeCloudSave(false); }

void CloudSaveActions::Describe(Fields<CloudSaveActions>& f) {
    f.Base<Component>();
    OPERATION(OnConfirmCloud);
    OPERATION(OnConfirmLocal);
    OPERATION(OnCancelChoice);
    OPERATION(KeepCurrentCloudSave);
    OPERATION(OnConfirmCloudConflict);
}

void CloudSaveActions::KeepCurrentCloudSave() {
    // The callback is empty because nothing here has to follow the choice.
    ZRCloudSaveManager::ChooseCloudConflict([] {});
}

void CloudSaveActions::OnConfirmCloud() {
    // Looked up at each press, since the manager may be absent; the press then does nothing. The
    // other handlers that need the instance do the same.
    if (auto* manager = ZRCloudSaveManager::GetInstance()) manager->OnConfirmCloud();
}

void CloudSaveActions::OnConfirmLocal() {
    if (auto* manager = ZRCloudSaveManager::GetInstance()) manager->OnConfirmLocal();
}

void CloudSaveActions::OnCancelChoice() {
    if (auto* manager = ZRCloudSaveManager::GetInstance()) manager->OnCancelChoice();
}

void CloudSaveActions::OnConfirmCloudConflict() {
    if (auto* manager = ZRCloudSaveManager::GetInstance()) manager->OnConfirmCloudConflict();
}
