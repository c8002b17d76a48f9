#include "game/screens/knight/loot/SupplyDropPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/items/Inventory.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace supply_drop_panel {

std::string_view TextOf(SupplyDropPanel::PanelDisableReason reason) {
    using enum SupplyDropPanel::PanelDisableReason;
    switch (reason) {
    case NoValidTimerDuration: return "STR_PC_UNAVAILABLE_DIALOG_HEADER";
    case FTUENotCompleted: return "STR_TOOLTIP_PROGRESS";
    case InventoryFull: return "STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE_FULLINV";
    }
    return {};
}

}  // namespace supply_drop_panel

void SupplyDropPanel::Describe(Fields<SupplyDropPanel>& f) {
    f.Base<TimeBasedClickablePanel>();
    FIELD(m_infoText).Required();
    FIELD(m_crateGreenUncommon);
    FIELD(m_crateBlueRare);
    FIELD(m_cratePurpleEpic);
    FIELD(m_overlayIfDisabled).Required();
    FIELD(m_disablePanelText).Required();
}

void SupplyDropPanel::OnCreated() { m_zrScreenButton = Object().Get<ZRUIScreenButton>(); }

void SupplyDropPanel::UpdateComponents() {
    const FreeSupplyDropManager* drops = FreeSupplyDropManager::Instance();
    if (!drops || !drops->HasValidSupplyDropTimerDuration())
        return DisablePanel(PanelDisableReason::NoValidTimerDuration);
    if (!SupplyDrop::IsFTUECompleted()) return DisablePanel(PanelDisableReason::FTUENotCompleted);
    if (!GameData::GetInstance().GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard))
        return DisablePanel(PanelDisableReason::InventoryFull);
    EnableAndSetupPanel();
}

void SupplyDropPanel::DisablePanel(PanelDisableReason reason) {
    m_overlayIfDisabled->SetActive(true);
    if (m_zrScreenButton) m_zrScreenButton->SetInteractable(false);
    m_infoText->SetText("");
    m_disablePanelText->SetText(GameText::Get(supply_drop_panel::TextOf(reason)));
    ShowCrates(false, false, false);
    m_badge->SetState(false, 0, false);
    m_timer->SetState(false);
}

void SupplyDropPanel::EnableAndSetupPanel() {
    using enum SupplyDropType;
    m_overlayIfDisabled->SetActive(false);
    if (m_zrScreenButton) m_zrScreenButton->SetInteractable(true);

    FreeSupplyDropManager& drops = *FreeSupplyDropManager::Instance();
    const int uncommon = drops.GetNumFreeSupplyDropsForCollection(Uncommon);
    const int rare = drops.GetNumFreeSupplyDropsForCollection(Rare);
    const int epic = drops.GetNumFreeSupplyDropsForCollection(Epic);
    const int ready = uncommon + rare + epic;
    m_badge->SetState(ready > 0, ready, true);
    if (ready > 0) {
        m_infoText->SetText(
            GameText::Get(ready == 1 ? "STR_LOOT_SCREEN_SUPPLY_INFO_1" : "STR_LOOT_SCREEN_SUPPLY_INFO_2"));
        ShowCrates(uncommon > 0, rare > 0, epic > 0);
        return m_timer->SetState(false);
    }

    TimeSpan wait;
    const SupplyDropType next = drops.GetNextFreeSupplyDrop(wait);
    m_infoText->SetText(next == Undefined ? "ERROR - Please contact Customer Support"
                                          : GameText::Get("STR_LOOT_SCREEN_SUPPLY_INFO_3"));
    ShowCrates(next == Uncommon, next == Rare, next == Epic);
    m_timer->SetState(next != Undefined, wait, false, false);
}

void SupplyDropPanel::ShowCrates(bool showUncommon, bool showRare, bool showEpic) {
    SceneUtil::SetActive(m_crateGreenUncommon, showUncommon);
    SceneUtil::SetActive(m_crateBlueRare, showRare);
    SceneUtil::SetActive(m_cratePurpleEpic, showEpic);
}
