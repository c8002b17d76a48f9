/*
 * Shows a banner for a themed sale with its highest saving and a countdown. SetUp copies the sale,
 * so the caller's object need not last; OnFrame rewrites the time left when the second changes,
 * and a click opens the page for the stored sale.
 */
#include "game/services/shop/UIThemedSalePanel.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIScreen_ThemedSale.h"

void UIThemedSalePanel::Describe(Fields<UIThemedSalePanel>& f) {
    f.Base<Component>();
    FIELD(m_nameText);
    FIELD(m_image);
    FIELD(m_saleTitleText);
    FIELD(m_saleSavingText);
    FIELD(m_saleTimer);
    OPERATION(OnClick);
}

void UIThemedSalePanel::SetUp(const IAPSale& sale) {
    const auto write = [](TextLabel* label, const std::string& text) {
        if (label) label->SetText(text);
    };
    m_iapSale = sale;
    write(m_saleSavingText, GameText::Format("STR_SHOP_PERCENTAGE_OFFSAVE", sale.GetHighestSalePercentage()));
    write(m_saleTitleText, GameText::Get("STR_SALE"));
    m_saleEndTime = sale.UTCEndTime();
    m_updateTimer = m_saleTimer != nullptr;
    // The end time and this reset must come before the update below, which then writes the new
    // countdown at once even if the second matches the old one.
    m_lastTimerSeconds = kNeverWritten;
    UpdateSaleTimerString();
    write(m_nameText, GameText::Get(fmt::format("STR_GENERIC_SALE_{}", UpperCase(sale.ThemeRef()))));
    // A theme of "winter" looks up STR_GENERIC_SALE_WINTER for the name but keeps its own letter
    // case in the path, ThemedSaleAssets/winter_banner. If there is no such texture, the image
    // keeps the one it has.
    const std::string banner = fmt::format("ThemedSaleAssets/{}_banner", sale.ThemeRef());
    if (m_image && Assets::Exists<Texture>(banner)) m_image->SetTexture(Assets::Load<Texture>(banner));
}

void UIThemedSalePanel::OnClick() {
    if (!m_iapSale) return;
    // Init receives the address of the copy held in this panel.
    UIScreen_ThemedSale::Init(&*m_iapSale);
    IAPSaleManager::GetInstance().ShowInterstitialForThemedSale(*m_iapSale);
}

void UIThemedSalePanel::UpdateSaleTimerString() {
    const TimeSpan left = BackEndTime::TimeUntil(m_saleEndTime);
    if (!m_saleTimer || left.WholeSeconds() == m_lastTimerSeconds) return;
    m_lastTimerSeconds = left.WholeSeconds();
    m_saleTimer->SetText(ScoreData::FormatTimeSpan(left, /*forTimer*/ true));
}

void UIThemedSalePanel::OnFrame(float) {
    if (m_updateTimer) UpdateSaleTimerString();
}
