#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/gamedata/hub/GameDataEnums.h"

// What one kind of kill, kill streak or duel move is worth.
struct ScoreDef {
    static void Describe(Fields<ScoreDef>& f);

    std::string m_ID;
    int m_baseScore = 0;               // before the multiplier; 0 is not announced
    int m_xp = 0;                      // before the scale of the enemy's level
    float m_multiplierIncrement = 0;   // fills the multiplier bar, or drains it
    float m_multiplierFreezeTime = 0;  // seconds in which the bar does not decay
    std::string m_statID;              // the statistic that counts it, if any
    bool m_killTotal = false;          // counts towards kills and misses
    float m_swiftDeathTime = 0;        // seconds after appearing in which a kill earns a bonus
};

// The experience for the stars of one type of challenge.
struct ChallengeXPDef {
    static void Describe(Fields<ChallengeXPDef>& f);

    EChallengeType m_challengeType = EChallengeType::Challenge;
    float m_xp = 0;  // for all three, at level 1
    float m_star1Weight = 0.25f;
    float m_star2Weight = 0.35f;
    float m_star3Weight = 0.4f;
};

struct ScoreDefParams {
    static void Describe(Fields<ScoreDefParams>& f);

    float m_timeBonusScale = 1;  // without effect: the time bonus follows from the pace alone
    float m_healthBonusScale = 1;
    float m_multiplierDecayRate = 0.5f;         // bars per second, at full speed
    float m_multiplierDecayAccTime = 5;         // seconds to reach that speed
    float m_multiplierFreezeAfterCutscene = 3;  // seconds
    float m_swiftDeathBonusScale = 1;
    float m_executionBonusScale = 1;
    float m_killBeforeSpawnUnitsBonusScale = 1;
};

// What everything in a mission scores, from assets/data/ScoreDefs.xml.
class ScoreDefs final : public ZRXmlResource {
public:
    static void Describe(Fields<ScoreDefs>& f);
    void PostLoad() override;

    const ScoreDef* Get(std::string_view id) const;
    // Whether what is scored so fights for "Ulvek" or "Zovov". Its statistic tells: not every ID has the side's name.
    bool IsOfSide(std::string_view id, std::string_view side) const;
    const ScoreDefParams& GetScoringParams() const { return m_Params; }
    // For the stars of the selected challenge that were earned for the first time.
    int CalculateMissionStarXP(EChallengeType type, int newStars, int totalStars, int missionLevel) const;

private:
    std::vector<ScoreDef> m_scoreDefList;
    std::vector<ChallengeXPDef> m_challengeXPDefs;
    std::map<std::string, size_t, std::less<>> m_scoreDefDict;  // positions in the list
    ScoreDefParams m_Params;
};
