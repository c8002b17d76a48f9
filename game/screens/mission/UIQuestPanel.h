#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class Image;
class QuestSlot;
class QuestTypeBase;
class TextLabel;
class UIRewardView;
class ZRUIScreenButton;

// Shows one quest slot: the task, how far it has come, what it pays, and a button to where it can be done.
class UIQuestPanel final : public Component {
public:
    static void Describe(Fields<UIQuestPanel>& f);

    void Init(std::shared_ptr<QuestSlot> slot);
    void Refresh();
    void ShowSeparator();
    void HideSeparator();

    void CollectReward();
    void GoToScreen();
    void GoToCraftingScreen();  // for a crafting quest only
    void CheatSkip();           // for developers: the quest counts as done

    void OnFrame(float dt) override;

private:
    void ShowQuest();
    void ShowMessage(const std::string& message);
    void ShowButtons(bool collect);
    void RefreshTimers();
    void RefreshGoToButton();  // some quests can only be done with a connection
    void GoToSocialNetwork();
    void GoToCampaign();

    Ref<SceneObject> m_inactiveLayout, m_activeLayout;
    Ref<SceneObject> m_questCompletedGroup, m_questProgressGroup;
    Ref<TextLabel> m_inactiveInfo;
    std::vector<Ref<TextLabel>> m_questTitle;  // of both layouts
    Ref<TextLabel> m_questTimer, m_questProgress, m_questDescription;
    Ref<TextLabel> m_rewardInfo;  // may be none
    Ref<Image> m_questProgressBar;
    Ref<UIRewardView> m_reward;
    Ref<SceneObject> m_debugSkipButton;
    Ref<SceneObject> m_collectButton;
    Ref<ZRUIScreenButton> m_goToButton;
    Ref<TextLabel> m_goToLabel;
    Ref<SceneObject> m_separator;  // from the panel below

    std::shared_ptr<QuestSlot> m_slot;
    std::shared_ptr<QuestTypeBase> m_quest;  // these two as they were last shown
    bool m_shownCompleted = false;
    int m_justSkipped = 0;  // frames in which it is still refreshed
};
