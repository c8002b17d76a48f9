#include "tests/support/Match.h"

#include <stdexcept>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/PeriodicChallengeData.h"

void EnterMatch() {
    const auto season = std::make_shared<PeriodicChallengeData>();
    season->m_challengeID = season->m_ChallengeDef.SpecialType = "Multiplayer";
    season->m_ChallengeDef.RetryCosts = {0};
    season->m_ChallengeState.Environment = "MP01";
    season->m_ChallengeKnight.UsePlayerKnight = true;
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(season);
    event->RefreshPeriodicChallengeData(season);
    if (!GameData::GetInstance().BeginPeriodicChallenge(event)) throw std::runtime_error("the match does not begin");
}
