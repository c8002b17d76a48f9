#pragma once

#include <string>

class MissionWorld;

// Enters the player's own knight for a season of duels, so that the game data takes the mission for a match. The
// opponent is left to the test.
void EnterMatch();

// Begins the running mission again as a match. A spawner with the flag "NPCKnight" brings the rival.
void RestartAsMatch(MissionWorld& mission, const std::string& rivalName);
