#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/math/Color.h"
#include "game/online/calls/LeaderboardReplies.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class GameDataPeriodicChallengeBase;
class Image;
class LeaderboardPanel;
class Material;
class MultiplayerPVPStatsDataView;
class PageNavigationDots;
class PeriodicChallengeLoadoutItem;
class PeriodicChallengeRewardTierBar;
class TextLabel;
class UIAdButton;
class UINavButton;
class UIRewardView;
class ZRAutocroppedImage;
class ZRCollectableCounter;
class ZRTweener;
struct AdvertPoint;

// The page of one event: a leaderboard for each occurrence, and while it can be entered a page on what it is about. The
// season of duels has the same page with other buttons.
class UIScreen_EventDetails : public UIFrontEndScreen {
public:
    enum class EventState { Enterable, Inactive, ProcessingRewards, LockedByRequirements };

    static void Describe(Fields<UIScreen_EventDetails>& f);
    static bool IsInMultiplayerMode() { return Kept().s_isMultiplayer; }  // the event shown last
    // It next opens with the introduction to the event's collection.
    static void ForceShowCollectionIntro() { Kept().s_forceShowCollectionIntro = true; }
    static bool IsCollectionIntroForced() { return Kept().s_forceShowCollectionIntro; }
    static int GetCurrentPage() { return Kept().s_currentPage; }

    // What the page's buttons are bound to.
    void OnPlayButtonPressed();
    void DisplayRewards();
    void DisplayAdvertDialog() { WatchAdForFreeAttempt(); }
    void ChangePage(int offset);
    void NextPage() { ChangePage(1); }
    void PreviousPage() { ChangePage(-1); }
    void MultiplayerGoToSelectOpponentScreen();
    void Back();

    void Enter() override;
    void BeginExit(ZRUIScreenActivate eScreenActivate) override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    // Of the last event that was shown.
    struct Statics {
        int s_currentPage = 0;
        LeaderboardView s_boardView = LeaderboardView::MyScore;
        bool s_isMultiplayer = false;
        bool s_forceShowCollectionIntro = false;
        int s_occurrenceOfKnight = 0;  // each lends another one
    };
    static Statics& Kept() { return PerRun<Statics>(); }

    void ShowKnight();
    void EnterMultiplayer(std::string_view previousScreen);
    void IntroduceCollection();
    EventState FindState() const;
    void Refresh(bool force, bool goToDefaultPage);
    void ShowTitle();
    void DisplayPage();
    void DisplayInfoPage();
    void DisplayTopRewards();
    void DisplayLeaderboardPage();
    void ColourEnemyLevel();
    void RefreshButtons();
    void RefreshMultiplayerButtons();
    void RefreshAdvertButton();
    void RefreshTokenDisplay();
    void WatchAuthentication();
    void UpdatePageInfo();
    void ProcessMultiplayer();
    void GiveFreeMedals();
    void UpdateTierBar();
    bool IsShowingRunningOccurrence() const;
    void GoHome() const;

    void StartEvent();
    void WatchAdForFreeAttempt();
    void FinishedWatchingAd(bool isAllowReward);
    void ClosedVideoAd();
    AdvertPoint AdPoint() const;

    Ref<TextLabel> m_title, m_subtitle;
    Ref<ZRAutocroppedImage> m_banner;
    Ref<Image> m_eventIcon;
    Ref<PeriodicChallengeRewardTierBar> m_tierBar;
    Ref<ZRTweener> m_tierBarTweener;
    Ref<TextLabel> m_pageTitle, m_pageInfo;
    Ref<PageNavigationDots> m_pageDots;
    Ref<LeaderboardPanel> m_leaderboardPanel;
    Ref<TextLabel> m_deployButtonLabel;
    Ref<SceneObject> m_preChallengePanel, m_postChallengePanel;  // what it is about, and the board
    Ref<TextLabel> m_description;
    Ref<UIAdButton> m_adButton;
    Ref<UINavButton> m_deployButton, m_rewardsButton;
    std::shared_ptr<Material> m_greyscaleMaterial;
    Ref<TextLabel> m_topPlayerWinText;
    Ref<TextLabel> m_enemyLevelText;
    Ref<Image> m_enemyLevelGlow;
    Ref<TextLabel> m_loadoutHeader;
    std::vector<Ref<UIRewardView>> m_topTierRewards;
    std::vector<Ref<PeriodicChallengeLoadoutItem>> m_loadoutItems;  // cannon, carapace weapon, gun, melee
    std::vector<Color> m_enemyLevelTextColors;                      // from an easy fight to a hopeless one
    std::vector<Ref<SceneObject>> m_normalEventObjects, m_multiplayerObjects;
    Ref<UINavButton> m_valourMedalButton, m_selectOpponentButton;
    Ref<TextLabel> m_selectOpponentLabel;
    Ref<MultiplayerPVPStatsDataView> m_knightStatView;
    Ref<SceneObject> m_tokenToolTipRoot;
    Ref<TextLabel> m_tokenToolTipText;
    Ref<ZRTweener> m_tokenToolTipTweener;
    Ref<SceneObject> m_tokenExtraMessageRoot;
    Ref<TextLabel> m_tokenExtraMessageText;
    Ref<ZRCollectableCounter> m_tokenCounter;
    Ref<SceneObject> m_developerTokenPanel;  // never shown to players; may be none

    std::shared_ptr<GameDataPeriodicChallengeBase> m_periodicChallengeData;
    EventState m_eventState = EventState::Inactive;
    int m_numPages = 0;
    int m_infoPageIndex = -1;
    int m_latestChallengePageIndex = 0;
    bool m_infoPageEnabled = false;
    bool m_Authenticated = false;
    bool m_playButtonInteractionEnabled = false;
    std::string m_localisedEndsMsg;
    bool m_playedKnightAnim = false;
    bool m_isMultiplayer = false;
    int m_rankShownInTier = -1;
};

// The overview of the season is that page.
class UIScreen_Multiplayer_Overview final : public UIScreen_EventDetails {
public:
    static void Describe(Fields<UIScreen_Multiplayer_Overview>& f);
};
