#pragma once

#include "engine/core/EnumNames.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

enum class PatrolRank { Rank1, Rank2, Rank3, Rank4, Rank5 };
ENUM_NAMES(PatrolRank, Rank1, Rank2, Rank3, Rank4, Rank5);

// How the last mission ended and what it brought, for the screens that follow it. "Story" includes challenges.
struct ScoreDataResults {
    int m_baseScore = 0;   // 0 after a failure
    int m_totalScore = 0;  // with both bonuses
    int m_timeBonus = 0;
    float m_timeDiffInSeconds = 0;     // events: stood longer than expected
    float m_timeBonusScale = 0;        // story: 0 to 2
    float m_actualTimePlayerStop = 0;  // seconds at the stops of a patrol or an event
    float m_expectedTimePlayerToStop = 0;
    float m_patrolTimeBonusPercentage = 0;  // the one in per cent of the other
    int m_healthBonus = 0;
    float m_healthBonusPercentage = 0;  // health left: 0 to 1, but in events whole per cent
    bool m_newHighScore = false;
    int m_numKills = 0;
    int m_numMisses = 0;

    int m_xpEarned = 0;
    int m_levelBefore = 0;
    int m_xpBefore = 0;
    bool m_levelledUp = false;
    int m_xpFromMission = 0;  // for stars or the patrol, apart from kills

    int m_softCurrencyReward = 0;  // for stars or the patrol
    int m_softCurrencySalvaged = 0;
    int m_softCurrencyAwarded = 0;  // both together
    int m_softCurrencySalvagedBaseAmount = 0;
    float m_softCurrencySalvagedVIPAndConsumableMultiplier = 1;
    float m_softCurrencySalvagedRankMultiplier = 1;
    int m_hardCurrencyReward = 0;

    PatrolRank m_patrolRank = PatrolRank::Rank1;
    float m_timeElapsed = 0;  // seconds
    ItemList m_loot;
    bool m_bonusItemEarned = false;
    ItemQuality m_bonusItemQuality = ItemQuality::Count;  // that is none
    int m_numCrates = 0;                                  // the loot and the bonus item
    int m_stars = 0;
    float m_starsWithFraction = 0;
    int m_newStars = 0;
    int m_reviveCount = 0;  // the failure screen adds to it
    bool m_showReviewGameDialog = false;
    bool m_firstTimeIntoResultsScreen = false;  // the results screen clears it
    bool m_fanfareWasPlayed = false;            // whoever comes back from the shop hears it no second time
};
