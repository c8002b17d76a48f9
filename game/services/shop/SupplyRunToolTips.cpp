/*
 * Two tooltips whose set-up returns false while a supply run sequence is running and true
 * otherwise. The first also chooses its text on each set-up; the second leaves its text alone.
 */
#include "game/services/shop/SupplyRunToolTips.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"

void UIToolTipSupplyRunExtraTeam::Describe(Fields<UIToolTipSupplyRunExtraTeam>& f) { f.Base<ZRUIToolTip>(); }

bool UIToolTipSupplyRunExtraTeam::SetUpPositionAndText() {
    if (UIScreen_SupplyRun::RunningSequence()) return false;
    // The crate mode is tested first, so with valour crates the text speaks of crates even if a
    // free salvage is available. The label is optional, and without it the result is still true.
    const bool isForChests = UIScreen_SupplyRun::GetCurrentMode() == SingleCrateScreen::ValourCrates;
    if (m_text)
        m_text->SetText(GameText::Get(isForChests                           ? "STR_NO_VALOUR_CRATES_LEFT"
                                      : SupplyRun::IsFreeSalvageAvailable() ? "STR_TOOLTIP_DEPLOY_PAID_TEAM_NOTYET"
                                                                            : "STR_TOOLTIP_DEPLOY_PAID_TEAM"));
    return true;
}

void UIToolTipSupplyRunFreeTeam::Describe(Fields<UIToolTipSupplyRunFreeTeam>& f) { f.Base<ZRUIToolTip>(); }

bool UIToolTipSupplyRunFreeTeam::SetUpPositionAndText() { return !UIScreen_SupplyRun::RunningSequence(); }
