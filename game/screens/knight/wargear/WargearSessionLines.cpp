#include <fmt/format.h>

#include "engine/canvas/UIRect.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"

namespace wargear_session_lines {

constexpr float kPatience = 5;  // seconds, for panels to slide in

void Play(Session& session, std::string_view line) { SessionTable::Bind (*SplitSessionLine(line))(session); }

bool IsReachable(std::string_view target) { return Onlooker::AimAt(target).point.has_value(); }

void WaitAndTap(Session& session, const std::string& target) {
    session.PlayUntil([&] { return IsReachable(target); }, kPatience);
    Play(session, fmt::format("tap \"{}\"", target));
}

// A talk that opens over the page, read and tapped away.
void EndTalk(Session& session) {
    for (int page = 0; page < 9 && IsReachable("UIDialog_StoryPopup/Continue"); ++page) {
        Play(session, "tap \"UIDialog_StoryPopup/Continue\"");
        session.Play(1);
    }
}

// The topmost of the list that is shown.
std::string FirstRow(Session& session) {
    const InventoryItemListEntry* first = nullptr;
    const auto height = [](const InventoryItemListEntry* row) {
        return row->Object().Get<UIRect>()->ScreenRect().Center().y;
    };
    for (const auto* row : Scenes::FindAll<InventoryItemListEntry>())
        if (IsReachable(row->Object().Name()) && (!first || height(row) > height(first))) first = row;
    if (!first) session.Fail("the list is empty");
    return first->Object().Name();
}

// Slot after slot whose arrow says that something stronger lies in store, which then is at the top of its list.
void PutOnTheStrongest(Session& session, const SessionArguments&) {
    for (const char* slot :
         {"Helm", "Gun", "Pauldrons", "Cannon", "Chest", "Melee", "Carapace", "CarapaceWeapon", "Legs", "Shield"}) {
        if (Onlooker::Targets(fmt::format("Grid/{}/Stronger", slot)).empty()) continue;
        WaitAndTap(session, fmt::format("Grid/{}", slot));
        session.Play(1);
        EndTalk(session);
        WaitAndTap(session, FirstRow(session));
        WaitAndTap(session, "CompareButtons/Equip");
        session.Play(1);
        EndTalk(session);
    }
}

}  // namespace wargear_session_lines

void RegisterWargearSessionLines() {
    SessionTable::AddAction("put on the strongest", wargear_session_lines::PutOnTheStrongest);
}
