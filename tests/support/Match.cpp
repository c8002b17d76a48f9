#include "tests/support/Match.h"

#include <stdexcept>

#include "engine/session/Session.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/shell/Global.h"
#include "tests/support/MissionWorld.h"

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

void RestartAsMatch(MissionWorld& mission, const std::string& rivalName) {
    EnterMatch();
    GameData& data = GameData::GetInstance();
    const auto rival = std::make_shared<KnightState>();
    data.GetInventory().LoadDefaultInventory("prologue", rival.get());
    WargearManagers::Get(KnightInstance::Opponent).SetKnightState(rival);
    data.GetMultiplayerData().SetCurrentOpponent(std::make_shared<MultiplayerOpponentData>(
        MultiplayerOpponentData{.KnightName = rivalName, .KnightLevel = 1, .knightState = rival}));
    Session().LoadScene(Global::GetCurrentScene());
    mission.Deploy();
}
