#pragma once

#include <vector>

#include "game/services/shop/DealView.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class UINavButtonTimer;
class ZRUIDialogDefinition;

// Offers a pack that is cheaper for a while, or one that has just run out for the last time.
class UIScreen_Deal final : public UIFrontEndScreen, public DealView {
public:
    static void Describe(Fields<UIScreen_Deal>& f);

    // Before the page opens. It is forgotten when the player leaves for good.
    static void SetLastChanceDeal(AS_IAPItem* item, bool testMode);
    static bool IsContainsLivery(const AS_IAPItem& item);

    void Purchase();
    void PurchasePack(AS_IAPItem&) { Purchase(); }
    void ViewDetails();
    void ExitDealScreen();
    void DeclineLastChance();

    void Enter() override;
    void Exit() override;
    void OnFrame(float dt) override;

private:
    static AS_IAPItem*& s_lastChanceDeal();

    void ShowContents();
    void ShowCurrency();
    void ShowTimeLeft();
    void PurchaseSuccessful();

    Ref<TextLabel> m_title;
    Ref<TextLabel> m_revives, m_vipTokens, m_currency;
    Ref<SceneObject> m_softCurrencyIcon, m_hardCurrencyIcon;
    std::vector<Ref<SceneObject>> m_vipTokensImages;     // six, for more and more of them
    std::vector<Ref<SceneObject>> m_reviveImages;        // for few and for many
    Ref<TextLabel> m_itemsCount, m_itemsCountAndLivery;  // the second in a pack with a livery
    Ref<SceneObject> m_liveryOwned;
    Ref<UINavButtonTimer> m_timer;
    Ref<ZRUIDialogDefinition> m_dialogDef;  // what the last-chance dialog's buttons do

    AS_IAPItem* m_IAPItem = nullptr;
};
