#include "game/screens/knight/forge/ForgeAccess.h"

#include "game/gamedata/hub/GameData.h"
#include "game/shell/FrontEnd.h"

GameDataCrafting& forge::Pipelines() { return GameData::GetInstance().GetCraftingData(); }

WargearAdvisor& forge::Advisor() { return FrontEnd::GetInstance()->GetWargearAdvisor(); }
