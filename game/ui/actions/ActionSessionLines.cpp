/*
 * Lets a session spend currency, prepare a mission and check a balance by written lines.
 * RegisterActionSessionLines ties each pattern to a function, which reads its arguments by
 * position, turns names into enumerators or indices, and calls the game with them.
 */
#include <fmt/format.h>
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace {

ECurrencyType CurrencyOfLine(Session& session, const SessionArguments& arguments) {
    const auto type = EnumFromName<ECurrencyType>(arguments.Text(0));
    // Count converts from its name like the others but is no currency, so it is refused too. The
    // dereference below relies on Fail not returning for an unknown name.
    if (!type || type == ECurrencyType::Count) session.Fail("the currencies are Soft, Hard and ValourMedal");
    return *type;
}

void SpendByLine(Session& session, const SessionArguments& arguments) {
    std::optional<std::string_view> question;
    // Without a third argument the question stays unset, which differs from an empty text.
    if (arguments.Has(2)) question = arguments.Text(2);
    UIActions::SpendCurrency(question, false, CurrencyOfLine(session, arguments), arguments.Int(1), {});
}

void PrepareForMission(Session& session, const SessionArguments& arguments) {
    const int level = GameData::GetInstance().GetLevelIndexByID(arguments.Text(0));
    if (level < 0) session.Fail("the campaign has no such level");
    const int challenge =
        arguments.Has(1) ? GameData::GetInstance().GetLevels()[level]->GetChallengeIndex(arguments.Text(1)) : 0;
    if (challenge < 0) session.Fail("the level has no such challenge");
    // Level and challenge are both looked up before anything is set, so a wrong name leaves the
    // selection as it was.
    UIActions_Missions::SetCurrentMission(level);
    UIActions_Missions::SetSelectedChallengeIndex(challenge);
    UIActions::SetWargearScreenMode(WargearScreenMode::Deploy);
}

Finding CheckBalance(Session& session, const SessionArguments& arguments) {
    const int balance = GameData::GetInstance().GetPlayerData().GetCurrency(CurrencyOfLine(session, arguments));
    // The text carries the balance that was found, so a failed check shows it.
    return {balance == arguments.Int(1), fmt::format("the balance is {}", balance)};
}

}  // namespace

void RegisterActionSessionLines() {
    SessionTable::AddAction("spend CURRENCY #AMOUNT [QUESTION]", SpendByLine);
    SessionTable::AddAction("prepare for LEVEL [CHALLENGE]", PrepareForMission);
    SessionTable::AddCheck("balance CURRENCY #AMOUNT", CheckBalance);
}
