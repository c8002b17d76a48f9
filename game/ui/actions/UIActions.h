#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/online/BackEnd.h"

// What the buttons of all screens and dialogs are bound to. Its state is the run's, so any instance serves.
class UIActions final : public Component {
public:
    static void Describe(Fields<UIActions>& f);
    static UIActions* GetInstance() { return s_instance; }

    void OnCreated() override;

    // While no screen is current the name is kept for the front end to go to.
    void GoToScreen(std::string_view screenName);
    void GoBackToScreen(std::string_view screenName);
    void GoToPreviousScreen();
    void ReEnterScreen();
    const std::string& GetDelayedGoToScreenID() const;
    void ClearDelayedGoToScreenID();

    // The shop's pages lead to each other, and all of them back to where the player came in.
    void StoreScreenPriorToShop();
    void StoreScreenPriorToVIP();
    void ClearScreenPriorToShop();
    void GoBackFromShop();

    void ToggleMusic();
    void ToggleSFX();

    // What the dialogs' buttons are bound to. Nothing can be bought yet.
    void GoToCraftingScreenFromWarningDialog();
    void ForceLoadGame(bool fromDialog);
    void PurchaseConfirmed() {}
    void PurchaseCancelled() {}
    void RestorePurchases() {}

    // Asks the server for the valour crates again after `delay` seconds of game time.
    void RefreshValourChestDataWithDelay(BackEnd::ValourCrateCallback callback, float delay);

private:
    static inline Ref<UIActions> s_instance;
};
