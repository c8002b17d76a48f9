#pragma once

#include "engine/data/Event.h"
#include "game/ui/screens/ZRUIScreen.h"

// The base of the game's screens: it shows and hides the currency bar, and saves the game on leaving.
class UIScreen : public ZRUIScreen {
public:
    static void Describe(Fields<UIScreen>& f);

    void InternalEnter(ZRUIScreenActivate eScreenActivate) override;
    void InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) override;

    // Active, with no dialog open or waiting and no switch pending: the moment for a pop-up.
    virtual bool IdleOnCurrentScreen() const;

    void GoToScreen(std::string_view strScreenID);

    bool UsesBanners() const { return UsesInGameUIBanners; }
    void EnableCurrencyBar(bool enable) { UsesCurrencyBar = enable; }
    bool IsCameraRotationAllowed() const { return AllowCameraRotation; }
    void SetCameraRotationAllowed(bool allowed) { AllowCameraRotation = allowed; }

    bool UsesCurrencyBar = false;
    bool UsesInGameUIBanners = false;
    bool AllowCameraRotation = true;
    Event<> m_onEnter;  // for a screen that needs no class of its own
};
