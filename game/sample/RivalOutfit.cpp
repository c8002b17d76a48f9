/*
 * Builds a knight's state for the opponent and dresses the given knight in it. The default
 * inventory comes first, as the chosen weapons then replace what it put in their slots and are
 * generated at the level the state has by then.
 */
#include "game/sample/RivalOutfit.h"

#include "engine/data/Fields.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"

void RivalOutfit::Describe(Fields<RivalOutfit>& f) {
    f.Base<Component>();
    FIELD(m_livery);
    FIELD(m_weapons);
}

void RivalOutfit::PutOn(NPCKnight& knight) const {
    GameData& data = GameData::GetInstance();
    const auto rival = std::make_shared<KnightState>();
    data.GetInventory().LoadDefaultInventory("prologue", rival.get());
    for (const ItemSubType weapon : m_weapons) {
        const WargearItemDef* def = WargearDatabase::GetItemDef(weapon);
        // A weapon the database doesn't know leaves its slot with the default.
        if (!def) continue;
        rival->GetSlot(def->slot).PopulateFromItem(data.GetItemGenerator().GenerateItem(
            def->slot, ItemQuality::Common, rival->m_level, weapon, nullptr, 0, false, 0));
    }
    rival->ApplySpecialLivery(m_livery);
    // The opponent's manager must hold the new state before the knight dresses.
    WargearManagers::Get(KnightInstance::Opponent).SetKnightState(rival);
    knight.Dress();
}
