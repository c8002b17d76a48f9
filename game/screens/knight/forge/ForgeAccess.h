#pragma once

class GameDataCrafting;
class WargearAdvisor;

// What all parts of the forge's screen work with.
namespace forge {

GameDataCrafting& Pipelines();
WargearAdvisor& Advisor();  // the front end's

}  // namespace forge
