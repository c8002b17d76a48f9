/*
 * Keeps running totals by name in a sorted map and carries them through the save. The constructor
 * registers the object for save handling, after which Load rebuilds the map and Save writes it
 * out. The key "Stats" holds a comma-separated index of the names, and Load finds the values
 * through that index alone.
 */
#include "game/gamedata/records/GameDataStatTracker.h"

#include <cmath>

#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"

GameDataStatTracker::GameDataStatTracker() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataStatTracker::Load(const ZRKeyValueStore& store) {
    m_stats.clear();
    const std::string names = store.GetString("Stats");
    for (const std::string_view name : Strings::Words(names, ",")) {
        const double value = store.GetDouble(std::string("Stats.").append(name));
        // Zero needs no entry, as GetValue gives 0 for a missing name; a NaN or infinity let in
        // here would spoil the sums.
        if (value != 0 && std::isfinite(value)) m_stats.emplace(name, value);
    }
}

void GameDataStatTracker::Save(ZRKeyValueStore& store) {
    std::string names;
    for (const auto& [name, value] : m_stats) {
        store.SetDouble("Stats." + name, value);
        names.append(names.empty() ? "" : ",").append(name);
    }
    store.SetString("Stats", names);
}

// A name not yet in the map starts from 0.
void GameDataStatTracker::Increment(std::string_view statID, int amount) { m_stats[std::string(statID)] += amount; }

double GameDataStatTracker::GetValue(std::string_view key) const {
    const auto found = m_stats.find(key);
    return found == m_stats.end() ? 0 : found->second;
}

double GameDataStatTracker::GetTotalCountContaining(std::string_view str1, std::string_view str2) const {
    const std::string first = LowerCase(str1);
    const std::string second = LowerCase(str2);
    double total = 0;
    for (const auto& [name, value] : m_stats) {
        const std::string lowered = LowerCase(name);
        // Both parts must occur, in either order, and they may overlap.
        if (lowered.find(first) != lowered.npos && lowered.find(second) != lowered.npos) total += value;
    }
    return total;
}
