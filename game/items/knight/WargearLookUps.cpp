#include "game/items/knight/WargearLookUps.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"

WargearLookUps::UnlockRank WargearLookUps::RankOf(std::string_view unlockId) {
    if (unlockId.empty()) return UnlockRank::Unlocked;
    UnlockDef& def = GameData::GetInstance().GetUnlockDefs().GetUnlockDef(unlockId);
    switch (def.GetUnlockState()) {
    case UnlockState::Unlocked: return UnlockRank::Unlocked;
    case UnlockState::CurrencyLocked:
        return def.m_hardCurrency > 0 ? UnlockRank::ForHardCurrency : UnlockRank::ForSoftCurrency;
    case UnlockState::ProgressLocked: break;
    }
    return UnlockRank::ByProgress;
}
