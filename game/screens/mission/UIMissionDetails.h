#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

class GameDataChallenge;
class GameDataLevel;
class Image;
class LeaderboardPanel;
class ScrollArea;
class TextLabel;
class UIMissionChallengeHolder;
class UIMissionFitness;
class UINavButton;
class UIRect;
class UIRewardView;
class ZRUIDialogDefinition;
class ZRUIScreenButton;

// The panel of a mission's briefing: a button for each open challenge, and for the one that is picked its task, its
// rewards, whether the knight is fit for it, and the scores of others.
class UIMissionDetails final : public Component {
public:
    static void Describe(Fields<UIMissionDetails>& f);

    // For the mission that is selected in UIActions_Missions.
    void Refresh(bool onEnter, bool autoSelectChallenge);
    void SelectChallenge(int challengeIndex);
    void ToggleMode();  // between the briefing and the scores
    void OpenConfirmRescanPatrolDialog();
    void UpdateLeaderboardButtonState();
    void FitToScreen();
    void FollowRepairs();  // which the currency bar offers here too
    LeaderboardPanel* GetLeaderboardPanel() const { return m_leaderboardPanelComponent; }

private:
    struct Reward {
        const char* set;
        const char* source;  // none stands for any
        int currency = 0;    // in place of the set's, unless it is 0
        bool shown = true;
    };

    void PickChallenge(GameDataLevel& level, bool autoSelectChallenge);
    void ShowButtons(const GameDataLevel& level);
    void UpdateChallengeHolderVisibility();
    void UpdateChallenge();
    void ShowFitness();
    void UpdatePanelDisplayMode();

    Reward ShowPatrol(GameDataChallenge& challenge, std::string& description);
    Reward ShowObjective(const GameDataChallenge& challenge, std::string& description);
    void ShowDescription(const GameDataChallenge& challenge, std::string description);
    void ShowReward(GameDataChallenge& challenge, const Reward& reward);
    void ShowBonusItem(const GameDataChallenge& challenge);
    void ChooseMode(const GameDataChallenge& challenge);

    Ref<UIRect> m_mainDetailsPanel;
    int m_panelWidthMin = 0, m_panelWidthMax = 0;  // canvas units, on a screen of 4:3 and of 16:9
    Ref<TextLabel> m_title;
    std::vector<Ref<UIMissionChallengeHolder>> m_challengeHolders;
    std::vector<Ref<SceneObject>> m_scorePanels;  // not for patrols, which have no score to beat
    Ref<SceneObject> m_leaderBoardPanel;          // with a LeaderboardPanel
    Ref<TextLabel> m_leaderBoardsButtonText;
    Ref<SceneObject> m_leaderBoardsButton;
    Ref<SceneObject> m_leaderBoardRoot, m_missionDetailsRoot;
    Ref<TextLabel> m_ObjectiveHeader, m_ObjectiveInfo;
    Ref<ScrollArea> m_missionDescriptionScrollRect;
    Ref<TextLabel> m_missionDescription;
    Ref<Image> m_missionImage;  // who speaks
    Ref<TextLabel> m_missionRewardIdentifiedText;
    Ref<SceneObject> m_starRewardRoot;
    Ref<UIRewardView> m_rewardDisplay;
    Ref<SceneObject> m_bonusItemPanel;
    Ref<UIRewardView> m_bonusItemDisplay;
    Ref<TextLabel> m_bonusItemChanceText;
    Ref<UIMissionFitness> m_fitness;
    Ref<ZRUIScreenButton> m_readyButton, m_deploymentButton, m_backButton;
    Ref<SceneObject> m_rescanPatrolButton;
    Ref<ZRUIDialogDefinition> m_rescanPatrolConfirmDialog;
    float m_indentDescriptionTweak = 0;  // canvas units that the text keeps below the portrait

    int m_numChallenges = 0;
    bool m_detailsMode = true;             // and not the scores
    bool m_leaderboardButtonUsed = false;  // from then on the player's choice stands
    bool m_knightCanWalk = true;           // as the fitness that is shown has it
    Ref<LeaderboardPanel> m_leaderboardPanelComponent;
    Ref<UINavButton> m_leaderboardButtonComponent;
};
