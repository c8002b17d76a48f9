/*
 * Declares the quests that hold a count and a target and measure progress as one against the
 * other. QuestTypeCounter keeps both numbers and the common bar, text and saving; a derived class
 * decides in HandleQuestEvent what counts and names its progress text through GetProgressStringID.
 * Instantiate is const and makes a copy for a slot, so the numbers of a running quest live in that
 * copy and not in the definition. RollTarget settles the target, and Load and Save carry the state
 * between sessions, with overrides where a class has more to keep.
 */
#pragma once

#include "game/items/ItemEnums.h"
#include "game/liveops/quests/QuestTypeBase.h"

// The quests that count events up to a target.
class QuestTypeCounter : public QuestTypeBase {
public:
    static void Describe(Fields<QuestTypeCounter>& f);

    void Reset() override;
    std::string GetFormattedProgress() const override;
    float GetProgressBarValue() const override;
    // QuestSlot::RecordCollection adds this number to the recorded product name when it is above
    // 1.
    int GetTargetCount() const override { return m_target; }
    void Load(const ZRKeyValueStore& store, std::string_view prefix) override;
    void Save(ZRKeyValueStore& store, std::string_view prefix) const override;

protected:
    using QuestTypeBase::QuestTypeBase;
    // An override that needs the rolled number must call this one first and adjust m_target
    // afterwards, as QuestTypeProgressCounter does.
    void RollTarget() override;
    // For quests fed by events. QuestTypeProgressCounter does without it and sets m_count from the
    // player's data.
    void CountOne();
    virtual std::string_view GetProgressStringID() const = 0;  // of a text with the count and the target

    // QuestTypeProgressCounter takes MinCount alone as the goal of its absolute kinds, whatever
    // was rolled.
    int MinCount = 0, MaxCount = 0;  // of the target, at the first and at the last level of the player
    int m_count = 0, m_target = 0;
};

// Any event, whatever it is about.
class QuestTypeEventCounter : public QuestTypeCounter {
public:
    static void Describe(Fields<QuestTypeEventCounter>& f);

    // CopyFor receives *this with the static type of the class that contains the call. A derived
    // class therefore needs its own override, as QuestTypeCrafting has, or the slot would be given
    // a plain QuestTypeEventCounter.
    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam&, const QuestEventParam&) override;
    std::string GetFormattedDescription() const override;

protected:
    std::string_view GetProgressStringID() const override { return ProgressStringID; }

    EQuestEvent QuestEvent{};
    std::string ProgressStringID;
    std::string DescriptionStringID;  // of a text with the target
};

class QuestTypeCrafting final : public QuestTypeEventCounter {
public:
    enum class ECrafting {
        None,
        SpecificSubType,
        Quality,
        SpecificSubTypeAndQuality,
        RandomSubType,
        RandomSubTypeAndQuality
    };
    // The names are listed apart from the enum, so a new enumerator has to be added in both
    // places.
    friend ENUM_NAMES(ECrafting, None, SpecificSubType, Quality, SpecificSubTypeAndQuality, RandomSubType,
                      RandomSubTypeAndQuality);

    QuestTypeCrafting();
    static void Describe(Fields<QuestTypeCrafting>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    bool IsQuestValid() const override;
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) override;
    std::string GetFormattedDescription() const override;
    void Load(const ZRKeyValueStore& store, std::string_view prefix) override;
    void Save(ZRKeyValueStore& store, std::string_view prefix) const override;

    // With a target of 5 and a count of 2 this gives 3.
    int GetRemainingItems() const { return m_target - m_count; }
    ItemSubType GetItemSubType() const { return m_subType; }

private:
    // The quest's type is a template parameter so that one list of keys can take a const quest as
    // well as one that may be changed.
    template <class Quest, class Visitor>
    static void VisitKeys(Quest& quest, const Visitor& visit);
    void RollTarget() override;
    void RaiseQuality();

    ItemQuality m_quality = ItemQuality::Common;  // or better
    ItemSubType m_subType = ItemSubType::None;    // None: any
    // At the default of 1 the quality stays as it is.
    float m_keepsQuality = 1;                     // the chance that the quality is not one step higher
    ECrafting m_crafting = ECrafting::None;
    int m_minGearScore = 0;
};

class QuestTypeKill final : public QuestTypeCounter {
public:
    using EType = EQuestKill;

    // The constructor with a screen comes from QuestTypeBase, which QuestTypeCounter passes on by
    // inheriting its constructors.
    QuestTypeKill() : QuestTypeCounter(EScreen::Campaign) {}
    static void Describe(Fields<QuestTypeKill>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) override;
    std::string GetFormattedDescription() const override;
    EType GetType() const { return m_type; }

private:
    std::string_view GetProgressStringID() const override;

    EType m_type = EType::None;
};

class QuestTypeKillFaction final : public QuestTypeCounter {
public:
    QuestTypeKillFaction() : QuestTypeCounter(EScreen::Campaign) {}
    static void Describe(Fields<QuestTypeKillFaction>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) override;
    std::string GetFormattedDescription() const override;
    const std::string& GetFaction() const { return m_faction; }

private:
    std::string_view GetProgressStringID() const override { return "STR_QUEST_KILLFACTION_PROGRESS"; }

    std::string m_faction;  // "Ulvek" or "Zovov"
};

// Kills by the player with a weapon of one kind, which must be worn at that moment.
class QuestTypeKillWithSpecificWeapon final : public QuestTypeCounter {
public:
    QuestTypeKillWithSpecificWeapon() : QuestTypeCounter(EScreen::Campaign) {}
    static void Describe(Fields<QuestTypeKillWithSpecificWeapon>& f);

    std::shared_ptr<QuestTypeBase> Instantiate(EQuestSlot slot) const override { return CopyFor(slot, *this); }
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam& param2) override;
    std::string GetFormattedDescription() const override;
    ItemSubType GetWeaponSubType() const { return m_weaponSubType; }

private:
    std::string_view GetProgressStringID() const override { return "STR_QUEST_KILLWITHSPECIFICWEAPON_PROGRESS"; }

    ItemSubType m_weaponSubType = ItemSubType::None;
};
