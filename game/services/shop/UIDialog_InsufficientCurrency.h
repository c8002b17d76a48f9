#pragma once

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

// Tells the player that a price is beyond their means. Without a store it has no packs to offer.
class UIDialog_InsufficientCurrency final : public ZRUIDialogBase {
public:
    struct TopUp {
        ECurrencyType type = ECurrencyType::Hard;
        int cost = 0;
        UIPurchaseHelper::PurchaseFlowCompletedFunc completed;
        UIPurchaseHelper::PurchaseFlowAcknowledgedFunc acknowledged;
        Ref<ZRUIDialogBase> previousDialog;
    };

    static void Describe(Fields<UIDialog_InsufficientCurrency>& f);

    void PopulatePanels(ECurrencyType type, int cost, UIPurchaseHelper::PurchaseFlowCompletedFunc completed,
                        UIPurchaseHelper::PurchaseFlowAcknowledgedFunc acknowledged, ZRUIDialogBase* previousDialog) {
        m_topUp = {type, cost, std::move(completed), std::move(acknowledged), previousDialog};
    }
    const TopUp& GetTopUp() const { return m_topUp; }

private:
    TopUp m_topUp;
};
