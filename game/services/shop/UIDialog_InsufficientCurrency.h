#pragma once

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;
class UIShopPanel;

// Tells the player that a price is beyond their means, and offers packs of gold or ore that cover it.
class UIDialog_InsufficientCurrency final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_InsufficientCurrency>& f);

    // Before it is queued. The callbacks follow the purchase of a pack; the dialog before comes back without one.
    void PopulatePanels(ECurrencyType type, int cost, UIPurchaseHelper::PurchaseFlowCompletedFunc completed,
                        UIPurchaseHelper::PurchaseFlowAcknowledgedFunc acknowledged, ZRUIDialogBase* previousDialog);

    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;
    void CloseWithoutMakingPurchase();
    void GoToShop();  // to all packs of that currency

private:
    void OnItemsUnavailable();
    void OfferPacks(const AshreaverIAPs::Packs& packs, size_t smallest);
    void ShowWarning(std::string_view textID, bool shopHelps);
    static void ShowPanel(UIShopPanel& panel, AS_IAPItem* pack);  // hides it without one

    Ref<UIShopPanel> m_panel01, m_panel02;  // the smallest pack that is enough, and a larger one
    Ref<TextLabel> m_warningText;
    Ref<SceneObject> m_shopButton;

    ECurrencyType m_currency = ECurrencyType::Hard;
    Ref<ZRUIDialogBase> m_previousDialog;
    std::optional<UIPurchaseHelper::PostPurchaseAction> m_postPurchaseAction;
    bool m_isActionPushed = false;
};
