// What the items ask of records that a saved game does not hold.

#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/gamedata/records/UnlockDefs.h"

// Gives fixed answers: equipping and customising do nothing, no bonus is granted and its
// out-parameters stay untouched, no consumable is active, and every definition counts as unlocked.
void GameDataWargear::OnItemEquipped(InventoryItem&) const {}
void GameDataWargear::ReapplyCurrentCustomisation() {}
bool GameDataWargear::GetCustomisationBonus(EItemEffectType&, float&, std::string&, float&) const { return false; }
bool GameDataConsumables::IsCurrentlyActive(EConsumable) { return false; }
std::array<ItemSubType, 4> GameDataPeriodicChallengeBase::GetWeaponLoadout() const { return {}; }
UnlockState UnlockDef::GetUnlockState() { return UnlockState::Unlocked; }
// Every ID shares this one object, so changes to it show everywhere.
UnlockDef& UnlockDefs::GetUnlockDef(std::string_view) { return m_defaultDef; }
