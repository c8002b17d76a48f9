#pragma once

#include <string_view>

class MissionWorld;

// Begins an event of the game's own server as a mission, in its occurrence of that number. Returns in the first frame
// of the fight.
void BeginServerEvent(MissionWorld& mission, std::string_view id, int number);
