#pragma once

#include <string>

#include "engine/core/EnumNames.h"

enum class ECurrencyType { Soft, Hard, ValourMedal, Count };
ENUM_NAMES(ECurrencyType, Soft, Hard, ValourMedal, Count)

// The player's profile; so far that of one who has not played.
class GameDataPlayer {
public:
    int GetCurrency(ECurrencyType) const { return 0; }

    int m_iPlayerLevel = 1;
    int m_iLevelXP = 0;
    std::string m_knightName;
};
