/*
 * Lets session scripts hand items to the player and check what is owned or worn, working directly
 * on the GameData singleton. RegisterItemSessionLines ties each line pattern to a handler, which
 * turns the words into enum members through MemberOfLine. An action changes the inventory and asks
 * for a save, while a check returns a Finding with its verdict and a text of what was found.
 */
#include <fmt/format.h>

#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"

namespace item_lines {

template <class E>
E MemberOfLine(Session& session, const std::string& name) {
    const std::optional<E> member = EnumFromName<E>(name);
    // The read below needs a member, so it relies on Fail not returning.
    if (!member) session.Fail("there is no " + name);
    return *member;
}

void GiveItems(Session& session, const SessionArguments& arguments) {
    const auto subType = MemberOfLine<ItemSubType>(session, arguments.Text(0));
    const auto quality = MemberOfLine<ItemQuality>(session, arguments.Text(1));
    GameData& data = GameData::GetInstance();
    const int count = arguments.Has(3) ? arguments.Int(3) : 1;
    // A count of 0 or less adds nothing, though a save is still requested.
    for (int i = 0; i < count; ++i) {
        // The slot comes from the definition of the subtype, so a script cannot pair a subtype
        // with another slot.
        const ItemPtr item = data.GetItemGenerator().GenerateItem(
            WargearDatabase::GetItemDef(subType)->slot, quality, arguments.Int(2), subType, nullptr,
            /*statBias*/ 0, /*allowNamedItems*/ false, /*pvpItemChance*/ 0);
        item->SetNew(true);
        data.GetInventory().AddItem(item);
    }
    data.RequestSaveGame();
}

Finding CheckOwned(Session& session, const SessionArguments& arguments) {
    const auto subType = MemberOfLine<ItemSubType>(session, arguments.Text(0));
    const size_t count = GameData::GetInstance().GetInventory().GetItemListBySubType(subType, true, false).size();
    return {static_cast<int>(count) == arguments.Int(1), fmt::format("the player owns {}", count)};
}

Finding CheckWorn(Session& session, const SessionArguments& arguments) {
    const auto slot = MemberOfLine<ItemSlot>(session, arguments.Text(0));
    const ItemPtr item = GameData::GetInstance().GetInventory().GetEquippedItem(slot);
    if (!item) return {false, "nothing is worn there"};
    // Without the third argument any gear score will do.
    const bool matches = EnumName(item->GetSubType()) == arguments.Text(1) &&
                         (!arguments.Has(2) || item->CalcGearScore() == arguments.Int(2));
    return {matches,
            fmt::format("{} of gear score {} is worn there", EnumName(item->GetSubType()), item->CalcGearScore())};
}

}  // namespace item_lines

void RegisterItemSessionLines() {
    // Handlers read the words in capitals by position, from 0: here LEVEL is 2 and the optional
    // COUNT is 3. Reordering a pattern means renumbering its handler.
    SessionTable::AddAction("give item SUBTYPE QUALITY #LEVEL [#COUNT]", item_lines::GiveItems);
    SessionTable::AddCheck("owned SUBTYPE #COUNT", item_lines::CheckOwned);
    SessionTable::AddCheck("worn SLOT SUBTYPE [#GEARSCORE]", item_lines::CheckWorn);
}
