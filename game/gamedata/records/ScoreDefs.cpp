/*
 * Describes the score tables to the data loader and answers questions about them. PostLoad builds
 * an index from id to list position, on which Get depends, and IsOfSide in turn goes through Get.
 * CalculateMissionStarXP uses the challenge list and the selected challenge instead.
 */
#include "game/gamedata/records/ScoreDefs.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"

void ScoreDef::Describe(Fields<ScoreDef>& f) {
    FIELD(m_ID);
    FIELD(m_baseScore);
    FIELD(m_xp);
    FIELD(m_multiplierIncrement);
    FIELD(m_multiplierFreezeTime);
    FIELD(m_statID);
    FIELD(m_killTotal);
    FIELD(m_swiftDeathTime);
}

void ChallengeXPDef::Describe(Fields<ChallengeXPDef>& f) {
    FIELD(m_challengeType);
    FIELD(m_xp);
    FIELD(m_star1Weight);
    FIELD(m_star2Weight);
    FIELD(m_star3Weight);
}

void ScoreDefParams::Describe(Fields<ScoreDefParams>& f) {
    FIELD(m_timeBonusScale);
    FIELD(m_healthBonusScale);
    FIELD(m_multiplierDecayRate);
    FIELD(m_multiplierDecayAccTime);
    FIELD(m_multiplierFreezeAfterCutscene);
    FIELD(m_swiftDeathBonusScale);
    FIELD(m_executionBonusScale);
    FIELD(m_killBeforeSpawnUnitsBonusScale);
}

void ScoreDefs::Describe(Fields<ScoreDefs>& f) {
    f.Base<ZRXmlResource>();
    f.Field("ScoreDefList", &ScoreDefs::m_scoreDefList).ItemsNamed("ScoreDef");
    f.Field("ChallengeXPDefs", &ScoreDefs::m_challengeXPDefs).ItemsNamed("ChallengeXPDef");
    f.Field("ScoringParams", &ScoreDefs::m_Params);
}

// The index holds positions, so it is valid as long as the list keeps its order. Clearing it first
// lets the method run again after a reload.
void ScoreDefs::PostLoad() {
    m_scoreDefDict.clear();
    for (size_t i = 0; i < m_scoreDefList.size(); ++i) {
        const std::string& id = m_scoreDefList[i].m_ID;
        // emplace keeps the first entry, so a later one with the same id stays in the list but Get
        // does not find it.
        if (!m_scoreDefDict.emplace(id, i).second) Log::Error(fmt::format("ScoreDefs: the id '{}' stands twice", id));
    }
}

const ScoreDef* ScoreDefs::Get(std::string_view id) const {
    const auto found = m_scoreDefDict.find(id);
    return found == m_scoreDefDict.end() ? nullptr : &m_scoreDefList[found->second];
}

// The match is case-sensitive, and an unknown id belongs to no side.
bool ScoreDefs::IsOfSide(std::string_view id, std::string_view side) const {
    const ScoreDef* def = Get(id);
    return def && def->m_statID.find(side) != std::string::npos;
}

int ScoreDefs::CalculateMissionStarXP(EChallengeType type, int newStars, int totalStars, int missionLevel) const {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    const SpecialMissionType special = challenge ? challenge->GetSpecialMissionType() : SpecialMissionType::None;
    const auto def = std::ranges::find(m_challengeXPDefs, type, &ChallengeXPDef::m_challengeType);
    // This must come before the weights are read, as `def` may be the end of the list.
    if (special == SpecialMissionType::Prologue || def == m_challengeXPDefs.end()) return 0;

    // An overkill mission pays the first star's share, every time.
    if (special == SpecialMissionType::Overkill) newStars = totalStars = 1;
    const float shares[] = {def->m_star1Weight, def->m_star2Weight, def->m_star3Weight};
    float weight = 0;
    // The new stars are the topmost of the total. With newStars 2 and totalStars 3, stars 2 and 3
    // pass the test, and the default weights give 0.35 + 0.4 = 0.75 of the experience. With
    // newStars 0 none passes and the result is 0.
    for (int star = 1; star <= GameDataChallenge::kMaxStars; ++star)
        if (totalStars - newStars < star && star <= totalStars) weight += shares[star - 1];
    // Rounding down happens once, on the whole product, so fractions of single stars are not lost.
    return Math::TruncateToInt(weight * GameDataLevelling::GetEnemyScalingData(missionLevel).fMissionXPScale *
                               def->m_xp);
}
