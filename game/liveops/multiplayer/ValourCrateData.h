#pragma once

#include <string>
#include <vector>

// What valour chests hold this season, and what they cost in medals.
class ValourCrateData {
public:
    explicit ValourCrateData(std::string rewardSet = {}, std::vector<int> costs = {})
        : rewardID(std::move(rewardSet)), crateCostList(std::move(costs)) {}

    void SetSeed(int seed);  // a seed other than the player's last one starts the chests afresh
    const std::string& GetRewardID() const { return rewardID; }
    int GetRewardSeed() const { return rewardSeed; }
    const std::vector<int>& GetCosts() const { return crateCostList; }

private:
    std::string rewardID;
    int rewardSeed = 0;
    std::vector<int> crateCostList;
};
