/*
 * Builds a row of panels from the packs available for the chosen types and sells them in place.
 * The choice is made through static setters before entry and is held outside the screen object.
 * Enter reads it, copies template panels into the scroll panel and then places the row. All copies
 * are recorded in m_createdInstances, whose size decides whether the row scrolls, which is
 * searched after a purchase for packs that are gone, and which Exit empties. The purchase
 * callbacks hold a Ref to the screen and test it, so they do nothing once the screen is gone.
 */
#include "game/services/shop/UIScreen_ShopPackDetails.h"

#include <algorithm>

#include "engine/canvas/Layout.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/services/shop/UIScreen_Shop.h"
#include "game/services/shop/UIShopCurrencyPanel.h"
#include "game/services/shop/UIShopPackPanel.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace shop_pack_details {

constexpr size_t kPanelsThatScroll = 3;  // fewer stand in the middle
constexpr std::string_view kSelvanePack = "pack_cos_selvane";

}  // namespace shop_pack_details

void UIScreen_ShopPackDetails::Describe(Fields<UIScreen_ShopPackDetails>& f) {
    f.Base<UIScreen>();
    FIELD(m_currencyPanel);
    FIELD(m_packPanel);
    FIELD(m_valorPackPanel);
    FIELD(m_limitedPackPanel);
    FIELD(m_hyperlinkTemplates);
    FIELD(m_dealHyperlinkTemplate);
    FIELD(m_zovovCollectionHyperlinkTemplate);
    FIELD(m_valorHyperlinkTemplate);
    FIELD(m_scrollView).Required();
    FIELD(m_scrollPanel);
    FIELD(m_nextCategoryBtnRoot);
    FIELD(m_softCurrencySparkles);
    FIELD(m_hardCurrencySparkles);
    OPERATION(SetFilter_SoftCurrency);
    OPERATION(SetFilter_HardCurrency);
    OPERATION(SetFilter_ValorCurrency);
    OPERATION(SetFilter_WargearAndBoostBundles);
    OPERATION(SetFilter_CosmeticBundles);
    OPERATION(SetFilter_AllBundles);
    OPERATION(PressPacksButton);
    OPERATION(PressNextCategoryButton);
}

// Returns a reference to the stored choice itself, so the setters write straight into it and it
// holds from one visit to the next.
UIScreen_ShopPackDetails::Chosen& UIScreen_ShopPackDetails::Choice() { return PerRun<Chosen>(); }

void UIScreen_ShopPackDetails::SetFilter_WargearAndBoostBundles() {
    SetFilter({AS_IAPItem::IAPType::WargearBundle, AS_IAPItem::IAPType::BoostBundle});
}

void UIScreen_ShopPackDetails::PressPacksButton() {
    UIActions::ReEnterScreen();
    SetFilter_AllBundles();
}

// The shop picks the following category from the filter passed here. Without a shop instance
// nothing happens, and Enter hides the button in that case.
void UIScreen_ShopPackDetails::PressNextCategoryButton() {
    if (UIScreen_Shop* shop = UIScreen_Shop::GetInstanceOrNull()) shop->GotoNextCategory(GetFilter());
}

void UIScreen_ShopPackDetails::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("FEScreen_Shop", false);
}

// The order matters: deals are checked before the list of packs is fetched, and the row is placed
// last because PlaceRow counts the panels that PopulatePanels has made.
void UIScreen_ShopPackDetails::Enter() {
    UIActions::StoreScreenPriorToShop();
    IAPPackManager::CheckForUnlockedDeals();
    PopulatePanels();
    PlaceRow();
    SceneUtil::SetActive(m_nextCategoryBtnRoot, UIScreen_Shop::GetInstanceOrNull() != nullptr);
}

void UIScreen_ShopPackDetails::Exit() {
    for (const auto& panel : m_createdInstances)
        if (panel) panel->DestroyNow();
    // Without this the next entry would add to the old list, and its stale entries would count
    // towards the scrolling limit.
    m_createdInstances.clear();
}

// The row

void UIScreen_ShopPackDetails::PopulatePanels() {
    // Kept as a member because PackToReveal later returns an index into this same list. When it is
    // empty no panel is made at all, not even a link.
    m_listOfValidItems = GameData::GetInstance().IAPCollection()->GetCurrentAvailableIAPList(GetFilter());
    if (m_listOfValidItems.empty()) return;
    // One type shared with AllBundles is enough for pack panels. The currency panels serve a
    // filter that has none of them.
    if (GetFilter().HasAny(AS_IAPItem::IAPType::AllBundles))
        PopulatePackPanels();
    else
        PopulateCurrencyPanels();
}

void UIScreen_ShopPackDetails::PopulatePackPanels() {
    const GameDataMultiplayer& season = GameData::GetInstance().GetMultiplayerData();
    const bool linksLeadOn = !Global::IsInGame();
    // The default filter contains wargear, so it gets these links. A filter of cosmetic bundles
    // alone does not, and neither does any filter during a mission.
    if (linksLeadOn && GetFilter().HasAny(AS_IAPItem::IAPType::WargearBundle)) {
        if (IAPPackManager::GetCurrentPackDeal()) GenerateTemplatePanel(m_dealHyperlinkTemplate);
        for (const auto& link : m_hyperlinkTemplates) GenerateTemplatePanel(link);
        const ZRCollectableCampaign* collection = season.CurrentCollectableCampaign();
        if (!collection || !collection->Rewarded) GenerateTemplatePanel(m_zovovCollectionHyperlinkTemplate);
    }
    for (AS_IAPItem* pack : m_listOfValidItems) {
        const UIShopPackPanel* original = TemplateFor(*pack);
        if (!original) return;
        Offer(*AddPanel(original->Object()).Get<UIShopPackPanel>(), *pack);
    }
    // Compared for equality, unlike the wargear test above: the link appears only if valour
    // bundles are the sole type chosen. It is added after the packs and so ends the row.
    if (linksLeadOn && GetFilter() == AS_IAPItem::IAPTypes(AS_IAPItem::IAPType::ValorBundle) &&
        season.IsValourCrateDataAvailable())
        GenerateTemplatePanel(m_valorHyperlinkTemplate);
    // AddPanel switches each copy on by itself, so hiding these originals does not touch the
    // copies, and a hidden original can still be copied at the next entry.
    if (m_packPanel) m_packPanel->Object().SetActive(false);
    if (m_limitedPackPanel) m_limitedPackPanel->Object().SetActive(false);
}

// A running time limit is tested first, so a valour bundle that is about to expire gets the
// limited panel. Once its time is up it falls through to the choice by type.
UIShopPackPanel* UIScreen_ShopPackDetails::TemplateFor(const AS_IAPItem& pack) const {
    if (pack.Expires && !pack.HasExpired()) return m_limitedPackPanel.Get();
    return pack.Type.HasAny(AS_IAPItem::IAPType::ValorBundle) ? m_valorPackPanel.Get() : m_packPanel.Get();
}

void UIScreen_ShopPackDetails::PopulateCurrencyPanels() {
    if (!m_currencyPanel) return;
    for (AS_IAPItem* pack : m_listOfValidItems) {
        auto& panel = *AddPanel(m_currencyPanel->Object()).Get<UIShopCurrencyPanel>();
        Offer(panel, *pack);
        SceneObject* sparkles = CreateSparkleObject(pack->ImageReferences);
        // A picture found in neither list of sizes has no sparkles, and its panel simply goes
        // without.
        if (!sparkles) continue;
        sparkles->SetParent(panel.GetSparklesPosition(), Keep::LocalPlace);
        sparkles->SetName("Sparkles [Container]");
    }
}

SceneObject* UIScreen_ShopPackDetails::CreateSparkleObject(std::string_view imageReference) const {
    const SceneObject* original =
        UIShopCurrencyPanel::FindSparkles(m_softCurrencySparkles, m_hardCurrencySparkles, imageReference);
    if (!original) return nullptr;
    SceneObject& copy = original->Copy();
    copy.SetActive(true);
    return &copy;
}

void UIScreen_ShopPackDetails::GenerateTemplatePanel(SceneObject* original) {
    if (original) AddPanel(*original);
}

// Packs and links alike enter the row through here, which is how Exit and PlaceRow come to know of
// them. The copy is switched on because its original may be hidden.
SceneObject& UIScreen_ShopPackDetails::AddPanel(const SceneObject& original) {
    SceneObject& panel = original.Copy({.parent = m_scrollPanel});
    panel.SetActive(true);
    m_createdInstances.emplace_back(&panel);
    return panel;
}

void UIScreen_ShopPackDetails::Offer(UIShopPanel& panel, AS_IAPItem& pack) {
    panel.Object().SetName(pack.GetUnSuffixedStoreID());
    panel.SetUp(pack);
    panel.SetPurchaseFunction([screen = Ref(this)](AS_IAPItem& wanted) {
        if (screen) screen->PurchasePack(wanted);
    });
}

void UIScreen_ShopPackDetails::PlaceRow() {
    UIRect* row = m_scrollView->Content();
    if (!row) return;
    // Links count as well as packs. Two panels stand centred with anchors and pivot at 0.5, while
    // three start from the left edge at 0 and scroll.
    const bool scrolls = m_createdInstances.size() >= shop_pack_details::kPanelsThatScroll;
    const float side = scrolls ? 0 : 0.5f;
    m_scrollView->StopMovement();
    m_scrollView->SetHorizontal(scrolls);
    row->SetAnchors({side, 0.5f}, {side, 0.5f});
    row->SetPivot({side, 0.5f});
    row->SetAnchoredPosition({});
    // The layout is brought up to date before the scroll position is set, since that position is a
    // fraction of the row's width.
    Layout::Force(*m_scrollPanel);
    if (!scrolls) return;
    const size_t index = PackToReveal();
    // Turns the pack's index into a position from 0 to 1. With six packs lastStart is 4, so index
    // 2 gives 0.5 and index 5 is cut to 1. With two packs and a link it is 0, and the middle case
    // avoids the division.
    const float lastStart = static_cast<float>(m_listOfValidItems.size()) - 2;
    m_scrollView->SetHorizontalPosition(index == 0       ? 0
                                        : lastStart <= 0 ? 1
                                                         : std::min(static_cast<float>(index) / lastStart, 1.f));
}

size_t UIScreen_ShopPackDetails::PackToReveal() {
    // Reading the request also clears it, so it steers one reveal and later ones look for a sale
    // again.
    const bool selvane = std::exchange(Choice().scrollToSelvaneKnight, false);
    const auto found = std::ranges::find_if(m_listOfValidItems, [&](const AS_IAPItem* pack) {
        return selvane ? pack->StoreConnectID().find(shop_pack_details::kSelvanePack) != std::string::npos
                       : pack->IsCurrentlyOnSale();
    });
    // No match gives 0, the same as a match on the first pack: either way the row shows its start.
    return found == m_listOfValidItems.end() ? 0 : found - m_listOfValidItems.begin();
}

// Buying

void UIScreen_ShopPackDetails::PurchasePack(AS_IAPItem& pack) {
    // Pushed before the purchase begins, so that it is already in place when the purchase ends.
    UIPurchaseHelper::PushPostPurchaseAction(
        [screen = Ref(this)] {
            if (screen) screen->PurchaseSuccessful();
        },
        {});
    UIActions::ShopPurchase(pack);
}

// Hides the panels whose pack can no longer be bought and leaves the page when none remain. Panels
// without a pack, such as links, count as remaining, so a row with one visible link stays open.
// Hidden panels stay in m_createdInstances until Exit destroys them, and are skipped here.
void UIScreen_ShopPackDetails::PurchaseSuccessful() {
    bool anyLeft = false;
    for (const auto& object : m_createdInstances) {
        if (!object || !object->IsActive()) continue;
        const auto* panel = object->GetAbove<UIShopPanel>();
        const bool isGone = panel && panel->GetIAPItem() && !panel->GetIAPItem()->IsAvailable();
        if (isGone) object->SetActive(false);
        anyLeft |= !isGone;
    }
    if (!anyLeft) UIActions::GoBackToScreen("Shop");
}

void UIScreen_ShopPackDetails::OnFrame(float) { CheckForNewVIPLevel(); }

// Tested on each frame and not just after a purchase, so a new level waits until the page is
// active and no dialog is open. The flag is not cleared here: the VIP page does that when it
// exits.
void UIScreen_ShopPackDetails::CheckForNewVIPLevel() {
    GameData& data = GameData::GetInstance();
    const bool isIdle = GetState() == ZRUIScreenState::Active && !ZRUIDialogManager::IsDialogActive();
    if (!isIdle || !data.GetPlayerData().GetNewVIP()) return;
    UIActions::GoToScreen("VIP");
    data.RequestSaveGame();
}
