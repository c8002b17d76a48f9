#pragma once

#include <array>
#include <vector>

#include "game/ui/screens/UIScreen.h"

class GameDataChallenge;
class GameDataLevel;
class TextLabel;

// One level in the developers' list, showing one of its challenges at a time.
class LevelListEntry final : public Component {
public:
    static void Describe(Fields<LevelListEntry>& f);

    void Init(GameDataLevel& level);
    void Refresh();
    void CycleChallenges();
    void Pressed();

private:
    Ref<TextLabel> m_IDLabel, m_NameLabel, m_ChalIDLabel, m_ChalNameLabel, m_ChalDescLabel, m_ChalButtonLabel;
    Ref<TextLabel> m_EnemyLevelLabel, m_totalScoreLabel;
    std::array<Ref<SceneObject>, 3> m_stars;

    int m_iChallenge = 0;
    GameDataLevel* m_Level = nullptr;  // bound anew whenever the list is entered, so a reset does no harm
    GameDataChallenge* m_Challenge = nullptr;
};

// Starts any mission, open or not.
class UIScreen_DevMissions final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_DevMissions>& f);

    void BeginEnter() override;
    void Enter() override;
    void BackButtonPressed();
    void EquipmentButtonPressed() { GoToScreen("Wargear"); }

private:
    Ref<LevelListEntry> m_LevelListEntryTemplate;  // hidden

    std::vector<Ref<LevelListEntry>> m_LevelEntries;
};
