#pragma once

#include <functional>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

// Offers to end a patrol slot's recharge at once, for gold or an advert.
class UIDialog_PatrolRescan final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_PatrolRescan>& f);

    void SetCurrency(ECurrencyType /*type*/, int /*amount*/) {}

    std::function<void()> m_onPurchasePressed;
    std::function<void()> m_onVideoAdWatched;
};
