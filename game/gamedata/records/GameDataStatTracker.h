/*
 * Declares a career-wide tally of named numbers that takes part in saving through
 * ISaveGameHandler; callers add to it, read one name, or sum the names that contain two given
 * parts.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/gamedata/hub/ISaveGameHandler.h"

// The statistics of the player's whole career, by name.
class GameDataStatTracker final : public ISaveGameHandler {
public:
    using Values = std::map<std::string, double, std::less<>>;

    GameDataStatTracker();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    void Increment(std::string_view statID, int amount);
    double GetValue(std::string_view key) const;
    double GetTotalCountContaining(std::string_view str1, std::string_view str2) const;  // in any letter case
    const Values& Stats() const { return m_stats; }

private:
    // The transparent comparator std::less<> lets GetValue search with a string_view.
    Values m_stats;
};
