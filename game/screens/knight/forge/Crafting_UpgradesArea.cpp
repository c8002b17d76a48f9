#include "game/screens/knight/forge/Crafting_UpgradesArea.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/input/Selection.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/wargear/UpgradingItemStats.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void Crafting_UpgradesArea::Describe(Fields<Crafting_UpgradesArea>& f) {
    f.Base<Component>();
    FIELD(m_upgradeRoot).Required();
    FIELD(m_leftItemStats).Required();
    FIELD(m_rightItemStats).Required();
    FIELD(m_selectAnItemText).Required();
    FIELD(m_noItemsForUpgradeText).Required();
    FIELD(m_itemName).Required();
    FIELD(m_itemIconBG).Required();
    FIELD(m_itemIconFG).Required();
    FIELD(m_itemOnFire).Required();
    FIELD(m_itemTitleElements).Required();
    FIELD(m_arrows).Required();
    FIELD(m_preUpgradeElements).Required();
    FIELD(m_postUpgradeElements).Required();
    FIELD(m_upgradeButton).Required();
    FIELD(m_okButton).Required();
    FIELD(m_upgradeButtonText).Required();
    FIELD(m_doneButtonText).Required();
    FIELD(m_upgradeButtonProgressBar).Required();
    FIELD(m_parentScreen).Required();
    FIELD(m_inventoryCanvasGroup).Required();
    FIELD(m_buttonBarCanvasGroup).Required();
    FIELD(m_upgradeStartSoundID);
    FIELD(m_upgradeCompleteSoundID);
    OPERATION(UpgradeItem);
    OPERATION(ClearUpgradedItem);
}

void Crafting_UpgradesArea::SelectItem(ItemPtr item) {
    m_selectedWargearItem = std::move(item);
    m_state = m_selectedWargearItem ? ScreenState::ReadyToUpgrade : ScreenState::SelectAnItem;
    m_useUpgradeAgainText = false;
    Refresh();
}

bool Crafting_UpgradesArea::SelectedItemCanBeUpgraded() const {
    return m_selectedWargearItem && m_selectedWargearItem->HasUpgradesLeft();
}

void Crafting_UpgradesArea::Refresh() {
    if (const ItemList& owned = GameData::GetInstance().GetInventory().GetAllItems();
        m_selectedWargearItem && std::ranges::count(owned, m_selectedWargearItem) == 0) {
        m_selectedWargearItem = nullptr;  // it was scrapped
        m_state = ScreenState::SelectAnItem;
    }
    m_context = m_parentScreen->HasHotlinked() ? UpgradeContext::UnblockingSlot : UpgradeContext::Freeform;
    m_offer = MakeOffer();
    ShowTitle();
    ShowStats();
    m_preUpgradeElements->SetActive(m_state != ScreenState::SelectAnItem && m_state != ScreenState::Upgraded);
    m_postUpgradeElements->SetActive(m_state == ScreenState::Upgraded);
}

// For a slot that keeps the player out of a mission, all upgrades that it takes at once.
Crafting_UpgradesArea::Offer Crafting_UpgradesArea::MakeOffer() const {
    if (!m_selectedWargearItem) return {};
    const InventoryItem& item = *m_selectedWargearItem;
    Offer offer{.m_upgradeCost = item.CalcUpgradeCost()};
    if (m_context == UpgradeContext::Freeform) return offer;

    const int target = forge::Advisor().GetTargetGearScore(item.GetSubType());
    offer.requiredGearScore = target;
    const bool helps = item.GetSatisfiesMissionEntryConditions() || item.CanBeUpgradedToSatisfyEntryConditions();
    offer.fallsShort = !helps;
    if (helps && item.HasUpgradesLeft() && item.CanBeUpgradedToGearScore(target))
        offer.m_upgradeCost = item.GetCostOfUpgradingToGearScore(target, offer.m_numUpgradesProposed);
    return offer;
}

void Crafting_UpgradesArea::ShowTitle() {
    const bool choosing = m_state == ScreenState::SelectAnItem || !m_selectedWargearItem;
    const bool anyItems = m_parentScreen->InventoryListContainsOneOrMoreItems();
    m_itemTitleElements->SetActive(!choosing);
    m_selectAnItemText->Object().SetActive(choosing && anyItems);
    m_noItemsForUpgradeText->Object().SetActive(choosing && !anyItems);
    if (choosing) return;

    const InventoryItem& item = *m_selectedWargearItem;
    m_itemName->SetText(item.GetNameText());
    ItemIcons::Show(*m_itemIconBG, *m_itemIconFG, item);
    m_itemOnFire->Object().SetActive(item.HasPVPStats());
    if (item.HasPVPStats())
        m_itemOnFire->SetMaterial(UIIcons::GetInstance().GetItemQualityPVPFlameMaterial(item.GetQuality()));
}

void Crafting_UpgradesArea::ShowStats() {
    switch (m_state) {
    case ScreenState::SelectAnItem:
        m_leftItemStats->Hide();
        m_rightItemStats->Hide();
        m_arrows->SetActive(false);
        return;
    case ScreenState::ReadyToUpgrade: {
        const InventoryItem& item = *m_selectedWargearItem;
        m_leftItemStats->ShowAsExistingItem(item);
        m_rightItemStats->ShowAsFutureItem(
            item, {.gearScore =
                       InventoryItem::CalcGearScore(item.GetLevel() + m_offer.m_numUpgradesProposed, item.GetQuality()),
                   .numUpgrades = item.GetNumUpgrades() + m_offer.m_numUpgradesProposed,
                   .requiredGearScore = m_offer.requiredGearScore,
                   .fallsShort = m_offer.fallsShort});
        m_arrows->SetActive(true);
        return ShowUpgradeButton();
    }
    case ScreenState::WaitingToUpgrade: return;
    case ScreenState::Upgrading:
        m_leftItemStats->Hide();
        m_rightItemStats->Hide();
        m_arrows->SetActive(true);
        return;
    case ScreenState::Upgraded:
        m_leftItemStats->DemoteToPastItem();
        m_rightItemStats->ShowAsExistingItem(*m_selectedWargearItem);
        m_arrows->SetActive(false);
        return;
    }
}

void Crafting_UpgradesArea::ShowUpgradeButton() {
    m_upgradeButtonText->SetText(fmt::format(
        "{}   {}", GameText::Get(m_useUpgradeAgainText ? "STR_UPGRADE_AGAIN" : "STR_UPGRADE"),
        GameText::GetCurrencyString("STR_SOFT_CURRENCY_X", GameText::GetInkOnAmberColor(), m_offer.m_upgradeCost)));
    m_upgradeButton->SetInteractable(true);
    m_upgradeButton->SetHighlighted(true);
}

void Crafting_UpgradesArea::UpgradeItem() {
    if (m_state != ScreenState::ReadyToUpgrade || !SelectedItemCanBeUpgraded()) return;
    UIActions::SpendCurrency({}, false, ECurrencyType::Soft, m_offer.m_upgradeCost,
                             [self = Ref(this), item = m_selectedWargearItem, offer = m_offer] {
                                 if (self) self->PurchaseSuccessful(item, offer);
                             });
}

void Crafting_UpgradesArea::PurchaseSuccessful(const ItemPtr& item, const Offer& offer) {
    GameData& data = GameData::GetInstance();
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Upgrading", EnumName(item->GetQuality()), ECurrencyType::Soft,
                                                   offer.m_upgradeCost,
                                                   AnalyticsHelper::CreateProducts(ItemList{item})),
        /*isStorePurchase*/ false);
    item->Upgrade(offer.m_numUpgradesProposed);
    if (item->IsEquipped()) {
        data.GetPlayerData().RecalcStats();
        AchievementManager::GetInstance().OnItemEquipped(*item);  // it is worn, and may have reached the gear score
    }
    data.RequestSaveGame();
    if (item != m_selectedWargearItem) return m_parentScreen->RefreshAll();

    m_state = ScreenState::WaitingToUpgrade;
    if (!ZRUIDialogManager::IsDialogActive()) BeginUpgrading();
}

void Crafting_UpgradesArea::BeginUpgrading() {
    m_state = ScreenState::Upgrading;
    m_steered = Selection::IsMarked();
    m_upgradeButtonText->SetText(GameText::Get("STR_UPGRADE_INPROGRESS_SHORT"));
    m_upgradeButton->SetHighlighted(false);
    m_upgradeButton->SetInteractable(false);
    m_arrows->SetActive(false);
    TakeInput(false);
    ZRAudio::Play2D(m_upgradeStartSoundID);
    m_upgradeButtonProgressBar->Object().SetActive(true);
    m_upgradeButtonProgressBar->Play(true);
}

void Crafting_UpgradesArea::OnFrame(float) {
    if (m_state == ScreenState::WaitingToUpgrade && !ZRUIDialogManager::IsDialogActive()) BeginUpgrading();
    if (m_state == ScreenState::Upgrading && m_upgradeButtonProgressBar->GetTweenValue() >= 1) FinishUpgrading();
}

// Whatever leads away meanwhile, the work is done and paid for, and the next visit must find the screen in order.
void Crafting_UpgradesArea::OnDisabled() {
    if (m_state != ScreenState::Upgrading && m_state != ScreenState::WaitingToUpgrade) return;
    m_state = ScreenState::ReadyToUpgrade;
    TakeInput(true);
    if (m_upgradeButtonProgressBar) m_upgradeButtonProgressBar->Reset();
}

void Crafting_UpgradesArea::FinishUpgrading() {
    m_state = ScreenState::Upgraded;
    m_upgradeButtonProgressBar->Reset();
    m_upgradeButtonProgressBar->Object().SetActive(false);
    TakeInput(true);
    const bool leadsBack = m_parentScreen->ItemHotlinkedAndMeetsRequirement(m_selectedWargearItem);
    m_doneButtonText->SetText(GameText::Get(leadsBack ? "STR_CONTINUE" : "STR_OK"));
    WargearAdvisor& advisor = forge::Advisor();
    if (advisor.GetBestUpgradeOption() == m_selectedWargearItem) advisor.ClearBestUpgradeOption();
    m_parentScreen->RefreshAll();
    if (m_steered) m_okButton->Select();
    ZRAudio::Play2D(m_upgradeCompleteSoundID);
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerNotification(Haptics::NotificationTypes::Success);
    m_rightItemStats->TriggerUpgradedEffects();
    m_useUpgradeAgainText = true;
}

void Crafting_UpgradesArea::TakeInput(bool on) {
    for (CanvasGroup* group : {m_inventoryCanvasGroup.Get(), m_buttonBarCanvasGroup.Get()}) {
        if (!group) continue;
        group->SetInteractable(on);
        group->SetBlocksPointer(on);
    }
}

void Crafting_UpgradesArea::ClearUpgradedItem() {
    const ItemPtr item = m_selectedWargearItem;
    if (item && m_parentScreen->ItemHotlinkedAndMeetsRequirement(item)) {
        forge::Advisor().ChangeCurrentRequirement(ItemSlot::None, /*evaluateActions*/ false);
        forge::Pipelines().ClearInactivePipelines();  // first: what is worn again must not take this item's place
        if (!item->IsEquipped()) GameData::GetInstance().GetInventory().EquipByChoice(item);
        SelectItem(nullptr);
        return ZRUIScreenManager::GoBackToPreviousScreen();
    }
    m_state = SelectedItemCanBeUpgraded() ? ScreenState::ReadyToUpgrade : ScreenState::SelectAnItem;
    const bool steered = Selection::IsMarked();
    m_parentScreen->UpgradingChanged(/*selectDefaultItem*/ false);
    if (steered && m_state == ScreenState::ReadyToUpgrade) m_upgradeButton->Select();
}
