#pragma once

#include <array>
#include <string>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

enum class EConsumableType {
    MissionPassive,  // a boost: switched on by the player, spent when a mission starts
    Revive,          // spent on the failure screen
};

// The player's stock of one boost, or of revives.
class GameDataConsumable {
public:
    GameDataConsumable(EConsumable consumable, EConsumableType type, int initialQty, std::string nameStringId,
                       std::string descStringId);

    int GetCount() const { return m_count; }
    bool IsToggledOn() const { return m_toggledOn; }              // wanted for the next mission
    bool IsCurrentlyActive() const { return m_currentlyActive; }  // in effect in this one
    const std::string& GetNameStringId() const { return m_nameStringId; }
    const std::string& GetDescStringId() const { return m_descStringId; }

    void IncrementCount(int count);  // also switches a boost on
    void Consume(int count);
    void ToggleOnOff();
    void OnMissionStart();
    void Disable() { m_currentlyActive = false; }

    void Load(const ZRKeyValueStore& store);
    void Save(ZRKeyValueStore& store) const;

private:
    static void VisitKeys(auto& self, const auto& visit);

    EConsumableType m_type;
    int m_initialQty;
    std::string m_nameStringId;
    std::string m_descStringId;
    int m_count;
    bool m_toggledOn = false;
    bool m_currentlyActive = false;
    std::string m_savePrefix;
};

// The revives and one-mission boosts that the player owns. What a boost does is in CoreValues::Consumables.
class GameDataConsumables final : public ISaveGameHandler {
public:
    GameDataConsumables();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    GameDataConsumable* Get(EConsumable consumable);  // none for Count, Random and Invalid
    void AddConsumables(EConsumable consumable, int count);
    bool IsCurrentlyActive(EConsumable consumable);

    void OnMissionStart();
    void DisableAllConsumables();
    void ToggleOffAllConsumables();
    void ToggleOnAllConsumables();

private:
    std::array<GameDataConsumable, static_cast<size_t>(EConsumable::Count)> m_consumables;
};
