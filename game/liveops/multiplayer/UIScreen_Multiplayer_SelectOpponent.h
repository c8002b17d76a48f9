#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/Routine.h"
#include "game/liveops/multiplayer/KnightProfileRequest.h"
#include "game/online/calls/MultiplayerReplies.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class Animator;
class GameDataPeriodicChallengeBase;
class Image;
class KnightState;
class MultiplayerOpponentDataView;
class MultiplayerPVPStatsDataView;
class TextLabel;
class UINavButton;
class ZRAutocroppedImage;
class ZRTweenAlpha;

// Where a duel begins: three rivals to choose from, the chosen one's knight on the lift beside the player's own.
class UIScreen_Multiplayer_SelectOpponent final : public UIFrontEndScreen {
public:
    static constexpr std::string_view c_tutorialChallengeName = "V1_Tutorial";

    static void Describe(Fields<UIScreen_Multiplayer_SelectOpponent>& f);
    static UIScreen_Multiplayer_SelectOpponent* GetInstance() { return s_instance; }        // once it has been entered
    static void CALLBACK_OnOpponentListReceived(const MultiplayerOpponentList* opponents);  // none: no list came

    // What its buttons are bound to.
    void SelectOpponent(int index);
    void ReScanOpponentsListWithGold();
    void RescanWithVideoAd();
    void OnDeployBtnPressed();
    void GoToWargearScreen();
    void ShowFullAdvicePopup();
    void OnTapOnPlayerKnight();
    void OnTapOnOpponentKnight();
    void OnPressNextGameplayChallengeBtn() { OverrideChallenge(m_devChallengeIndexOverride + 1); }  // for developers
    void OnPressPreviousGameplayChallengeBtn() { OverrideChallenge(m_devChallengeIndexOverride - 1); }
    void OnLiftIsOpen();

    void BeginEnter() override;
    void Enter() override;
    void BeginExit(ZRUIScreenActivate eScreenActivate) override;
    void Exit() override;
    void Deinit() override;
    void Process(float fTimeStep) override;

private:
    enum class Cards { Loading, Shown, None };

    bool IsLeft() const;             // or about to be; a list or a knight may still be on its way
    bool HasNewSeasonBegun() const;  // since the page has shown one
    void ShowSeason();
    void ShowPlayer();
    void ShowCards(Cards cards);
    void FetchOpponents(bool clearExistingList);
    void SetupOpponentsUI(const MultiplayerOpponentList* opponents);
    MultiplayerOpponentDataView* SelectedCard() const;  // none without an opponent on it

    // The lift.
    void TriggerLiftSwitchPlusKnightStateUpdate(const KnightState& knight);
    void OnLiftAnimationEvent(int event);
    void OnLiftIsClosed();
    void SetupOpponentKnight();
    void RequestOpponentKnight(const std::string& playerID);

    // While the lift moves nothing can be chosen, and while the player deploys not even left.
    void ToggleInteractibilityAllBtns(bool on);
    void FreezeKnightSelection(bool freeze);
    void RefreshRescanButtons();
    void RefreshHelpButton();
    static bool IsRescanWithAdvertAvailable();
    bool CanRescan() const;
    void OnPaidForRescanSuccessful();
    void OverrideChallenge(int index);
    Routine Deploy();
    bool BeginSeason();

    static inline Ref<UIScreen_Multiplayer_SelectOpponent> s_instance;

    std::vector<Ref<MultiplayerOpponentDataView>> m_opponentViews;
    Ref<SceneObject> m_OpponentListLoadedElementsRoot, m_OpponentListLoadingElementsRoot;
    Ref<TextLabel> m_OpponentListError;
    Ref<TextLabel> m_rescanBtnText;
    Ref<UINavButton> m_deployButton, m_wargearButton, m_backButton;
    Ref<TextLabel> m_deployButtonLabel;
    Ref<ZRAutocroppedImage> m_bannerImage;
    Ref<TextLabel> m_eventTitle, m_eventSubTitle;
    Ref<Image> m_eventIcon;
    Ref<SceneObject> m_helpButtonGlow;
    Ref<ZRTweenAlpha> m_helpButtonTweener;
    Ref<SceneObject> m_helpBtnRoot;
    Ref<TextLabel> m_playerWargearScore, m_playerName, m_playerLevel, m_playerPoints;
    Ref<Image> m_playerRankIcon;
    Ref<MultiplayerPVPStatsDataView> m_playerStatsInfo;
    Ref<SceneObject> m_rescanForGoldBtn, m_rescanWithVideoAd, m_advertRescanIcon;  // the last may be none
    std::vector<Ref<UINavButton>> m_navButtonsInScreen;                            // all but the way back
    Ref<SceneObject> m_pvpWargearAlertRoot;
    Ref<TextLabel> m_matchHistoryDebugText;  // for developers, as are the next two; each may be none
    Ref<SceneObject> m_overrideChallengeRoot;
    Ref<TextLabel> m_overrideChallengeName;

    std::shared_ptr<GameDataPeriodicChallengeBase> m_multiplayerPeriodicChallenge;
    int m_shownSeason = 0;
    int m_selectedOpponentIndex = 1;
    std::shared_ptr<KnightState> m_selectedOpponentKnightState;
    int m_rescanOpponentsCost = 20;  // gold
    int m_devChallengeIndexOverride = -1;
    bool m_ScannedWithAdvert = true;
    bool m_knightInitialIntroDone = false;
    bool m_isLiftMoving = false;
    bool m_isListOnItsWay = false;
    bool m_isNewListOwed = false;
    Ref<Animator> m_liftAnimator;
    KnightProfileRequest m_profileRequest;
};
