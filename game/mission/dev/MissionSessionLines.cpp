#include <fmt/format.h>

#include "engine/data/Values.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/mission/dev/AutoPlayer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/Objective.h"
#include "game/player/Player.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace MissionSessionLines {

constexpr float kLongestStart = 60;  // seconds
constexpr float kLongestMission = 600;

Player& Knight(Session& session) {
    if (!Game::GetWalker()) session.Fail("no mission is running");
    return *Game::GetWalker();
}

// Plays on until the fight begins, and gives the word if the mission asks for it.
void Deploy(Session& session) {
    const bool began = session.PlayUntil(
        [] {
            const Game* game = Game::GetInstance();
            if (!game || Scenes::IsLoading()) return false;
            auto* content = Scenes::Find<LoadingScreenContent>();
            if (content && game->GetState() == Game::EState::PreMission && game->m_eExitUIType == EExitUIType::None) {
                ZRUIDialogManager::CloseCurrentDialogWrapper();  // such as a late answer of the store
                content->ContinueButtonPressed();
            }
            return game->IsInActiveState() && game->HasFadedIn();
        },
        kLongestStart);
    if (!began) session.Fail("the mission did not begin");
}

GameDataChallenge& Select(Session& session, std::string_view levelID, std::string_view challengeID) {
    GameData& data = GameData::GetInstance();
    GameDataLevel* level = data.GetLevelByID(levelID);
    GameDataChallenge* challenge = level ? level->GetChallenge(challengeID) : nullptr;
    if (!challenge) session.Fail("there is no such mission");
    data.EndLoadoutSwapState();
    data.SetSelectedLevel(level);
    data.SetSelectedChallenge(challenge);
    if (challenge->GetSpecialMissionType() == SpecialMissionType::Prologue) data.BeginPrologue();
    return *challenge;
}

void Start(Session& session, const std::string& scene) {
    if (GameData& data = GameData::GetInstance(); data.AutoLoadoutEnabled)
        data.ForceEquipRecommendedItemsForCurrentChallenge();
    Global::SetCurrentScene(scene);
    Time::SetScale(1);
    session.LoadScene(scene);
    Deploy(session);
}

void StartMission(Session& session, const SessionArguments& line) {
    const GameDataChallenge& challenge = Select(session, line.Text(0), line.Has(1) ? line.Text(1) : "Story");
    Start(session, line.Has(2) ? line.Text(2) : challenge.GetLevel().GetEnvScene());
}

// Where the mission asks for no gear, the knight keeps what it has.
void WearTheLeast(Session& session, const SessionArguments& line) {
    const GameDataChallenge& challenge = Select(session, line.Text(0), line.Has(1) ? line.Text(1) : "Story");
    GameData& data = GameData::GetInstance();
    for (ItemSlot slot : kWornSlots) {
        const ItemSlotCondition* condition = challenge.GetEntryConditions().GetLowestSlotCondition(slot);
        if (!condition) continue;
        int level = 1;
        while (InventoryItem::CalcGearScore(level, ItemQuality::Common) < condition->m_gearScore) ++level;
        data.GetInventory().ReplaceItem(
            slot, data.GetItemGenerator().GenerateItem(slot, ItemQuality::Common, level, condition->m_subType, nullptr,
                                                       /*statBias*/ 0, /*allowNamedItems*/ false, /*pvpItemChance*/ 0));
    }
    data.GetPlayerData().RecalcStats();
}

void StartPatrol(Session& session, const SessionArguments& line) {
    GameDataPatrol& patrol = *Select(session, "PL01", "Patrol").AsPatrol();
    patrol.SetDebugPatrolValues(line.Int(0), line.Has(1) ? line.Text(1) : "RS", line.Has(2) ? line.Text(2) : "HB02");
    patrol.SetAppropriateEnemyLevel();
    if (line.Has(3)) patrol.SetTemporaryEnemyLevel(line.Int(3));
    Start(session, patrol.GetLevel().GetEnvScene());
}

AutoPlayer::Skill SkillOf(Session& session, const SessionArguments& line) {
    const std::optional<AutoPlayer::Skill> skill = EnumFromName<AutoPlayer::Skill>(line.Text(0));
    if (!skill) session.Fail("the automatic player is careless or skilled");
    return *skill;
}

void TakeOver(Session& session, const SessionArguments& line) { AutoPlayer::TakeOver(SkillOf(session, line)); }

void Finish(Session& session, const SessionArguments& line) {
    Knight(session);
    TakeOver(session, line);
    const bool ended = session.PlayUntil([] { return Game::s_Instance->GetState() == Game::EState::Results; },
                                         line.Number(1, kLongestMission));
    AutoPlayer::HandBack();
    if (ended) return fmt::print("{}, {}\n", AutoPlayer::Report(), line.Text(0));

    const Player& knight = Knight(session);  // another one, if a file has changed meanwhile
    AttackableObjectManager::Units hostiles;
    AttackableObjectManager::GetEnemyObjects(hostiles);
    std::erase_if(hostiles, [](const AttackableObject* unit) { return unit->UnitID.empty(); });
    std::string left;
    for (const AttackableObject* unit : hostiles)
        left += fmt::format("\n    {} ({}) at {}", unit->Object().Name(), unit->UnitID,
                            FormatValue(glm::round(unit->GetPosition())));
    session.Fail(fmt::format("the knight is still past point {} of {}, at {}, with these enemies:{}",
                             knight.GetFurthestSplinePointPassed(), knight.GetSpline()->Object().Name(),
                             FormatValue(glm::round(knight.GetPosition())), left.empty() ? " none" : left));
}

Finding CheckState(Session&, const SessionArguments& line) {
    const std::string_view state = Game::GetInstance() ? EnumName(Game::GetInstance()->GetState()) : "None";
    return {state == line.Text(0), fmt::format("it is {}", state)};
}

Finding CheckOutcome(Session&, const SessionArguments& line) {
    const std::string_view outcome = EnumName(Game::GetLevelOutcome());
    return {outcome == line.Text(0), fmt::format("it is {}", outcome)};
}

Finding CheckPoint(Session&, const SessionArguments& line) {
    const int point = Game::GetWalker() ? Game::GetWalker()->GetFurthestSplinePointPassed() : -1;
    return {point >= line.Int(0), fmt::format("the knight has passed point {}", point)};
}

Finding CheckUnits(Session&, const SessionArguments& line) {
    const int count = AttackableObjectManager::GetActiveObjectCountWithID(line.Text(0));
    return {line.Has(1) ? count == line.Int(1) : count > 0, fmt::format("there are {}", count)};
}

Finding CheckObjective(Session&, const SessionArguments& line) {
    for (const Objective* objective : Scenes::FindAll<Objective>())
        if (objective->Object().Name() == line.Text(0))
            return {EnumName(objective->GetState()) == line.Text(1),
                    fmt::format("it is {}", EnumName(objective->GetState()))};
    return {false, "there is no such objective"};
}

Finding CheckLoot(Session&, const SessionArguments& line) {
    const ptrdiff_t count = std::ssize(ScoreData::GetInstance().GetCurrentLoot());
    return {line.Has(0) ? count == line.Int(0) : count > 0, fmt::format("the knight carries {} crates", count)};
}

}  // namespace MissionSessionLines

void RegisterMissionSessionLines() {
    using namespace MissionSessionLines;
    SessionTable::AddAction("mission LEVEL [CHALLENGE] [SCENE]", StartMission);
    SessionTable::AddAction("patrol #SEED [MOOD] [PROGRESS] [#LEVEL]", StartPatrol);
    SessionTable::AddAction("set fitting gear", [](Session&, const SessionArguments&) {
        GameData::GetInstance().AutoLoadoutEnabled = true;
    });
    SessionTable::AddAction("wear the least for LEVEL [CHALLENGE]", WearTheLeast);
    SessionTable::AddAction("deploy", [](Session& session, const SessionArguments&) { Deploy(session); });
    SessionTable::AddAction("autoplay SKILL", TakeOver);
    SessionTable::AddAction("autoplay SKILL with fingers", [](Session& session, const SessionArguments& line) {
        AutoPlayer::TakeOver(SkillOf(session, line), true);
    });
    SessionTable::AddAction("autoplay off", [](Session&, const SessionArguments&) { AutoPlayer::HandBack(); });
    SessionTable::AddAction("finish SKILL [#SECONDS]", Finish);
    SessionTable::AddAction("kill UNIT", [](Session& session, const SessionArguments& line) {
        if (AttackableObjectManager::GetActiveObjectCountWithID(line.Text(0)) == 0)
            session.Fail(fmt::format("there is no unit {}", line.Text(0)));
        AttackableObjectManager::KillAllAttackableObjectsWithID(line.Text(0), AttackSource::Player);
    });
    SessionTable::AddAction("fell the knight", [](Session& session, const SessionArguments&) {
        Knight(session).Kill(AttackType::Large, AttackSource::Enemy);
    });
    SessionTable::AddCheck("mission STATE", CheckState);
    SessionTable::AddCheck("outcome OUTCOME", CheckOutcome);
    SessionTable::AddCheck("point #NUMBER", CheckPoint);
    SessionTable::AddCheck("units UNIT [#COUNT]", CheckUnits);
    SessionTable::AddCheck("objective NAME STATE", CheckObjective);
    SessionTable::AddCheck("loot [#COUNT]", CheckLoot);
}
