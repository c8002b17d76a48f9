#pragma once

#include <array>
#include <string>

#include "game/gamedata/hub/GameDataTimer.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

// One ingredient of a craft. What it was survives a restart; the item itself does not.
class GameDataCraftingSlot {
public:
    void AssignItem(ItemPtr item);  // null empties it
    void UnassignItem() { *this = {}; }
    void Load(const ZRKeyValueStore& store, std::string_view prefix, int slot);
    void Save(ZRKeyValueStore& store, std::string_view prefix, int slot) const;

    const ItemPtr& GetItem() const { return m_item; }
    ItemQuality GetQuality() const { return m_quality; }
    ItemSubType GetSubType() const { return m_subType; }  // None: empty
    bool GetIsPVP() const { return m_isPVP; }
    bool WasWorn() const { return m_wasWorn; }  // until it was laid in here

private:
    static void VisitKeys(auto& self, const auto& visit, std::string_view prefix, int slot);

    ItemQuality m_quality = ItemQuality::Common;
    ItemSubType m_subType = ItemSubType::None;
    ItemPtr m_item;
    bool m_isPVP = false;
    bool m_wasWorn = false;
};

// One workbench of the forge. It is filled with ingredients, then holds the new item while a timer runs, also with the
// game closed, and after that until it is collected. `index` is its place among the pipelines.
class GameDataCraftingPipeline {
public:
    static constexpr int NumSlots = 6;

    void Load(const ZRKeyValueStore& store, int index);
    void Save(ZRKeyValueStore& store, int index) const;  // one that has not started saves no ingredients

    // `hardCost` is what hurrying the whole craft would cost. With no time it completes at the next update.
    void StartPipeline(ItemPtr item, int hardCost, int secondsToCompletion, int index);
    void EndCrafting(int index);
    void Clear(bool clearTimer);  // it stays unlocked
    void Unlock() { m_unlocked = true; }

    bool IsUnlocked() const { return m_unlocked; }
    bool IsIdle() const { return !m_craftedItem && !m_completed; }
    bool IsInProgress() const { return m_craftedItem && !m_completed; }
    bool Completed() const { return m_completed; }
    const ItemPtr& GetCraftedItem() const { return m_craftedItem; }
    ItemSubType GetTargetSubType() const { return m_targetSubType; }
    void SetTargetSubType(ItemSubType subType) { m_targetSubType = subType; }
    bool IsQualityHigherThanExpected() const { return m_qualityHigherThanExpected; }
    void SetQualityHigherThanExpected(bool higher) { m_qualityHigherThanExpected = higher; }
    const std::string& GetAnalyticsInstanceID() const { return m_analyticsInstanceID; }

    int GetDuration() const { return m_duration; }
    TimeSpan GetTimeRemaining() const { return m_timer.GetTimeRemaining(); }
    TimeSpan GetContinuousTimeRemaining() const { return m_timer.GetContinuousTimeRemaining(); }
    int GetTimeRemainingInSeconds() const { return GetTimeRemaining().WholeSeconds(); }
    float GetProgressFraction(float durationOffset) const;  // of the time that is left: it falls from 1 to 0
    bool IsCraftingTimeMoreThanHurryThreshold() const { return m_craftingTimeMoreThanHurryThreshold; }
    float GetHardCostPerSecond() const { return m_hardCostPerSecond; }
    int GetHurryCost() const;

    GameDataCraftingSlot& GetSlot(int slot) { return m_slots.at(slot); }
    const GameDataCraftingSlot& GetSlot(int slot) const { return m_slots.at(slot); }
    const ItemPtr& GetSlotItem(int slot) const { return GetSlot(slot).GetItem(); }
    void SetSlotItem(int slot, ItemPtr item) { GetSlot(slot).AssignItem(std::move(item)); }
    ItemQuality GetSlotQuality(int slot) const { return GetSlot(slot).GetQuality(); }
    ItemSubType GetSlotSubType(int slot) const { return GetSlot(slot).GetSubType(); }
    bool DoesSlotContainItem(int slot) const { return GetSlotSubType(slot) != ItemSubType::None; }
    ItemList GetSlotItems() const;  // of the slots that describe one; nulls after a restart
    static bool IsSlotLocked(int slot);
    bool IsSlotAvailable(int slot) const { return !IsSlotLocked(slot) && !GetSlotItem(slot); }

private:
    static void VisitKeys(auto& self, const auto& visit, std::string& item);
    static void VisitJobKeys(auto& self, const auto& visit);  // those that count only while there is an item
    static void CreateLocalNotification(const InventoryItem& item, int index, DateTime fireDate);

    float m_hardCostPerSecond = 0;
    GameDataTimer m_timer;
    ItemPtr m_craftedItem;
    bool m_unlocked = false;
    bool m_craftingTimeMoreThanHurryThreshold = false;
    bool m_completed = false;
    bool m_qualityHigherThanExpected = false;
    int m_duration = 0;  // seconds
    ItemSubType m_targetSubType = ItemSubType::None;
    std::array<GameDataCraftingSlot, NumSlots> m_slots;
    std::string m_analyticsInstanceID;  // ties the events of one craft together
};
