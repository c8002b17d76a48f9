#pragma once

#include <string_view>
#include <vector>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/ui/screens/UIScreen.h"

class LoadingScreenContent;
class TextLabel;
class UIConsumablePanel;
class ZRTextCycler;

// Holds the mission, under what is left of its loading screen, until the player gives the word. The blessings that the
// player has go along, and are spent with that word.
class UIScreen_PreMission final : public UIScreen {
public:
    static constexpr float k_consumeBlessingsTimerDuration = 0.8f;  // seconds
    static constexpr std::string_view k_blessingUpAudioID = "InGameUI_Blessing_Up";
    static constexpr std::string_view k_blessingConsumedAudioID = "InGameUI_Blessing_Consumed";

    static void Describe(Fields<UIScreen_PreMission>& f);
    static UIScreen_PreMission* GetInstance() { return s_instance; }

    void GoToShop(EConsumable type);
    void PurchaseSuccessful();
    static bool HasAllConsumables();

    // A video pays for a blessing that the player lacks.
    void DisplayAdvertDialog() { WatchAdForFreeBlessing(); }
    void WatchAdForFreeBlessing();
    void FinishedWatchingAd(bool isAllowReward);
    static void ClosedVideoAd();

    void Enter() override;
    void Process(float fTimeStep) override;
    void OnLoaded() override { s_instance = this; }

private:
    void PrepareLoadingScreenContent();
    void OfferFreeBlessings();
    void ListBlessings();
    void ShowArrivals();
    void Consume();
    void ContinueButtonPressed();
    void GrantRandomBlessing();
    void RefreshPanels();

    static inline Ref<UIScreen_PreMission> s_instance;

    Ref<SceneObject> m_ConsumablesRoot;
    Ref<TextLabel> m_InfoLabel;
    std::vector<Ref<UIConsumablePanel>> m_ConsumablePanels;
    Ref<LoadingScreenContent> m_LoadingScreenContent;  // for a restart, which has no loading screen
    Ref<ZRTextCycler> m_InfoTextCycler;                // says what each blessing does
    Ref<SceneObject> m_buttonBlocker;                  // while they are spent

    bool m_needToUnmuteSounds = false;
    Ref<LoadingScreenContent> m_ActiveLoadingScreenContent;
    std::vector<EConsumable> m_adRandomBlessings;  // that a video can still give
    int m_adBlessingsReceived = 0;
    float m_consumeBlessingsTimer = 0;  // seconds
};
