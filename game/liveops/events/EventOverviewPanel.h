#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class GameDataPeriodicChallengeBase;
class Image;
class Material;
class PeriodicChallengeRewardTier;
class Sprite;
class TextLabel;
class UINavButton;
class ZRAutocroppedImage;

// One event on the overview: what it is, who may enter, what the best win, how long it lasts, and the player's rank.
class EventOverviewPanel final : public Component {
public:
    enum class State {
        Available_New,
        Available_Entered,
        ProcessingRewards,
        LockedByRequirements,
        Locked_AndEntered,
        Inactive,
        Unset
    };

    static void Describe(Fields<EventOverviewPanel>& f);
    static State StateOf(const GameDataPeriodicChallengeBase& event);

    void Setup(std::shared_ptr<GameDataPeriodicChallengeBase> event, State state);
    void ChangeState(State state);
    bool TimerIsShown() const { return m_state == State::Available_New || m_state == State::Available_Entered; }
    void GotoEventDetailsScreen();

    void OnFrame(float dt) override;

private:
    void UpdateVisuals();
    void ShowEvent();
    void ShowSpecialEvent();
    void ShowRequirements();
    void ShowState();
    void ShowColour(bool glowingBorder);
    void ShowGrey();
    void UpdateCountdown();
    void UpdateCurrentRank();

    Ref<TextLabel> m_title, m_description;
    Ref<SceneObject> m_requirementsRoot;
    Ref<TextLabel> m_maxLevelText, m_maxGearText, m_andOrText;
    Ref<SceneObject> m_requirementsHighlight;
    Ref<SceneObject> m_timerRoot, m_timerHighlightRed, m_timerHighlightGreen;
    Ref<TextLabel> m_timerText;
    Ref<SceneObject> m_levelWarningMessage, m_freeAttemptMessage;
    Ref<PeriodicChallengeRewardTier> m_rewardsDisplay;
    Ref<CanvasGroup> m_rewardsGroup;
    Ref<TextLabel> m_rewardsTitle;
    Ref<Image> m_specialEventImage;
    std::shared_ptr<Sprite> m_renegadeSpecialEventOverlay, m_demonSpecialEventOverlay, m_anniversarySpecialEventOverlay;
    std::shared_ptr<Sprite> m_anniversaryLiverySpecialEventOverlay, m_thessynSpecialEventOverlay;
    Ref<SceneObject> m_currentRankPanel;
    Ref<Image> m_currentRankIcon;
    Ref<TextLabel> m_currentRankName, m_currentRankTopN;
    Ref<Image> m_eventIcon;
    Ref<ZRAutocroppedImage> m_background;
    Ref<UINavButton> m_button;
    Ref<Image> m_normalBorder, m_glowingBorder;
    std::shared_ptr<Material> m_blackAndWhiteMaterial;
    int m_minutesToUseRed = 120;
    Color m_textColWhite = Color::White();
    Color m_textColGrey{0.5f, 0.5f, 0.5f, 1};
    int m_maxAmountOfFreeAttemptsMonthlyPass = 2;

    std::shared_ptr<GameDataPeriodicChallengeBase> m_challengeEvent;
    State m_state = State::Unset;
    int m_rankTier = -2;  // the one that is shown; -1 for none
};
