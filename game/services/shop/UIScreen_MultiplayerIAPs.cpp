/*
 * Lists the packs of valour medals, one panel to a pack, and starts their sale on the first visit
 * that gets as far as showing them. A page whose panels don't match the packs in number is left at
 * once.
 */
#include "game/services/shop/UIScreen_MultiplayerIAPs.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_MultiplayerIAPs::Describe(Fields<UIScreen_MultiplayerIAPs>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_itemPanels);
    OPERATION(GoToMultiplayerStorePage);
}

void UIScreen_MultiplayerIAPs::Enter() {
    UIFrontEndScreen::Enter();
    GameData& data = GameData::GetInstance();
    const AshreaverIAPs::Packs packs =
        data.IAPCollection()->GetCurrentAvailableIAPList(AS_IAPItem::IAPType::ValorBundle);
    // The loop below pairs panels and packs by index, so the two counts must agree. Leaving here
    // also keeps the first-visit sale unspent.
    if (m_itemPanels.empty() || m_itemPanels.size() != packs.size()) return UIActions::GoToPreviousScreen();
    // A reference into the player's multiplayer data, so setting it to true below keeps later
    // visits from generating the sale again.
    if (bool& wasGenerated = data.GetMultiplayerData().ValorIAPSaleWasPreviouslyGenerated; !wasGenerated) {
        IAPSaleManager::GetInstance().GenerateMultiplayerIAPSale();
        wasGenerated = true;
    }
    for (size_t i = 0; i < packs.size(); ++i) m_itemPanels[i]->SetUp(*packs[i]);
}

void UIScreen_MultiplayerIAPs::GoToMultiplayerStorePage() {
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const std::string before = screens.GetBackScreen(*this);
    UIActions::GoToShopMultiplayer();
    // The back screen was read before the move and is handed to the shop, so going back from there
    // skips this page.
    screens.SetBackScreen("Shop", before);
}
