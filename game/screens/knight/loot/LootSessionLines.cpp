#include <algorithm>
#include <memory>

#include "engine/core/EnumNames.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/mission/score/ScoreData.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"

namespace loot_session_lines {

void EarnByLine(Session& session, const SessionArguments& arguments) {
    const auto type = EnumFromName<ECurrencyType>(arguments.Text(0));
    if (!type) return session.Fail("there is no such currency");
    GameData::GetInstance().GetPlayerData().AddCurrency(arguments.Int(1), *type);
}

// Crates of a quality, for every slot in turn.
ItemList MakeCrates(Session& session, const SessionArguments& arguments, ItemCrateType type) {
    ItemList crates;
    const auto quality = EnumFromName<ItemQuality>(arguments.Text(0));
    if (!quality) session.Fail("there is no such quality");
    for (int i = 0; i < (arguments.Has(1) ? arguments.Int(1) : 1); ++i) {
        const auto slot = kWornSlots[i % kWornSlots.size()];
        crates.push_back(
            std::make_shared<InventoryItem>(slot, *quality, GameData::GetInstance().GetPlayerData().GetCurrentLevel()));
        crates.back()->SetAsCrate(type);
    }
    return crates;
}

void GiveCratesByLine(Session& session, const SessionArguments& arguments) {
    for (ItemPtr& crate : MakeCrates(session, arguments, ItemCrateType::Supply))
        GameData::GetInstance().GetInventory().AddItem(std::move(crate));
}

// As if an enemy had dropped them, which is luck.
void FindCratesByLine(Session& session, const SessionArguments& arguments) {
    for (ItemPtr& crate : MakeCrates(session, arguments, ItemCrateType::Weapon))
        ScoreData::GetInstance().AddLootItem(std::move(crate));
}

void GiveRewardByLine(Session& session, const SessionArguments& arguments) {
    const GameData& data = GameData::GetInstance();
    const RewardPtr reward = data.GetRewardSystem().GetRewardInstance(
        arguments.Text(0), {}, data.GetPlayerData().GetCurrentLevel(), 1, arguments.Has(1) ? arguments.Int(1) : 0);
    if (!reward) return session.Fail("there is no such reward");
    reward->Award(ItemCrateType::Bonus);
}

void OpenCratesByLine(Session& session, const SessionArguments&) {
    if (!UIScreen_OpenSalvage::EnterSalvageScreen()) session.Fail("there is nothing to open, or no way to it");
}

Finding AreCratesOpen(Session&, const SessionArguments&) {
    const UIScreen_OpenSalvage* screen = UIScreen_OpenSalvage::GetInstance();
    if (!screen || screen->GetState() != ZRUIScreenState::Active) return {false, "no crates are being opened"};
    return {screen->HasOpenedAll(), screen->HasOpenedAll() ? "all are open" : "some are still shut"};
}

}  // namespace loot_session_lines

void RegisterLootSessionLines() {
    using namespace loot_session_lines;
    SessionTable::AddAction("earn CURRENCY #AMOUNT", EarnByLine);
    SessionTable::AddAction("give crate QUALITY [#COUNT]", GiveCratesByLine);
    SessionTable::AddAction("find crate QUALITY [#COUNT]", FindCratesByLine);
    SessionTable::AddAction("give reward SET [#INDEX]", GiveRewardByLine);
    SessionTable::AddAction("open crates", OpenCratesByLine);
    SessionTable::AddCheck("crates open", AreCratesOpen);
}
