#include <fmt/ranges.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <set>

#include "engine/app/Engine.h"
#include "engine/core/WallClock.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/host/Game.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

// What a player comes across from the first window on, also over restarts.
namespace career_lines {

// Things go by their kind and name: "screen Home", "dialog UIDialog_Info", "feature Quests".
struct Career {
    std::set<std::string> listed;  // what there is to meet
    std::set<std::string> met;
    std::set<std::string> excused;
    WallClock::Moment begun;
    double secondsPlayed = 0;
    std::string screen;
    std::string way;  // "way from CampaignMap to MissionDetails", until there is another screen
    int frame = 0;
};

struct Use {
    FeatureAccess feature;
    std::string_view sight;  // which counts while the feature is open
};

// Where a feature has a page of its own, the button that leads there is no use yet. A feature that is missing here has
// nothing to be used.
constexpr Use kUses[] = {
    {FeatureAccess::Customisation, "screen Customise"},
    {FeatureAccess::Wargear, "screen Wargear"},
    {FeatureAccess::BackOutOfMissionDetails, "way from MissionDetails to CampaignMap"},
    {FeatureAccess::DetailedEquip, "object CompareButtons/Equip"},
    {FeatureAccess::Crafting, "screen Crafting"},
    {FeatureAccess::FullCrafting, "object Completed/Equip"},
    {FeatureAccess::OtherWargearButtons, "dialog AlreadyEquipped"},
    {FeatureAccess::CraftingUpgrade, "object Offer/Upgrade"},
    {FeatureAccess::SupplyRun, "screen SupplyRun"},
    {FeatureAccess::Scrapping, "toast UIScrapCompleteNotification"},
    {FeatureAccess::Quests, "screen Quests"},
    {FeatureAccess::DailyChallenge, "fight event"},
    {FeatureAccess::Patrols, "fight patrol"},
    {FeatureAccess::Codex, "screen Codex"},
    {FeatureAccess::Consumables, "object PreMission/Blessings"},
    {FeatureAccess::IntegrityDegradation, "dialog UIDialog_RepairKnight"},
    {FeatureAccess::News, "screen News"},
    {FeatureAccess::SubMissionsSlot1, "fight 1"},
    {FeatureAccess::SubMissionsSlot2, "fight 2"},
    {FeatureAccess::SubMissionsSlot3, "fight 3"},
    {FeatureAccess::SubMissionsSlot4, "fight 4"},
    {FeatureAccess::Multiplayer, "fight match"},
    {FeatureAccess::Leaderboards, "object MissionDetails/Panel/Scores"},
    {FeatureAccess::LootDrops, "screen OpenSalvage"},
    {FeatureAccess::HomeFacebookButton, "object Cards/Friends"},
    {FeatureAccess::DailyRewards, "dialog UIDialog_DailyRewards"},
    {FeatureAccess::RecommendedUpper, "screen ThemedSale"},
};

std::string NameOf(FeatureAccess feature) { return fmt::format("feature {}", EnumName(feature)); }

void List(Career& career) {
    for (const ZRUIScreenGroupEntry& group : ZRUIScreenManager::GetScreenGroups()) {
        for (const std::string& screen : group.astrScreens) career.listed.insert("screen " + screen);
        for (const Ref<ZRUIScreen>& screen : group.loadedScreens)
            if (screen) career.listed.insert("screen " + screen->GetName());
    }
    for (const auto* dialog : Scenes::FindAll<ZRUIDialogBase>(Hidden::Include))
        career.listed.insert("dialog " + dialog->Object().Name());
    for (const auto* definition : Scenes::FindAll<ZRUIDialogDefinition>(Hidden::Include))
        career.listed.insert("dialog " + definition->Object().Name());
}

std::string ShownScreen() {
    const ZRUIScreenManager& manager = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* screen = manager.GetCurrentScreen();
    return screen && screen->CanProcessInput() && !manager.IsLoadingNextScreen() ? "screen " + screen->GetName() : "";
}

// The dialog, and the definition that it shows.
std::vector<std::string> ShownDialogs() {
    const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog();
    if (!dialog || !dialog->IsOpen()) return {};
    std::vector<std::string> names{"dialog " + dialog->Object().Name()};
    if (const auto* general = dialog->As<ZRUIDefaultDialog>(); general && general->GetDefinition())
        names.push_back("dialog " + general->GetDefinition()->Object().Name());
    else
        for (const auto* definition : Scenes::FindAll<ZRUIDialogDefinition>(Hidden::Include))
            if (definition->GetDialog() == dialog) names.push_back("dialog " + definition->Object().Name());
    return names;
}

std::string ShownToast() {
    const ZRUINotification* toast = ZRUINotificationManager::GetActiveNotification();
    return toast && toast->IsOpen() ? "toast " + toast->Object().Name() : "";
}

std::string EndedFight() {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    if (!challenge || !Game::GetInstance() || Game::GetInstance()->GetState() != Game::EState::Results) return "";
    if (challenge->IsPatrol()) return "fight patrol";
    if (challenge->IsPeriodicChallenge())
        return GameData::GetInstance().IsMultiplayerActive() ? "fight match" : "fight event";
    return fmt::format("fight {}", challenge->GetLevel().GetChallengeIndex(challenge->GetID()));
}

void FollowWay(Career& career) {
    const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    if (!screen || screen->GetName() == career.screen) return;
    career.way = fmt::format("way from {} to {}", career.screen, screen->GetName());
    career.screen = screen->GetName();
}

void Look(Career& career) {
    career.secondsPlayed += Engine::Instance().FrameSeconds();
    if (!GameData::IsInitialised()) return;

    std::vector<std::string> sights = ShownDialogs();
    sights.push_back(ShownScreen());
    const bool isNew = career.met.insert(sights.back()).second;
    career.met.insert(sights.begin(), sights.end());
    if (isNew) List(career);
    FollowWay(career);

    constexpr int kFramesBetweenSearches = 15;  // for objects, which take long to find
    if (++career.frame % kFramesBetweenSearches != 0) return;
    sights.insert(sights.end(), {EndedFight(), ShownToast(), career.way});
    for (const char* overlay : {"HUD", "TutorialHUD"})  // which are never the current screen
        if (Scenes::FindByName(overlay)) career.met.insert(fmt::format("screen {}", overlay));
    for (const Use& use : kUses) {
        if (career.met.contains(NameOf(use.feature)) || !GameData::GetInstance().IsFeatureUnlocked(use.feature))
            continue;
        const bool isSeen = use.sight.starts_with("object ") ? Scenes::FindByName(use.sight.substr(7)) != nullptr
                                                             : std::ranges::count(sights, use.sight) > 0;
        if (isSeen) career.met.insert(NameOf(use.feature));
    }
}

void Excuse(Session& session, const SessionArguments& line, Career& career, bool isLuck) {
    const std::string thing = line.Text(0) + " " + line.Text(1);
    if (!isLuck && career.met.contains(thing)) session.Fail("it has been met");
    if (!career.listed.contains(thing)) session.Fail("there is no such thing in the game");
    career.excused.insert(thing);
}

Finding CheckAllMet(const Career& career) {
    std::vector<std::string> missing;
    std::ranges::set_difference(career.listed, career.met, std::back_inserter(missing));
    std::erase_if(missing, [&](const std::string& thing) { return career.excused.contains(thing); });
    return {missing.empty(), fmt::format("these were never met:\n    {}", fmt::join(missing, "\n    "))};
}

void TellProgress(const SessionArguments& line, const Career& career) {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    const double seconds = std::chrono::duration<double>(WallClock::UtcNow() - career.begun).count();
    fmt::print("{}: {:.0f} min played, {:.0f} h away, level {}, gear {}, ore {}, gold {}\n", line.Text(0),
               career.secondsPlayed / 60, (seconds - career.secondsPlayed) / 3600, player.GetCurrentLevel(),
               player.GetGearScore(), player.GetCurrency(ECurrencyType::Soft), player.GetCurrency(ECurrencyType::Hard));
}

}  // namespace career_lines

void RegisterCareerSessionLines() {
    using namespace career_lines;
    const auto career = std::make_shared<Career>();
    SessionTable::AddAction("begin career", [career](Session& session, const SessionArguments&) {
        *career = {.begun = WallClock::UtcNow()};
        for (FeatureAccess feature : EnumValues<FeatureAccess>()) career->listed.insert(NameOf(feature));
        session.AfterEachFrame([career] { Look(*career); });
    });
    SessionTable::AddAction("never met KIND NAME REASON", [career](Session& session, const SessionArguments& line) {
        Excuse(session, line, *career, /*isLuck*/ false);
    });
    SessionTable::AddAction("seldom met KIND NAME REASON", [career](Session& session, const SessionArguments& line) {
        Excuse(session, line, *career, /*isLuck*/ true);
    });
    SessionTable::AddAction("tell progress NAME",
                            [career](Session&, const SessionArguments& line) { TellProgress(line, *career); });
    SessionTable::AddCheck("all else met",
                           [career](Session&, const SessionArguments&) { return CheckAllMet(*career); });
}
