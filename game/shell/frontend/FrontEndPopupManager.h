#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "game/ui/screens/ZRUIScreen.h"

class ZRUIDialogDefinition;

// Beside the home screen: while the player idles there, it brings up what is waiting for them, one thing at a time.
class FrontEndPopupManager final : public Component {
public:
    static void Describe(Fields<FrontEndPopupManager>& f);

    void InitOrRefresh();  // when the screen is entered or the game resumed
    void Update_(ZRUIScreenState currentScreenState, bool idleOnCurrentScreen);

private:
    static void ShowInterstitialAfterMission();
    void CollectServerRewards();
    void SettlePurchasesAndNotices();
    static void OpenWaitingCrates();
    void GiveGifts();
    static void AwardLocalRewards(std::string_view rewardID);
    void AwardBastionLiveryIfNecessary();
    void AwardAnniversaryEmblemIfNecessary();
    static bool IsAnniversaryEventEnabled();  // the photo contest, with which the emblem comes

    Ref<ZRUIDialogDefinition> m_newVersionAvailableDialogDef;

    bool m_needToShowInterstitial = true;
    bool m_needToAwardBastionLivery = true;
    bool m_canAwardAnniversaryEmblem = false;
    bool m_needToAwardAnniversaryEmblem = true;
    bool m_needToRequestPendingRewards = false;
    bool m_needToRequestOfferwallCredits = false;
    float m_fTimeIdleOnThisScreen = 0;  // seconds
    bool m_autoRestoreIsPending = true;
    bool m_autoFulfillIsPending = true;
};
