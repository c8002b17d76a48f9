/*
 * Writes the gained currency into the toast's label, with the type and amount that the data object
 * carries.
 */
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"

void UIScrapCompleteNotification::Describe(Fields<UIScrapCompleteNotification>& f) {
    f.Base<UINotification>();
    FIELD(m_currencyText);
}

void UIScrapCompleteNotification::SetUp(ECurrencyType type, int amount) {
    if (!m_currencyText) return;
    // Any type other than Soft is shown as Hard.
    m_currencyText->SetText(
        GameText::GetPlusCurrencyString(type == ECurrencyType::Soft ? type : ECurrencyType::Hard, amount));
    m_currencyText->Object().SetActive(true);
}

void UIScrapCompleteNotificationData::SetUpNotification() {
    // A notification of another class is left as it is.
    if (auto* toast = m_notification->As<UIScrapCompleteNotification>()) toast->SetUp(m_type, m_amount);
}
