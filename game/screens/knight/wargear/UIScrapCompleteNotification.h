/*
 * Pairs a toast with the data that fills it: the data object holds the currency type and amount
 * from its construction on, and SetUpNotification hands them to the toast's SetUp.
 */
#pragma once

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/shell/dialogs/UINotification.h"

// The toast that says what scrapped wargear has brought in.
class UIScrapCompleteNotification final : public UINotification {
public:
    static void Describe(Fields<UIScrapCompleteNotification>& f);

    void SetUp(ECurrencyType type, int amount);

private:
    Ref<TextLabel> m_currencyText;
};

class UIScrapCompleteNotificationData final : public ZRUINotificationData {
public:
    UIScrapCompleteNotificationData(ZRUINotification* notification, ECurrencyType type, int amount)
        : ZRUINotificationData(notification), m_type(type), m_amount(amount) {}

    void SetUpNotification() override;

private:
    // Kept as given; the choice between Soft and Hard is made in the toast's SetUp.
    ECurrencyType m_type;
    int m_amount;
};
