#pragma once

#include <vector>

#include "game/shell/frontend/UIFrontEndScreen.h"

class UIShopPanel;

// Sells valour medals. They are on sale from the player's first visit.
class UIScreen_MultiplayerIAPs final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_MultiplayerIAPs>& f);

    void GoToMultiplayerStorePage();

    void Enter() override;

private:
    std::vector<Ref<UIShopPanel>> m_itemPanels;  // as many as there are packs
};
