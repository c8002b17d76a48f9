/*
 * Shows one store item and keeps it current. SetUp writes the texts, the sale and the picture;
 * OnFrame then compares the item's store ID with the one shown, runs SetUp again when they differ,
 * and moves the countdown on. That rerun is a virtual call, so derived panels refresh their own
 * parts too. The panel holds a pointer to the item, not a copy, so the item must outlive it.
 */
#include "game/services/shop/UIShopPanel.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/ui/actions/UIActions.h"

void UIShopPanel::Describe(Fields<UIShopPanel>& f) {
    f.Base<Component>();
    FIELD(m_nameText);
    FIELD(m_priceText);
    FIELD(m_image);
    FIELD(m_vipTokens);
    FIELD(m_percentagePanel);
    FIELD(m_percentageText);
    FIELD(m_percentageStringID);
    FIELD(m_saleObjects);
    FIELD(m_saleTitleText);
    FIELD(m_saleSavingText);
    FIELD(m_preSalePriceText);
    FIELD(m_saleTimer);
    OPERATION(Purchase);
}

void UIShopPanel::SetPanelText(TextLabel* label, std::string_view text) {
    // An empty text leaves the label with what it showed before; it does not clear it.
    if (!label || text.empty()) return;
    label->SetText(std::string(text));
    label->Object().SetActive(true);
}

void UIShopPanel::SetUp(AS_IAPItem& item) {
    m_IAPItem = &item;
    m_shownStoreID = item.GetCurrentStoreID();
    SetPanelText(m_nameText, item.GetProductTitle());
    SetPanelText(m_priceText, item.GetProductFormattedPrice());
    // ShowDeal and ShowSale start a timer only if one is due, so the old one is stopped first.
    // Otherwise the countdown of a finished sale would run on.
    m_timerType = TimerTypes::None;
    // An item that expires is shown as a deal and is not asked about a sale.
    SceneUtil::SetActive(m_saleObjects, item.Expires ? ShowDeal() : ShowSale());
    ShowPercentage();
    ShowPicture();
}

bool UIShopPanel::ShowDeal() {
    // The usual price is that of another item, the one sold once the deal has expired.
    if (const ZRIAPItem* usual = ZRIAPs::GetInstance().GetItem(m_IAPItem->StoreConnectIDExpired))
        SetPanelText(m_preSalePriceText, usual->GetProductFormattedPrice());
    SetPanelText(m_saleSavingText, GameText::Format(m_percentageStringID, m_IAPItem->GetSavePercentage()));
    SetPanelText(m_saleTitleText, GameText::Get("STR_SPECIAL_DEAL"));
    StartTimer(TimerTypes::DealExpiry);
    return true;
}

bool UIShopPanel::ShowSale() {
    std::string usualPrice, price, saving;
    DateTime end;
    if (!m_IAPItem->IsCurrentlyOnSale(usualPrice, price, saving, end)) return false;
    SetPanelText(m_preSalePriceText, usualPrice);
    SetPanelText(m_saleSavingText, saving);
    SetPanelText(m_saleTitleText, GameText::Get("STR_SALE"));
    m_saleEndTime = end;
    StartTimer(TimerTypes::SaleEnd);
    return true;
}

void UIShopPanel::ShowPercentage() {
    if (!m_percentageText) return;
    // A layout without a panel for the badge has the label itself shown and hidden.
    SceneObject& badge = m_percentagePanel ? *m_percentagePanel : m_percentageText->Object();
    badge.SetActive(m_IAPItem->Percentage > 0);
    m_percentageText->SetText(GameText::Format(m_percentageStringID, m_IAPItem->Percentage));
}

void UIShopPanel::ShowPicture() {
    if (!m_image) return;
    const std::string& path = m_IAPItem->ImageReferences;
    const bool exists = !path.empty() && Assets::Exists<Texture>(path);
    // Clearing the texture and disabling the image keeps the picture of an earlier item from
    // staying on.
    m_image->SetTexture(exists ? Assets::Load<Texture>(path) : nullptr);
    m_image->SetEnabled(exists);
}

void UIShopPanel::StartTimer(TimerTypes type) {
    if (!m_saleTimer) return;
    m_timerType = type;
    // Forces the first write. Without it, a new timer that happens to start at the same second as
    // the old one would not be written.
    m_lastTimerSeconds = kNeverWritten;
    UpdateSaleTimerString();
}

void UIShopPanel::OnFrame(float) {
    // A sale that has begun or ended since has changed what the store will ask for.
    if (m_IAPItem && m_IAPItem->GetCurrentStoreID() != m_shownStoreID) SetUp(*m_IAPItem);
    if (m_timerType != TimerTypes::None) UpdateSaleTimerString();
}

void UIShopPanel::UpdateSaleTimerString() {
    TimeSpan left;
    switch (m_timerType) {
    case TimerTypes::None: break;
    case TimerTypes::DealExpiry: left = m_IAPItem->GetLeftExpiryTime(); break;
    case TimerTypes::SaleEnd: left = BackEndTime::TimeUntil(m_saleEndTime); break;
    }
    // The text changes once a second, not every frame: 59.9 and 59.2 seconds left both count as
    // 59.
    if (left.WholeSeconds() == m_lastTimerSeconds) return;
    m_lastTimerSeconds = left.WholeSeconds();
    SetPanelText(m_saleTimer, ScoreData::FormatTimeSpan(left, /*forTimer*/ true));
}

void UIShopPanel::Purchase() {
    if (!m_IAPItem) return;
    // A function that was set replaces the standard purchase altogether.
    if (m_purchaseFunction) return m_purchaseFunction(*m_IAPItem);
    UIActions::ShopPurchase(*m_IAPItem);
}
