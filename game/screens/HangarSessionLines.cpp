// What a player does between missions. These lines tap only what the screens show, so they hold whatever luck brings.
#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/UIRect.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "engine/widgets/Selectable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/screens/knight/wargear/WargearItemSlotButton.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace hangar_lines {

constexpr float kPatience = 5;  // seconds, for panels to slide in
constexpr int kMostMissionsBetween = 25;
constexpr int kMostInStore = 50;  // items; a full armoury takes in no more
constexpr int kMissionsAnEvening = 4;

void Play(Session& session, std::string_view line) { SessionTable::Play(session, line); }
bool IsReachable(std::string_view target) { return Onlooker::AimAt(target).point.has_value(); }
std::string CurrentScreen() { return ZRUIScreenManager::GetInstance().GetCurrentScreenName(); }
void Tap(Session& session, std::string_view target) { Play(session, fmt::format("tap \"{}\"", target)); }

void WaitAndTap(Session& session, std::string_view target) {
    session.PlayUntil([&] { return IsReachable(target); }, kPatience);
    Tap(session, target);
}

void Enter(Session& session, std::string_view button, std::string_view screen) {
    WaitAndTap(session, button);
    Play(session, fmt::format("wait screen {}", screen));
    Play(session, "hear out");
}

void GoHome(Session& session) {
    for (int page = 0; page < 5 && CurrentScreen() != "Home"; ++page) {
        Play(session, "key Escape");
        session.Play(1);
    }
    Play(session, "come home and see to all");
}

std::vector<const InventoryItemListEntry*> ShownRows() {
    std::vector<const InventoryItemListEntry*> rows;
    for (const auto* row : Scenes::FindAll<InventoryItemListEntry>())
        if (IsReachable(row->Object().Name())) rows.push_back(row);
    return rows;
}

std::string FirstRow(Session& session) {
    const std::vector<const InventoryItemListEntry*> rows = ShownRows();
    if (rows.empty()) session.Fail("the list is empty");
    const auto height = [](const auto* row) { return row->Object().template Get<UIRect>()->ScreenRect().Center().y; };
    return (*std::ranges::max_element(rows, {}, height))->Object().Name();
}

// Of the forge's list, whose scrap buttons have to be held.
void ScrapTheWeakest(Session& session, int count) {
    for (int i = 0; i < count; ++i) {
        const std::vector<const InventoryItemListEntry*> rows = ShownRows();
        if (rows.empty()) return;
        const auto score = [](const auto* row) { return row->GetItem()->CalcGearScore(); };
        const std::string row = (*std::ranges::min_element(rows, {}, score))->Object().Name();
        if (!IsReachable(row + "/Main/Scrap")) return;
        Play(session, fmt::format("hold \"{}/Main/Scrap\" 1.5", row));
        session.Play(0.5);
        if (!ZRUIDialogManager::GetActiveDialog()) continue;
        Play(session, "key Escape");  // it is the last of its kind
        return session.Play(1);
    }
}

// Slot after slot whose arrow says that something stronger lies in store, which then is at the top of its list.
void PutOnTheStrongest(Session& session, const SessionArguments&) {
    for (const char* slot :
         {"Helm", "Gun", "Pauldrons", "Cannon", "Chest", "Melee", "Carapace", "CarapaceWeapon", "Legs", "Shield"}) {
        if (Onlooker::Targets(fmt::format("Grid/{}/Stronger", slot)).empty()) continue;
        WaitAndTap(session, fmt::format("Grid/{}", slot));
        Play(session, "hear out");
        WaitAndTap(session, FirstRow(session));
        WaitAndTap(session, "CompareButtons/Equip");
        session.Play(1);
        Play(session, "hear out");
    }
}

const ItemSlotCondition* WhatFallsShort(const GameDataChallenge& challenge) {
    const GameDataLevelEntryConditions& conditions = challenge.GetEntryConditions();
    for (const ItemPtr& item : GameData::GetInstance().GetInventory().GetEquippedItems()) {
        const ItemSlotCondition* own = conditions.GetSubTypeCondition(item->GetSubType());
        if (!own) own = conditions.GetLowestSlotCondition(item->GetSlot());
        if (own && (own->m_subType != item->GetSubType() || item->CalcGearScore() < own->m_gearScore)) return own;
    }
    return nullptr;
}

// As far as the wargear screen, if the mission asks for wargear.
void Prepare(Session& session, const GameDataChallenge& challenge) {
    const GameDataLevel& level = challenge.GetLevel();
    const std::string button = "MissionButton" + level.GetID();
    Enter(session, "March/ToCampaignMap", "CampaignMap");
    if (challenge.IsPatrol()) Tap(session, "TogglePatrols");
    session.Play(1);
    Play(session, "hear out");
    for (const char* way : {"Previous", "Next"})
        for (int page = 0; page < 3 && !IsReachable(button) && IsReachable(way); ++page) {
            Tap(session, way);
            session.Play(1);
        }
    Enter(session, button, "MissionDetails");
    const std::string task = fmt::format("ObjectiveButton{}", level.GetChallengeIndex(challenge.GetID()));
    if (IsReachable(task)) Tap(session, task);
    session.Play(0.5);
    if (IsReachable("Ready")) return Tap(session, "Ready");
    Enter(session, "Deploy", "Wargear");
    session.Play(1);
}

void PlayChallenge(Session& session, const GameDataChallenge& challenge) {
    Prepare(session, challenge);
    if (CurrentScreen() == "Wargear") Tap(session, "EnterMission");
    if (!session.PlayUntil([] { return CurrentScreen() == "PreMission"; }, 60))
        session.Fail(fmt::format("{} does not begin; {}", challenge.GetLevel().GetID(), Onlooker::ListShownTexts()));
    Play(session, "deploy");
    Play(session, "finish skilled");
    session.Play(2);
    if (IsReachable("FailureScreen/Buttons/Leave")) {
        Tap(session, "FailureScreen/Buttons/Leave");
        session.Play(1);
        if (IsReachable("ButtonA")) Tap(session, "ButtonA");
    }
    Play(session, "come home and see to all");
}

void PlayByName(Session& session, const SessionArguments& arguments) {
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(arguments.Text(0));
    const GameDataChallenge* challenge =
        level ? arguments.Has(1) ? level->GetChallenge(arguments.Text(1)) : level->GetChallenge(0) : nullptr;
    if (!challenge) return session.Fail("there is no such mission");
    PlayChallenge(session, *challenge);
}

// Takes what is done off the anvil, which then is worn.
bool TakeForged(Session& session) {
    if (!IsReachable("Completed/Equip")) return false;
    Tap(session, "Completed/Equip");
    Play(session, "wait crates open within 30");
    session.Play(1);
    WaitAndTap(session, "OpenSalvage/Continue");
    session.PlayUntil([] { return CurrentScreen() != "OpenSalvage"; }, kPatience);  // to the forge, or to the wargear
    session.Play(1);
    if (!ZRUIDialogManager::GetActiveDialog()) return true;
    Play(session, "key Escape");  // a full armoury
    session.Play(1);
    return true;
}

// With whatever cast was chosen. Gold hurries what was paid in ore, and where the ore falls short, the forge asks for
// the gold at once: either way "ButtonA" agrees. Says whether something new is worn.
bool FillAndForge(Session& session) {
    const int surplus = GameData::GetInstance().GetInventory().GetNumNonCrates() - kMostInStore;
    if (GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Scrapping)) ScrapTheWeakest(session, surplus);
    for (const char* step : {"Preparing/AutoFill", "Preparing/Forge", "InProgress/Hurry", "ButtonA"}) {
        if (IsReachable(step)) Tap(session, step);
        session.Play(1);
        Play(session, "hear out");
    }
    return TakeForged(session);
}

// Puts spare wargear into the fire for a better piece of that kind. Says whether something new is worn.
bool Forge(Session& session, ItemSubType wanted) {
    Enter(session, "Bay/ToCrafting", "Crafting");
    bool isDone = TakeForged(session);
    const std::string cast = fmt::format("Template ({})", EnumName(wanted));
    if (!isDone && !Onlooker::Targets(cast).empty()) {
        Play(session, fmt::format("scroll to \"{}\"", cast));
        WaitAndTap(session, cast);
        session.Play(1);
        isDone = FillAndForge(session);
    }
    GoHome(session);
    return isDone;
}

// On the way into the mission, each slot that falls short says what would help. An upgrade is done at once.
void Upgrade(Session& session, const GameDataChallenge& challenge) {
    Prepare(session, challenge);
    while (const ItemSlotCondition* lacking = WhatFallsShort(challenge)) {
        for (const auto* button : Scenes::FindAll<WargearItemSlotButton>())
            if (button->GetSlotType() == lacking->m_slot) Tap(session, "Grid/" + button->Object().Name());
        session.Play(1);
        if (!IsReachable("WargearAdvisorHotlink_UpgradeItem")) {
            // From here, the forge knows how strong the new piece has to be.
            if (IsReachable("WargearAdvisorHotlink_CraftNewItem")) {
                Enter(session, "WargearAdvisorHotlink_CraftNewItem", "Crafting");
                session.Play(1);
                FillAndForge(session);
            }
            break;
        }
        Enter(session, "WargearAdvisorHotlink_UpgradeItem", "Crafting");
        session.Play(1);
        WaitAndTap(session, "Offer/Upgrade");
        if (!session.PlayUntil([] { return IsReachable("Done/OK"); }, 10)) {  // too dear
            Play(session, "key Escape");
            break;
        }
        Tap(session, "Done/OK");
        Play(session, "wait screen Wargear");
        session.Play(1);
    }
    GoHome(session);
}

// What a player would take on next: a task that is still to be won and that the knight is fit for, or else a patrol, or
// whatever has fewest stars; never the same twice in a row.
const GameDataChallenge& WhatToPlay(const GameDataChallenge* last) {
    const GameDataChallenge *easiest = nullptr, *patrol = nullptr;
    for (GameDataLevel* level : GameDataUnlocking::GetUnlockedLevels())
        for (const auto& challenge : level->GetChallenges()) {
            if (challenge->IsPatrol() && challenge->AsPatrol()->HasRecharged()) patrol = challenge.get();
            const bool isOpen = !challenge->IsPatrol() && level->GetID() != "FD01" && challenge->GetUnlocked();
            if (!isOpen || challenge.get() == last || WhatFallsShort(*challenge)) continue;
            if (!easiest || challenge->GetBestStars() < easiest->GetBestStars()) easiest = challenge.get();
        }
    return patrol && (!easiest || easiest->GetBestStars() > 0) ? *patrol : *easiest;
}

// One that is greyed out can be reached, too.
bool IsOffered(std::string_view button) {
    const std::vector<SceneObject*> targets = Onlooker::Targets(button);
    return IsReachable(button) && std::ranges::any_of(targets, [](const SceneObject* target) {
               const auto* selectable = target->GetAbove<Selectable>();
               return selectable && selectable->CanAct();
           });
}

struct Waiting {
    std::vector<std::string_view> way;
    std::string_view take;
};

// What costs nothing: rewards of quests, the day's supplies, the salvage team's find and free drops.
void TakeWhatWaits(Session& session, const SessionArguments&) {
    const Waiting all[] = {{{"ToQuests"}, "Collect"},
                           {{"ToLoyaltyReward"}, "Claim"},
                           {{"ToLootScreen", "ToSupplyRun"}, "Free"},
                           {{"Bay/ToCrafting", "ToSupplyDrops"}, "Open Free"}};
    for (const Waiting& waiting : all)
        for (bool isMore = true; isMore;) {
            for (std::string_view button : waiting.way) {
                if (IsReachable(button)) Tap(session, button);
                session.Play(2);
            }
            isMore = IsOffered(waiting.take);
            if (isMore) Tap(session, waiting.take);
            Play(session, "come home and see to all");
        }
}

// The game stays open behind other things, and what is in the fire gets done.
void Sleep(Session& session) {
    for (const char* line :
         {"pause", "step 1", "skip 9 hours", "resume", "come home and see to all", "take what waits"})
        Play(session, line);
}

void GetFit(Session& session, const SessionArguments& arguments) {
    GameDataLevel* level = GameData::GetInstance().GetLevelByID(arguments.Text(0));
    const GameDataChallenge* challenge =
        level ? level->GetChallenge(arguments.Has(1) ? arguments.Text(1) : "Story") : nullptr;
    if (!challenge) return session.Fail("there is no such mission");
    const GameDataChallenge* last = nullptr;
    for (int missions = 0;;) {
        Enter(session, "Bay/ToWargear", "Wargear");
        session.Play(1);
        Play(session, "put on the strongest");
        GoHome(session);
        if (WhatFallsShort(*challenge) && GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade))
            Upgrade(session, *challenge);
        const ItemSlotCondition* lacking = WhatFallsShort(*challenge);
        if (!lacking && level->GetUnlocked())
            return fmt::print("fit for {} {} after {} missions\n", level->GetID(), challenge->GetID(), missions);
        const std::string why = lacking
                                    ? fmt::format("lacks {} of {}", EnumName(lacking->m_subType), lacking->m_gearScore)
                                    : "is still shut";
        fmt::print("{} {}\n", level->GetID(), why);
        if (lacking && Forge(session, lacking->m_subType)) continue;
        if (missions == kMostMissionsBetween) session.Fail(fmt::format("{} {}", level->GetID(), why));
        last = &WhatToPlay(last);
        PlayChallenge(session, *last);
        if (++missions % kMissionsAnEvening == 0) Sleep(session);
    }
}

}  // namespace hangar_lines

void RegisterHangarSessionLines() {
    SessionTable::AddAction("put on the strongest", hangar_lines::PutOnTheStrongest);
    SessionTable::AddAction("play LEVEL [CHALLENGE]", hangar_lines::PlayByName);
    SessionTable::AddAction("take what waits", hangar_lines::TakeWhatWaits);
    SessionTable::AddAction("get fit for LEVEL [CHALLENGE]", hangar_lines::GetFit);
}
