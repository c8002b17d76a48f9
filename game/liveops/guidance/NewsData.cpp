/*
 * Reads the news pages, turns a page's Action and ActionData into a call on the UI or the store,
 * and shows the unread count on a badge.
 */
#include "game/liveops/guidance/NewsData.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void NewsScene::Describe(Fields<NewsScene>& f) {
    FIELD(Index).AsElement();
    FIELD(Action).AsElement();
    FIELD(ActionData).AsElement();
    FIELD(ButtonWidth).AsElement();
    FIELD(CustomScene);
}

void NewsScene::DoAction() const {
    switch (Action) {
    case NewsAction::None: break;
    case NewsAction::GoToScreen:
        // Crafting has to be caught first, as it opens through a call of its own and not through
        // the one for the other screens.
        if (ActionData == ZRUIScreenManager::CRAFTING_SCREEN_ID) return UIActions::GoToCraftingScreen();
        UIActions::GoToScreenWithInventoryLimitCheck(ActionData);
        break;
    case NewsAction::Purchase:
        // Anything but an AS_IAPItem, null included, fails the cast, and then no purchase starts.
        if (auto* product = dynamic_cast<AS_IAPItem*>(ZRIAPs::GetInstance().GetItem(ActionData)))
            UIActions::ShopPurchase(*product);
        break;
    case NewsAction::OpenWebsite: UIActions::LinkOutToWebpage(ActionData); break;
    }
}

void NewsData::Describe(Fields<NewsData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(NewsSceneList).ItemsNamed("NewsScene");
}

void NewsHolder::Describe(Fields<NewsHolder>& f) {
    f.Base<Component>();
    FIELD(m_numberText).Required();
    OPERATION(Refresh);
}

void NewsHolder::Refresh() {
    GameData& data = GameData::GetInstance();
    // While the news feature is locked the count is taken as 0, which hides the badge even if
    // pages are waiting.
    const int unread = data.IsFeatureUnlocked(FeatureAccess::News) ? data.GetSettings().GetNumberOfNewNewsItems() : 0;
    Object().SetActive(unread > 0);
    if (unread > 0) m_numberText->SetText(GameText::Format("STR_FORMAT_INT", unread));
}
