#pragma once

// Hands out the reward of each day, where the game has one.
class ZRDailyRewardsManager {
public:
    static ZRDailyRewardsManager* GetInstance() { return nullptr; }

    void OnLoadNewSaveGame() {}
    void OnHitTriggerPoint() {}
    int GetNumAvailableDailyRewards() const { return 0; }
    void ToggleDebugUI() {}
};
