#pragma once

#include <memory>
#include <string>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/items/knight/KnightState.h"

// Saves the look of the player's knight, and remembers the player's own colours while a special livery is worn.
class GameDataWargear final : public ISaveGameHandler {
public:
    GameDataWargear();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // All of these concern the active knight.
    void ApplyAutomatedColoring();
    void UpdateStoredCustomisableLivery();  // nothing while a special livery is worn
    void ApplyStoredCustomisableLivery();
    KnightState& GetStoredCustomisableLivery() { return m_savedCustomisableLivery; }
    std::shared_ptr<KnightState> CreateCustomizationSnapshot() const;  // to undo a preview with
    void ApplyCustomisationState(const KnightState& ks, bool refreshKnight);
    void ReapplyCurrentCustomisation();
    void OnItemEquipped(InventoryItem& itm) const;

    // Whether its look grants a bonus. `bonusType` is a text id and `duration` in seconds.
    bool GetCustomisationBonus(EItemEffectType& effect, float& percent, std::string& bonusType, float& duration) const;

private:
    KnightStateWithSaveableCustomisation m_savedCustomisableLivery;
};
