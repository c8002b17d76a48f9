#pragma once

#include "game/liveops/quests/CountingQuests.h"

class GameDataChallenge;
class GameDataLevel;

// The quests that watch how far the player has come.

// A mission to win, with so many stars if need be; or a number of missions of one kind.
class QuestTypeMission final : public QuestTypeBase {
public:
    QuestTypeMission() : QuestTypeBase(EScreen::Campaign) {}
    static void Describe(Fields<QuestTypeMission>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    bool IsQuestValidOnLoad() const override;
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam&, const QuestEventParam&) override;
    bool IsRequiresInternetConnection() const override { return m_evt == EQuestEvent::PeriodicChallenge; }
    void Reset() override;
    std::string GetFormattedDescription() const override;
    std::string GetFormattedProgress() const override;
    float GetProgressBarValue() const override;
    int GetTargetCount() const override { return m_target; }
    void Load(const ZRKeyValueStore& store, std::string_view prefix) override;
    void Save(ZRKeyValueStore& store, std::string_view prefix) const override;

    EQuestEvent GetQuestEvent() const { return m_evt; }
    bool CountMissions() const { return m_countMissions; }
    const std::string& GetMissionID() const { return m_missionID; }
    const GameDataChallenge* FindChallenge() const;         // of that mission; none when it counts missions
    static const GameDataChallenge* FindRandomChallenge();  // the open one with the fewest stars, if there is any

private:
    void RollTarget() override;
    std::string GetCountingDescription() const;
    const GameDataLevel* FindRandomMission() const;

    EQuestEvent m_evt = EQuestEvent::Mission;
    std::string m_missionID;    // a level's
    std::string m_challengeID;  // of that level, for MissionChallenge
    int m_stars = 0;            // 0: any result will do
    int m_minMissions = 0;      // with both above 0 it counts missions
    int m_maxMissions = 0;      // itself never drawn
    bool m_randomMission = false;
    bool m_countMissions = false;
    int m_count = 0, m_target = 0;
};

// A level, experience, stars or gear score to reach, or to gain from the day on which the quest was handed out.
class QuestTypeProgressCounter final : public QuestTypeCounter {
public:
    enum class EProgressCounter {
        LevelAbsolute,
        LevelRelative,
        XPRelative,
        XPRelativeWithoutDying,
        StarsAbsolute,
        StarsRelative,
        GearScoreAbsolute,
        GearScoreRelative
    };
    friend ENUM_NAMES(EProgressCounter, LevelAbsolute, LevelRelative, XPRelative, XPRelativeWithoutDying, StarsAbsolute,
                      StarsRelative, GearScoreAbsolute, GearScoreRelative);

    static void Describe(Fields<QuestTypeProgressCounter>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    bool IsQuestValidOnLoad() const override;
    bool IsCompleted() override;
    void Reset() override;
    std::string GetFormattedDescription() const override;
    float GetProgressBarValue() const override;
    void Load(const ZRKeyValueStore& store, std::string_view prefix) override;
    void Save(ZRKeyValueStore& store, std::string_view prefix) const override;

private:
    void RollTarget() override;
    void UpdateCount();
    std::string_view GetProgressStringID() const override;

    EProgressCounter m_counter = EProgressCounter::LevelAbsolute;
    int m_initial = 0;  // what the player had then
};

// Something to do once.
class QuestTypeComplete final : public QuestTypeBase {
public:
    using EComplete = EQuestAct;

    static void Describe(Fields<QuestTypeComplete>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam& param2) override;
    // An event's page is empty without one.
    bool IsRequiresInternetConnection() const override { return m_complete == EComplete::PeriodicChallengeTop; }
    std::string GetFormattedDescription() const override;
    std::string GetFormattedProgress() const override;

private:
    void RollTarget() override;  // picks the screen where it is done, unless one is given

    EComplete m_complete = EComplete::PaintKnight;
    float m_targetValue = 0;  // the reward tier of an event, 1 to 5
    std::string m_targetID;   // the page of the codex
    std::string m_stringID;   // a description of its own; may be empty
};

class QuestTypeSocialLogin final : public QuestTypeBase {
public:
    enum class ELogin { Facebook, GameCenter, Twitter };
    friend ENUM_NAMES(ELogin, Facebook, GameCenter, Twitter);

    static void Describe(Fields<QuestTypeSocialLogin>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    bool IsCompleted() override;
    std::string GetFormattedDescription() const override;
    std::string GetFormattedProgress() const override;

private:
    void RollTarget() override;
    bool IsConnected() const;

    ELogin m_login = ELogin::Facebook;
};
