/*
 * Gives sessions a line that buys a product of the catalogue through the shop's own action.
 */
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/ui/actions/UIActions.h"

namespace {

void BuyProduct(Session& session, const SessionArguments& line) {
    // Looked up first, so that an unknown product fails the line and never reaches the shop.
    if (!ZRIAPs::GetInstance().GetItem(line.Text(0))) return session.Fail("the catalogue has no such product");
    UIActions::ShopPurchase(line.Text(0));
}

}  // namespace

void RegisterPurchaseSessionLines() { SessionTable::AddAction("buy PRODUCT", BuyProduct); }
