#pragma once

#include "game/items/Forward.h"

class GameDataCrafting;
class WargearAdvisor;

// What all parts of the forge's screen work with.
namespace forge {

GameDataCrafting& Pipelines();
WargearAdvisor& Advisor();  // the front end's

// Takes the finished item out, in a crate. It counts for quests and achievements. None while it is still forged.
ItemPtr Collect(int pipeline);

}  // namespace forge
