#pragma once

#include <array>

#include "game/ui/widgets/ZRRecommendedActivityBase.h"

class GameDataChallenge;
class GameDataLevel;
class TextLabel;
class ZRAutocroppedImage;

// A card of Home's carousel that suggests one mission and one of its challenges.
class RecommendedMissionBase : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedMissionBase>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override { return m_selectedMission != nullptr; }
    void ActivitySelected() override;

protected:
    virtual bool GetMission(GameDataLevel*& mission, int& missionIndex, GameDataChallenge*& challenge) = 0;
    virtual void GoToCorrectMapScreen() = 0;

    Ref<TextLabel> m_titleText, m_typeText;
    std::array<Ref<SceneObject>, 3> m_stars;  // those that have been won
    Ref<SceneObject> m_wargearWarning;
    Ref<ZRAutocroppedImage> m_environmentImage;
    bool m_warnAboutWargear = false;  // when nothing the player owns is good enough

    GameDataLevel* m_selectedMission = nullptr;  // these three are none without a suggestion
    int m_selectedMissionID = -1;
    GameDataChallenge* m_selectedChallenge = nullptr;

private:
    bool CanMeetEntryConditions() const;
};

// The next mission of the story, or the chapter that has just opened.
class RecommendedMissionNew final : public RecommendedMissionBase {
public:
    static void Describe(Fields<RecommendedMissionNew>& f);

    void Refresh() override;
    void CalculatePriority() override;
    std::string GetAnalyticsName() const override;

private:
    bool GetMission(GameDataLevel*& mission, int& missionIndex, GameDataChallenge*& challenge) override;
    void GoToCorrectMapScreen() override;

    Ref<SceneObject> m_chapterUnlockElements, m_newMissionElements;
    Ref<TextLabel> m_headingText, m_chapterNameText;
    int m_newChapterPriority = 20;

    bool m_chapterUnlockPending = false;  // the map has yet to show it
    int m_chapterUnlockNumber = 0;
};

// The open challenge with the fewest stars.
class RecommendedMissionObjective final : public RecommendedMissionBase {
public:
    static void Describe(Fields<RecommendedMissionObjective>& f);
    std::string GetAnalyticsName() const override;

private:
    bool GetMission(GameDataLevel*& mission, int& missionIndex, GameDataChallenge*& challenge) override;
    void GoToCorrectMapScreen() override;
};

class RecommendedPatrol final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedPatrol>& f);

    void Refresh() override;
    void CalculatePriority() override;
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;

private:
    int m_PriorityIfPatrolIsFree = 20;
    int m_PriorityBoostOverCampaign = 10;  // when the next chapter wants patrol medals more than stars

    bool m_freePatrolsAvailable = false;
    int m_suggestedPatrolMission = -1;
};
