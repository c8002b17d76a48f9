#pragma once

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;
class UIShopPanel;

// Offers packs of a blessing, or of revives, to a player who has none left.
class UIDialog_InsufficientConsumables final : public ZRUIDialogBase {
public:
    using CompletedFunc = UIPurchaseHelper::PurchaseFlowCompletedFunc;
    using AcknowledgedFunc = UIPurchaseHelper::PurchaseFlowAcknowledgedFunc;

    static void Describe(Fields<UIDialog_InsufficientConsumables>& f);
    static UIDialog_InsufficientConsumables* FindListed();

    void PopulatePanels(EConsumable type, CompletedFunc completed, AcknowledgedFunc acknowledged = {});
    void Purchase(UIShopPanel* panel);  // a panel's button
    void CloseWithoutMakingPurchase() { Close(); }

    using ZRUIDialogBase::Open;
    void Open() override;

private:
    void PurchaseConsumables();
    void PurchaseAcknowledged() { PurchaseConsumables(); }

    Ref<UIShopPanel> m_panel01, m_panel02;  // the smaller offer, and the larger
    Ref<UIShopPanel> m_panel03;             // the bundle
    Ref<TextLabel> m_InfoLabel;

    AS_IAPItem* m_selectedItem = nullptr;
    CompletedFunc m_purchaseCompletedAction;
    AcknowledgedFunc m_purchaseAcknowledgedFunction;
};
