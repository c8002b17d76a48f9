#pragma once

// Enters the player's own knight for a season of duels, so that the game data takes the mission for a match. The
// opponent is left to the test.
void EnterMatch();
