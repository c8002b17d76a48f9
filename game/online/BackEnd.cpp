/*
 * Answers with the knight's name and ignores whether the account name is wanted.
 */
#include "game/online/BackEnd.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"

std::string BackEnd::GetPlayerSocialName(bool) const { return GameData::GetInstance().GetPlayerData().GetKnightName(); }
