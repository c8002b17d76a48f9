/*
 * Defines the events that quests count and the kinds of quest that can fill a slot. The base class
 * carries the screen where a quest can be done and the virtual questions that the interface asks
 * of it. Each derived type sets that screen in its constructor or leaves it at None, and adds what
 * it is to count.
 */
#pragma once

#include <string>

#include "engine/core/EnumNames.h"
#include "game/items/ItemEnums.h"

// What the player does that quests count.
enum class EQuestEvent {
    Kill,
    OpenCrate,
    CraftItem,
    MeleeVictory,
    Massacre,
    Complete,
    FacebookInvite,
    Mission,
    MissionChallenge,
    PeriodicChallenge,
    PatrolMission,
};
// Repeats the enumerators above, so a new event has to be added in both places.
ENUM_NAMES(EQuestEvent, Kill, OpenCrate, CraftItem, MeleeVictory, Massacre, Complete, FacebookInvite, Mission,
           MissionChallenge, PeriodicChallenge, PatrolMission);

// A task that the player has been given: what it says, how far it has come, and where it can be done.
class QuestTypeBase {
public:
    enum class EScreen {
        None,
        Campaign,
        Crafting,
        Wargear,
        Settings,
        Codex,
        Customisation,
        PeriodicChallenge,
        ViewKnight,
        FacebookConnect,
        FacebookInvite,
        Count
    };

    // None by default, which leaves the quest without a text for its button.
    explicit QuestTypeBase(EScreen screen = EScreen::None) : m_screen(screen) {}
    // Virtual because slots hold their quests by this base type.
    virtual ~QuestTypeBase() = default;

    // The defaults stand for a quest with nothing to say, an empty bar and no end. The types below
    // keep them all.
    virtual std::string GetFormattedDescription() const { return {}; }
    virtual std::string GetFormattedProgress() const { return {}; }
    virtual float GetProgressBarValue() const { return 0; }
    virtual bool IsCompleted() { return false; }
    virtual bool IsRequiresInternetConnection() const { return false; }
    std::string GetGoToString() const;  // for the button that leads to its screen

    EScreen m_screen;
};

struct QuestTypeProgressCounter : QuestTypeBase {
    QuestTypeProgressCounter() : QuestTypeBase(EScreen::Campaign) {}
};

struct QuestTypeEventCounter : QuestTypeBase {
    QuestTypeEventCounter() : QuestTypeBase(EScreen::Campaign) {}
};

struct QuestTypeMission : QuestTypeBase {
    QuestTypeMission() : QuestTypeBase(EScreen::Campaign) {}

    EQuestEvent m_evt = EQuestEvent::Mission;
    std::string m_missionID;  // a level's; empty when it counts missions
    bool m_countMissions = false;
};

struct QuestTypeKill : QuestTypeBase {
    // Also handed to the quest system along with an event, to tell which type of kill it was.
    enum class EType { None, SmallHumanoid, Vehicle, Melee };

    QuestTypeKill() : QuestTypeBase(EScreen::Campaign) {}

    EType m_type = EType::None;
};

struct QuestTypeKillFaction : QuestTypeBase {
    QuestTypeKillFaction() : QuestTypeBase(EScreen::Campaign) {}

    std::string m_faction;
};

struct QuestTypeKillWithSpecificWeapon : QuestTypeBase {
    QuestTypeKillWithSpecificWeapon() : QuestTypeBase(EScreen::Campaign) {}

    ItemSubType m_weaponSubtype = ItemSubType::None;
};

struct QuestTypeCrafting : QuestTypeBase {
    QuestTypeCrafting() : QuestTypeBase(EScreen::Crafting) {}
    // With a target of 5 and 2 crafted this gives 3. It is not clamped, so a count beyond the
    // target gives a negative number.
    int GetRemainingItems() const { return m_targetCount - m_count; }

    ItemSubType m_subtype = ItemSubType::None;
    int m_targetCount = 1;
    int m_count = 0;  // crafted so far
};

// Sets no screen, unlike the other types here, so it has no button text.
struct QuestTypeComplete : QuestTypeBase {
    enum class EComplete { PaintKnight, TakePicture, LearnCodex, PeriodicChallengeTop };
};
