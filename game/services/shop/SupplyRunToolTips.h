#pragma once

#include "game/ui/dialogs/ZRUIToolTip.h"

// On the buttons of the supply run that send a team. While one is out they have nothing to say.

class UIToolTipSupplyRunExtraTeam final : public ZRUIToolTip {
public:
    static void Describe(Fields<UIToolTipSupplyRunExtraTeam>& f);

protected:
    bool SetUpPositionAndText() override;
};

class UIToolTipSupplyRunFreeTeam final : public ZRUIToolTip {
public:
    static void Describe(Fields<UIToolTipSupplyRunFreeTeam>& f);

protected:
    bool SetUpPositionAndText() override;
};
