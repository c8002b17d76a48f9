#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/ZRXmlResource.h"

class AttackableObject;
class InventoryItem;
class ZRKeyValueStore;
struct AttackInfo;

enum class EQuestSlot { Progress, AlwaysOn, Daily, Weekly, VIP };
ENUM_NAMES(EQuestSlot, Progress, AlwaysOn, Daily, Weekly, VIP);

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
ENUM_NAMES(EQuestEvent, Kill, OpenCrate, CraftItem, MeleeVictory, Massacre, Complete, FacebookInvite, Mission,
           MissionChallenge, PeriodicChallenge, PatrolMission);

enum class EQuestKill { None, SmallHumanoid, Vehicle, Melee };
ENUM_NAMES(EQuestKill, None, SmallHumanoid, Vehicle, Melee);

enum class EQuestAct { PaintKnight, TakePicture, LearnCodex, PeriodicChallengeTop };
ENUM_NAMES(EQuestAct, PaintKnight, TakePicture, LearnCodex, PeriodicChallengeTop);

// What an event is about. A quest passes over the kinds that it does not look for.
using QuestEventParam = std::variant<std::monostate, const AttackableObject*, const AttackInfo*, const InventoryItem*,
                                     EQuestKill, EQuestAct, int, std::string_view>;

// What all definitions of assets/data/QuestsData.xml have.
struct QuestSettings {
    static void Describe(Fields<QuestSettings>& f);

    std::string ID;                  // saved games know the quest by it
    std::string UnlockAt;            // the level to clear first; may be empty
    std::string DisableOnPlatforms;  // "Android,iOS"
    float Weight = 0;                // of the draw; 0 takes the quest away from those who have it
    bool OnceEver = false;           // never drawn again once its reward was collected
    bool SlotProgress = false;
    bool SlotAlways = false;
    bool SlotDaily = false;
    bool SlotWeekly = false;
    bool SlotVIP = false;
    float DailyScale = 1;  // factors on what is to be done
    float WeeklyScale = 1;
};

// A task: as a definition of QuestsData, or as the copy of one that a slot holds, with a target and progress of its
// own.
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
    friend ENUM_NAMES(EScreen, None, Campaign, Crafting, Wargear, Settings, Codex, Customisation, PeriodicChallenge,
                      ViewKnight, FacebookConnect, FacebookInvite);

    static void Describe(Fields<QuestTypeBase>& f);
    virtual ~QuestTypeBase() = default;

    virtual std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot) const { return nullptr; }
    virtual bool IsQuestValid() const;  // may be handed out now
    virtual bool IsQuestValidOnLoad() const { return m_settings.Weight != 0; }
    virtual void OnQuestEvent(EQuestEvent, int /*param*/) {}
    virtual void HandleQuestEvent(EQuestEvent, const QuestEventParam&, const QuestEventParam&) {}
    virtual bool IsCompleted() { return m_isCompleted; }  // some look for their progress only when they are asked
    virtual bool IsResetOnDeath() const { return m_resetOnDeath; }
    virtual bool IsRequiresInternetConnection() const { return false; }
    virtual void Reset();

    virtual std::string GetFormattedDescription() const { return "[Not Implemented: " + m_settings.ID + "]"; }
    virtual std::string GetFormattedProgress() const { return "[Progress]"; }
    virtual float GetProgressBarValue() const { return 0; }
    virtual int GetTargetCount() const { return 1; }
    std::string GetGoToString() const;  // for the button that leads to its screen

    // The progress of a slot's quest.
    virtual void Load(const ZRKeyValueStore&, std::string_view /*prefix*/) {}
    virtual void Save(ZRKeyValueStore&, std::string_view /*prefix*/) const {}
    // Whether a definition is spent.
    void LoadDef(const ZRKeyValueStore& store);
    void SaveDef(ZRKeyValueStore& store) const;

    bool IsQuestValidForSlot(EQuestSlot slot) const;
    float GetWeight() const { return m_settings.Weight; }
    const std::string& GetQuestDefID() const { return m_settings.ID; }
    void MarkAsCompleted() { m_neverAgain |= m_settings.OnceEver; }
    bool IsAvailableOnThisPlatform() const;
    bool IsAvailableOnPlatform(std::string_view platform) const;

    const QuestSettings& GetSettings() const { return m_settings; }
    const std::string& GetRewardID() const { return m_rewardId; }
    EScreen GetScreen() const { return m_screen; }

protected:
    explicit QuestTypeBase(EScreen screen = EScreen::None) : m_screen(screen) {}

    template <class Quest>
    static std::shared_ptr<Quest> CopyFor(EQuestSlot slot, const Quest& definition) {
        const auto quest = std::make_shared<Quest>(definition);
        quest->BeginIn(slot);
        return quest;
    }
    void BeginIn(EQuestSlot slot);
    virtual void RollTarget() {}  // of a quest that has just been handed out
    // Between the two by the player's level, more or less by `randomFactor`, and scaled for the slot. At least 1.
    int GenerateTargetCount(int min, int max, float randomFactor) const;

    QuestSettings m_settings;
    EQuestSlot m_questSlot = EQuestSlot::Progress;  // that it was made for
    EScreen m_screen;
    std::string m_rewardId;  // the source in the set "Quest_Progress"
    bool m_isQuestDef = true;
    bool m_isCompleted = false;
    bool m_neverAgain = false;  // of a definition
    bool m_resetOnDeath = false;
};
