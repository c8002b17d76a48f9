#pragma once

#include <vector>

#include "game/services/purchases/AS_IAPItem.h"
#include "game/ui/screens/UIScreen.h"

class UIShopCategory;
class ZRUIScreenButton;

// The shop's first page: a tile for each kind of thing on sale. It opens in missions too.
class UIScreen_Shop final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_Shop>& f);
    static UIScreen_Shop* GetInstanceOrNull() { return s_instance.Get(); }  // none until its screen group has loaded

    void DisplayOfferwall();
    void GotoNextCategory(AS_IAPItem::IAPTypes currentFilter);  // that has something to offer

    void OnLoaded() override { s_instance = this; }
    void BeginEnter() override;
    void Enter() override;
    void Process(float fTimeStep) override;
    void Exit() override;

private:
    void CollectCategories();
    void RefreshCategories();

    static inline Ref<UIScreen_Shop> s_instance;

    Ref<SceneObject> m_sixPanelRoot;
    Ref<ZRUIScreenButton> m_freeGoldButton;

    std::vector<Ref<UIShopCategory>> m_currentCategories;
    bool m_storeWasOpen = false;  // when they were last refreshed, as is the next
    size_t m_salesShown = 0;
};
