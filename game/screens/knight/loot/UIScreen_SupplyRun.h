#pragma once

#include "engine/core/PerRun.h"
#include "game/gamedata/rewards/SupplyRun.h"

// The screen on which crates are drawn one at a time.
class UIScreen_SupplyRun {
public:
    static void SetMode(SingleCrateScreen mode) { PerRun<UIScreen_SupplyRun>().m_screenMode = mode; }
    static SingleCrateScreen GetCurrentMode() { return PerRun<UIScreen_SupplyRun>().m_screenMode; }
    static UIScreen_SupplyRun* GetInstance() { return nullptr; }  // none while its screen group is not loaded
    static bool HasBeenSeen() { return false; }                   // in this run
    static bool RunningSequence() { return false; }               // a team is under way, or a chest is being brought

private:
    SingleCrateScreen m_screenMode = SingleCrateScreen::SupplyRun;
};
