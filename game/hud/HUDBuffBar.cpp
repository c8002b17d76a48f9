/*
 * Switches each boost's sign on or off by asking the game data whether that boost is active, and
 * draws an item effect's icon with a fill that follows its timer. No state is kept between calls,
 * so a sign is only as fresh as the last Process.
 */
#include "game/hud/HUDBuffBar.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/ItemEffects.h"

void HUDConsumable::Describe(Fields<HUDConsumable>& f) {
    f.Base<Component>();
    FIELD(m_consumable);
}

void HUDBuff::Describe(Fields<HUDBuff>& f) {
    f.Base<Component>();
    FIELD(m_icon).Required();
    FIELD(m_iconFill).Required();
}

void HUDBuff::Process(const ItemEffect& effect, const std::shared_ptr<Sprite>& icon) {
    m_icon->SetSprite(icon);
    // Both images carry the same picture, but only this one is cut by the timer.
    m_iconFill->SetSprite(icon);
    m_iconFill->SetFillAmount(effect.GetNormalizedTimer());
}

void HUDBuffBar::Describe(Fields<HUDBuffBar>& f) {
    f.Base<Component>();
    FIELD(m_consumables).Required();
}

void HUDBuffBar::Process(float) {
    GameDataConsumables& consumables = GameData::GetInstance().GetConsumables();
    for (const HUDConsumable* sign : m_consumables)
        sign->Object().SetActive(consumables.IsCurrentlyActive(sign->m_consumable));
}
