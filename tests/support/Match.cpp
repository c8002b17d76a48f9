/*
 * Turns a mission into a match in up to three steps: Enter begins a challenge built on the spot,
 * ChooseRival sets the opponent, and Load loads the current scene and waits for the fight.
 * ChooseMatch stops before the loading, and EnterMatch before the opponent.
 */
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

namespace match {

void Enter(const std::string& challenge) {
    const auto season = std::make_shared<PeriodicChallengeData>();
    season->m_challengeID = season->m_ChallengeDef.SpecialType = "Multiplayer";
    season->m_ChallengeDef.RetryCosts = {0};
    season->m_ChallengeState.Environment = "MP01";
    season->m_ChallengeKnight.UsePlayerKnight = true;
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(season);
    event->RefreshPeriodicChallengeData(season);
    // Throws at once, since a test that went on would be playing something other than a match.
    if (!GameData::GetInstance().BeginPeriodicChallenge(event, challenge))
        throw std::runtime_error("the match does not begin");
}

void ChooseRival(std::shared_ptr<MultiplayerOpponentData> rival) {
    // Reads the knight before the next line moves the rival away. In the reverse order the pointer
    // would be null here.
    WargearManagers::Get(KnightInstance::Opponent).SetKnightState(rival->m_knightState);
    GameData::GetInstance().GetMultiplayerData().SetCurrentOpponent(std::move(rival));
}

void Load(MissionWorld& mission) {
    // Loads whichever scene is current, so RestartAsMatch stays in the scene of the running
    // mission.
    Session().LoadScene(Global::GetCurrentScene());
    mission.Deploy();
}

}  // namespace match

std::shared_ptr<MultiplayerOpponentData> RivalOfThePrologue(const std::string& name) {
    // Each call makes a new knight and a new opponent, so two rivals share no state and a test may
    // change one freely.
    const auto knight = std::make_shared<KnightState>();
    GameData::GetInstance().GetInventory().LoadDefaultInventory("prologue", knight.get());
    return std::make_shared<MultiplayerOpponentData>(
        MultiplayerOpponentData{.KnightName = name, .KnightLevel = 1, .m_knightState = knight});
}

void EnterMatch() { match::Enter(""); }

void ChooseMatch() {
    match::Enter("V1");
    match::ChooseRival(RivalOfThePrologue("Ash"));
}

void BeginMatch(MissionWorld& mission, std::shared_ptr<MultiplayerOpponentData> rival, const std::string& challenge) {
    match::Enter(challenge);
    match::ChooseRival(std::move(rival));
    // Must come before Load, which reads the current scene.
    Global::SetCurrentScene("MP01");
    match::Load(mission);
}

void RestartAsMatch(MissionWorld& mission, const std::string& rivalName) {
    EnterMatch();
    match::ChooseRival(RivalOfThePrologue(rivalName));
    match::Load(mission);
}
