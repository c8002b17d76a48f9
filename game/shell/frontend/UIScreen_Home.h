#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/foundation/data/TimeSpan.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class Button;
class Crafting_ItemsToCollectNotification;
class FrontEndPopupManager;
class UINavButton;
class UINavButtonNotifier;
class UINavButtonTimer;
class ZRRecommendedActivityHolder;
class ZRUIDialogDefinition;

// The screen from which all others are reached. Its buttons open with the campaign and tell of what is waiting.
class UIScreen_Home final : public UIFrontEndScreen {
public:
    static constexpr TimeSpan s_timeBetweenCloudSavePolls = TimeSpan::FromMinutes(5);

    static void Describe(Fields<UIScreen_Home>& f);
    static UIScreen_Home* GetInstance() { return s_instance; }
    static bool EventsButtonIsActive();
    static bool MultiplayerButtonIsActive();
    bool CurrentScreenIsHomeScreen() const;

    // How many supplies can be claimed; with none, `nextDue` says when the next can.
    static int GetNumSuppliesScreenClaimableItemsOrNextDue(TimeSpan& nextDue);

    static void OnMultiplayerBtnPressed();
    static void ViewKnightButtonPressed();
    static void InviteFBFriends();
    static void ArPhotoModeAccessedAnalyticsEvent();
    void OpenDiscord() const;
    static void OnConfirmExitGame();  // saves, and minimises the window
    static void OnConfirmQuitGame();  // saves, and closes the game

    void BeginEnter() override;
    void Enter() override;
    void Process(float fTimeStep) override;
    void Exit() override;

    void OnLoaded() override;
    void OnFrame(float dt) override;
    void OnApplicationResumed() override;

private:
    void RefreshOnEnterOrResume();
    void RefreshRecommendations();
    void RefreshBanners();
    void InitFeatureButtonsAndTimers();
    void Update_SuppliesBadges();
    void ShowWhatIsBetterInStore();
    void Update_MultiplayerBtnState();
    void Update_EventsTimer();
    static void PollCloudSave();
    void StartRecommendationsIfDue(float seconds);
    void AnswerBackKey();

    static inline Ref<UIScreen_Home> s_instance;

    Ref<UINavButton> m_suppliesScreenButton;
    Ref<UINavButtonTimer> m_suppliesScreenTimer;
    Ref<UINavButtonNotifier> m_suppliesScreenNotifier;
    Ref<UINavButtonNotifier> m_wargearNotifier;
    Ref<Crafting_ItemsToCollectNotification> m_craftingNotification;
    Ref<UINavButton> m_questsButton, m_multiplayerButton, m_dailyChallengeButton;
    Ref<UINavButtonNotifier> m_challengesNotifier;
    Ref<UINavButton> m_campaignButton;
    Ref<SceneObject> m_rightPanel_NewRA;  // holds the carousels of recommendations
    Ref<SceneObject> m_saleBanner;
    Ref<SceneObject> m_devMenuButton;
    Ref<ZRUIDialogDefinition> m_confirmExitGameDialogDef;
    Ref<SceneObject> m_xjPhotoCompetition, m_xjARPhotoCompetition;
    Ref<Button> m_discordButton;
    std::string m_discordLink;  // the community's address; without one its button is hidden

    bool m_dailyChallengeUnlocked = false;
    bool m_waitingToRefreshWhenIdle = false;
    int m_heardWhenCardsWereChosen = 0;  // from the server
    size_t m_salesKnownToCards = 0;
    bool m_showConfirmExitDialog = false;
    std::optional<float> m_timeUntilActivateRecActivities;  // seconds, while the carousels are paused
    int m_itemsCounted = 0;                                 // when the wargear's badge was last written
    int m_secondOfLastServerCheck = -1;
    Ref<FrontEndPopupManager> m_popupManager;
    std::vector<Ref<ZRRecommendedActivityHolder>> m_recommendedActivityPanels;
};
