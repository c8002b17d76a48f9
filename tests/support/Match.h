#pragma once

#include <memory>
#include <string>

class MissionWorld;
struct MultiplayerOpponentData;

// Enters the player's own knight for a season of duels, so that the game data takes the mission for a match. The
// opponent is left to the test.
void EnterMatch();

// The same with an opponent, up to the button that loads the arena.
void ChooseMatch();

// In the gear that the prologue lends.
std::shared_ptr<MultiplayerOpponentData> RivalOfThePrologue(const std::string& name);

// Begins a match of the season in its arena. "V1_Tutorial" is the one that also teaches.
void BeginMatch(MissionWorld& mission, std::shared_ptr<MultiplayerOpponentData> rival,
                const std::string& challenge = "V1");

// Begins the running mission again as a match. A spawner with the flag "NPCKnight" brings the rival.
void RestartAsMatch(MissionWorld& mission, const std::string& rivalName);
