#include "game/liveops/dailyrewards/ZRDailyRewardsDebugUI.h"

#include "engine/data/Fields.h"

void ZRDailyRewardsDebugUI::Describe(Fields<ZRDailyRewardsDebugUI>& f) { f.Base<Component>(); }

void ZRDailyRewardsDebugUI::OnCreated() {
    s_instance = this;
    Destroy();
}
