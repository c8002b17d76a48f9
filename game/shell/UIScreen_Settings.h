#pragma once

#include "game/ui/screens/UIScreen.h"

class ZRSpriteToggle;

// The player's options. It works the switches for sound; the picture is left to a PerformanceSettingsUI.
class UIScreen_Settings final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_Settings>& f);

    void ToggleMusic();
    void ToggleSFX();

    void InternalEnter(ZRUIScreenActivate eScreenActivate) override;
    void InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) override;

private:
    void RefreshSwitches();

    Ref<ZRSpriteToggle> m_musicSpriteToggle, m_SFXSpriteToggle;
};
