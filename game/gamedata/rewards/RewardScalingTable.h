#pragma once

#include <pugixml.hpp>
#include <vector>

struct RewardScalingPoint {
    int m_level = 1;
    float m_multiplier = 1;
};

// How an amount grows with the level: straight lines through points of rising level, held at both ends.
class RewardScalingTable {
public:
    explicit RewardScalingTable(pugi::xml_node element);

    int ScaleValue(int input, int level) const;  // rounded to a number that reads well

private:
    float MultiplierAt(int level) const;

    std::vector<RewardScalingPoint> m_scalingPoints;
};
