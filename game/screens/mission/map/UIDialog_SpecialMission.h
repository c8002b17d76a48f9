#pragma once

#include "game/ui/dialogs/ZRUIDefaultDialog.h"

class GameDataChallenge;

// Introduces a special mission before it starts.
class UIDialog_SpecialMission final : public ZRUIDefaultDialog {
public:
    static void Describe(Fields<UIDialog_SpecialMission>& f);

    void SetUp(const GameDataChallenge& /*challenge*/) {}
};
