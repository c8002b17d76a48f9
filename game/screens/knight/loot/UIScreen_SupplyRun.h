#pragma once

#include "engine/core/PerRun.h"
#include "game/gamedata/rewards/SupplyRun.h"

// The screen on which crates are drawn one at a time.
class UIScreen_SupplyRun {
public:
    static void SetScreenMode(SingleCrateScreen mode) { PerRun<UIScreen_SupplyRun>().m_screenMode = mode; }
    static SingleCrateScreen GetScreenMode() { return PerRun<UIScreen_SupplyRun>().m_screenMode; }

private:
    SingleCrateScreen m_screenMode = SingleCrateScreen::SupplyRun;
};
