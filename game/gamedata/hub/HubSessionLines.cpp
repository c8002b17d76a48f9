/*
 * Gives sessions lines to change the player's progress and to check it. The actions change the
 * live GameData and then request a save; the checks compare a value and report what they found.
 * RegisterHubSessionLines ties each wording to its function, and the words in capitals become the
 * arguments, numbered from 0 in the order they appear.
 */
#include <fmt/format.h>
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"

namespace {

int LevelIndexOfLine(Session& session, const SessionArguments& arguments) {
    const int index = GameData::GetInstance().GetLevelIndexByID(arguments.Text(0));
    if (index < 0) session.Fail("the campaign has no such level");
    return index;
}

// Plays the level's first challenge only. Repeating the line raises the result a step at a time.
void WinByLine(Session& session, const SessionArguments& arguments) {
    GameDataUnlocking::ApplyFakeMissionResults(LevelIndexOfLine(session, arguments), 0);
    GameData::GetInstance().RequestSaveGame();
}

void WearKnightByLine(Session&, const SessionArguments& arguments) {
    GameData::GetInstance().GetPlayerData().SetStructuralIntegrity(arguments.Number(0));
    GameData::GetInstance().RequestSaveGame();
}

void PromoteByLine(Session&, const SessionArguments& arguments) {
    GameData::GetInstance().GetPlayerData().SetCurrentLevel(arguments.Int(0));
    GameData::GetInstance().RequestSaveGame();
}

// One point short, so that any mission brings the level, whatever its stars.
void PromoteAlmostByLine(Session&, const SessionArguments& arguments) {
    const int before = arguments.Int(0) - 1;
    GameData::GetInstance().GetPlayerData().SetCurrentLevel(before);
    // For level 10 the player is put at level 9 with one point less than GetXPInLevel(9).
    GameData::GetInstance().GetPlayerData().SetCurrentXP(GameDataPlayer::GetXPInLevel(before) - 1);
    GameData::GetInstance().RequestSaveGame();
}

Finding CheckStars(Session& session, const SessionArguments& arguments) {
    const int stars = GameData::GetInstance().GetLevel(LevelIndexOfLine(session, arguments))->GetCurrentStars();
    return {stars == arguments.Int(1), fmt::format("it has {} stars", stars)};
}

// Reads the saved file afresh instead of asking the running game, so a change shows only once it
// has been written.
Finding CheckSavedValue(Session&, const SessionArguments& arguments) {
    ZRKeyValueStore file{std::string(GameData::c_filename)};
    if (!file.Load()) return {false, "there is no saved game"};
    if (!file.ContainsKey(arguments.Text(0))) return {false, "the saved game has no such key"};
    const std::string value = file.GetString(arguments.Text(0));
    // Without a VALUE it is enough that the key exists. Values are compared as text, so the
    // spelling of a number matters.
    return {!arguments.Has(1) || value == arguments.Text(1), "the saved value is " + value};
}

}  // namespace

void RegisterHubSessionLines() {
    SessionTable::AddAction("win LEVEL", WinByLine);
    SessionTable::AddAction("wear knight to #INTEGRITY", WearKnightByLine);
    SessionTable::AddAction("promote player to #LEVEL", PromoteByLine);
    SessionTable::AddAction("promote player almost to #LEVEL", PromoteAlmostByLine);
    SessionTable::AddCheck("stars LEVEL #COUNT", CheckStars);
    SessionTable::AddCheck("saved KEY [VALUE]", CheckSavedValue);
}
