#include <fmt/format.h>

#include "engine/data/ClassRegistry.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"
#include "game/services/platform/UIDialog_SoftNotifications.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace {

ECurrencyType CurrencyOfLine(Session& session, const SessionArguments& arguments) {
    const auto type = EnumFromName<ECurrencyType>(arguments.Text(0));
    if (!type || type == ECurrencyType::Count) session.Fail("the currencies are Soft, Hard and ValourMedal");
    return *type;
}

void SpendByLine(Session& session, const SessionArguments& arguments) {
    std::optional<std::string_view> question;
    if (arguments.Has(2)) question = arguments.Text(2);
    UIActions::SpendCurrency(question, false, CurrencyOfLine(session, arguments), arguments.Int(1), {});
}

Finding CheckBalance(Session& session, const SessionArguments& arguments) {
    const int balance = GameData::GetInstance().GetPlayerData().GetCurrency(CurrencyOfLine(session, arguments));
    return {balance == arguments.Int(1), fmt::format("the balance is {}", balance)};
}

}  // namespace

void RegisterActionClasses() {
    ClassRegistry::Add<UIActions>();
    ClassRegistry::Add<UIActions_Loyalty>();
    ClassRegistry::Add<UIActions_Missions>();
    // What the actions put on the screen.
    ClassRegistry::Add<UIDialog_InsufficientCurrency>();
    ClassRegistry::Add<UIDialog_SoftNotifications>();
    ClassRegistry::Add<UIScrapCompleteNotification>();

    SessionTable::AddAction("spend CURRENCY #AMOUNT [QUESTION]", SpendByLine);
    SessionTable::AddCheck("balance CURRENCY #AMOUNT", CheckBalance);
}
