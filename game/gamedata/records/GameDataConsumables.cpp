/*
 * Keeps the stock of revives and boosts and decides when a boost is spent. Gaining a boost
 * switches it on, a mission start takes one from the stock of each boost that is on, and the
 * effect then lasts until it is disabled or a later start decides anew. The collection registers
 * itself for saving and hands each call on to its records.
 */
#include "game/gamedata/records/GameDataConsumables.h"

#include <fmt/format.h>

#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"

// The enum's name becomes part of the save keys, so renaming a value would leave its saved stock
// unread.
GameDataConsumable::GameDataConsumable(EConsumable consumable, EConsumableType type, int initialQty,
                                       std::string nameStringId, std::string descStringId)
    : m_type(type),
      m_initialQty(initialQty),
      m_nameStringId(std::move(nameStringId)),
      m_descStringId(std::move(descStringId)),
      m_count(initialQty),
      m_savePrefix(fmt::format("Consumable.{}.", EnumName(consumable))) {}

void GameDataConsumable::IncrementCount(int count) {
    m_count = SaturatingAdd(m_count, count);
    if (m_type == EConsumableType::MissionPassive) m_toggledOn = true;
}

void GameDataConsumable::Consume(int count) {
    // Widened before the minus, since negating the smallest int would overflow.
    m_count = SaturatingAdd(m_count, -int64_t{count});
    // A mission start lowers the count without coming through here, so a boost spent that way
    // stays switched on.
    if (m_count == 0) m_toggledOn = false;
}

// Switching off works at any count, switching on needs stock, and revives have no switch.
void GameDataConsumable::ToggleOnOff() {
    if (m_type == EConsumableType::MissionPassive) m_toggledOn = m_count > 0 && !m_toggledOn;
}

// With a count of 1 and the switch on, the boost takes effect and the count falls to 0. At the
// next start the count of 0 makes it inactive, so the count cannot go below zero here. A periodic
// challenge spends nothing.
void GameDataConsumable::OnMissionStart() {
    if (m_type == EConsumableType::Revive || GameData::GetInstance().IsPeriodicChallengeActive()) return;
    m_currentlyActive = m_count > 0 && m_toggledOn;
    if (m_currentlyActive) --m_count;  // and it stays on, even after the last
}

// The type of self is open so that one list of keys serves both the const save and the load.
// Without a saved count the record gets its initial quantity, which is 1 for revives.
void GameDataConsumable::VisitKeys(auto& self, const auto& visit) {
    visit("count", self.m_count, {.fallback = self.m_initialQty, .least = 0});
    visit("toggledOn", self.m_toggledOn);
}

void GameDataConsumable::Load(const ZRKeyValueStore& store) { VisitKeys(*this, SavedKeyReader{store, m_savePrefix}); }

void GameDataConsumable::Save(ZRKeyValueStore& store) const { VisitKeys(*this, SavedKeyWriter{store, m_savePrefix}); }

// The rows must follow the order of EConsumable, because Get uses the enum value as the index. A
// missing row does not compile, as a record has no default constructor.
GameDataConsumables::GameDataConsumables()
    : m_consumables{{
          {EConsumable::Revive, EConsumableType::Revive, 1, "STR_CONSUMABLE_NAME_REVIVE", "STR_CONSUMABLE_DESC_REVIVE"},
          {EConsumable::BoostXP, EConsumableType::MissionPassive, 0, "STR_CONSUMABLE_NAME_BOOSTXP",
           "STR_CONSUMABLE_DESC_BOOSTXP"},
          {EConsumable::BoostLoot, EConsumableType::MissionPassive, 0, "STR_CONSUMABLE_NAME_BOOSTLOOT",
           "STR_CONSUMABLE_DESC_BOOSTLOOT"},
          {EConsumable::BoostCurrency, EConsumableType::MissionPassive, 0, "STR_CONSUMABLE_NAME_BOOSTCURRENCY",
           "STR_CONSUMABLE_DESC_BOOSTCURRENCY"},
          {EConsumable::BoostKnight, EConsumableType::MissionPassive, 0, "STR_CONSUMABLE_NAME_BOOSTKNIGHT",
           "STR_CONSUMABLE_DESC_BOOSTKNIGHT"},
      }} {
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

void GameDataConsumables::Load(const ZRKeyValueStore& store) {
    for (GameDataConsumable& record : m_consumables) record.Load(store);
}

void GameDataConsumables::Save(ZRKeyValueStore& store) {
    for (const GameDataConsumable& record : m_consumables) record.Save(store);
}

GameDataConsumable* GameDataConsumables::Get(EConsumable consumable) {
    // A negative value turns into a huge index here, so the one comparison below rejects it too.
    const auto index = static_cast<size_t>(consumable);
    return index < m_consumables.size() ? &m_consumables[index] : nullptr;
}

void GameDataConsumables::AddConsumables(EConsumable consumable, int count) {
    if (GameDataConsumable* record = Get(consumable)) record->IncrementCount(count);
}

bool GameDataConsumables::IsCurrentlyActive(EConsumable consumable) {
    const GameDataConsumable* record = Get(consumable);
    return record && record->IsCurrentlyActive();
}

void GameDataConsumables::OnMissionStart() {
    for (GameDataConsumable& record : m_consumables) record.OnMissionStart();
}

// Ends the effects in progress and leaves the stock and the switches alone.
void GameDataConsumables::DisableAllConsumables() {
    for (GameDataConsumable& record : m_consumables) record.Disable();
}

void GameDataConsumables::ToggleOffAllConsumables() {
    for (GameDataConsumable& record : m_consumables)
        if (record.IsToggledOn()) record.ToggleOnOff();
}

// Boosts with nothing in stock stay off, and so do revives, because ToggleOnOff refuses both.
void GameDataConsumables::ToggleOnAllConsumables() {
    for (GameDataConsumable& record : m_consumables)
        if (!record.IsToggledOn()) record.ToggleOnOff();
}
