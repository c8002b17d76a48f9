#include "game/screens/knight/loot/SalvageTeamPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/ui/screens/UINavButtonBadges.h"

void SalvageTeamPanel::Describe(Fields<SalvageTeamPanel>& f) {
    f.Base<TimeBasedClickablePanel>();
    FIELD(m_infoFreeSupplyReady).Required();
    FIELD(m_infoSupplyAvailable).Required();
    FIELD(m_infoSupplyNotReady).Required();
}

void SalvageTeamPanel::UpdateComponents() {
    const bool ready = SupplyRun::IsFreeSalvageAvailable();
    const bool allCollected = SupplyRun::IsCollectedAllRewards(SingleCrateScreen::SupplyRun);
    m_badge->SetState(ready, 1, true);
    m_timer->SetState(!ready, ready ? TimeSpan::Zero() : SupplyRun::GetLeftTime(), false, false);
    m_infoFreeSupplyReady->SetActive(ready);
    m_infoSupplyNotReady->SetActive(!ready && allCollected);
    m_infoSupplyAvailable->SetActive(!ready && !allCollected);
}
