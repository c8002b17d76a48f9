#include "game/sample/WeaponRack.h"

#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "game/combat/effects/DamageFX.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/HUD.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"

namespace weapon_rack {

constexpr std::pair<Key, ItemSubType> kKeys[] = {
    {Key::Digit1, ItemSubType::Brennet},
    {Key::Digit2, ItemSubType::Scorva},
    {Key::Digit3, ItemSubType::Rovededu},
    {Key::Digit4, ItemSubType::BattleCannon},
    {Key::Digit5, ItemSubType::ThermalCannon},
    {Key::Digit6, ItemSubType::GatlingCannon},
    {Key::Digit7, ItemSubType::LightningCannon},
    {Key::Digit8, ItemSubType::RocketLauncher},
    {Key::Digit9, ItemSubType::MissileLauncher},
    {Key::Digit0, ItemSubType::AutoCannon},
    {Key::B, ItemSubType::Rendblade},
    {Key::F, ItemSubType::PowerFist},
};

}  // namespace weapon_rack

void WeaponRack::Describe(Fields<WeaponRack>& f) { f.Base<Component>(); }

void WeaponRack::OnFrame(float) {
    Player* walker = Game::GetWalker();
    if (!walker || !walker->IsShootingAllowed() || Player::WeaponController().State() != WeaponControlState::Idle)
        return;
    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    if (std::exchange(m_armedWalker, walker) != walker && !walker->m_CarapaceWeapon)
        Lend(ItemSubType::RocketLauncher, level);
    for (const auto& [key, weapon] : weapon_rack::kKeys)
        if (Input::WentDown(key)) Lend(weapon, level);
}

void WeaponRack::Lend(ItemSubType weapon, int level) {
    GameData& data = GameData::GetInstance();
    if (!m_knight) m_knight = std::make_shared<KnightState>(*data.GetActiveKnightState());
    data.SetActiveKnightState(m_knight, false);

    // Bare for a moment, so that the same kind comes back as a fresh weapon.
    const ItemSlot slot = WargearDatabase::GetItemDef(weapon)->slot;
    WargearManager& dresser = WargearManagers::Get(KnightInstance::Player);
    dresser.SetKnightState(m_knight);
    m_knight->GetSlot(slot).Clear();
    dresser.RefreshKnight();

    m_knight->GetSlot(slot).PopulateFromItem(
        data.GetItemGenerator().GenerateItem(slot, ItemQuality::Common, level, weapon, nullptr, 0, false, 0));
    data.GetPlayerData().RecalcStats();
    dresser.RefreshKnight();
    if (HUD* hud = HUD::GetInstance()) hud->SelectWeaponDisplays();

    // Freshly painted, it would show no more damage.
    Player* walker = Game::GetWalker();
    if (!walker || !walker->m_DamageFX) return;
    walker->FindRenderers();
    walker->m_Materials.Init(walker->Renderers, true);
    walker->m_DamageFX->Init(*walker);
}

void WeaponRack::OnDestroyed() {
    if (m_knight) GameData::GetInstance().SetActiveKnightState(nullptr, false);
}
