#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/hub/ISaveGameHandler.h"

namespace pugi {
class xml_node;
}

// A run of levels on the campaign map, and what it takes to open it.
class GameDataChapter final : public ISaveGameHandler {
public:
    GameDataChapter() = default;
    explicit GameDataChapter(pugi::xml_node element);

    const std::string& GetID() const { return m_id; }
    bool IsPatrolChapter() const { return m_patrolChapter; }
    bool IsAvailable() const { return m_available; }
    int GetStarsRequired() const { return m_starsRequired; }
    int GetPatrolMedalsRequired() const { return m_patrolMedalsRequired; }

    // A position counts within the chapter, a level index within the game's levels.
    void AddLevel(std::string id, int levelIndex);
    int GetNumLevels() const { return static_cast<int>(m_levelIDs.size()); }
    const std::string& GetLevelID(int position) const { return m_levelIDs.at(position); }
    int GetLevelIndex(int position) const { return m_chapterLevelIndices.at(position); }
    const std::vector<int>& GetLevelIndices() const { return m_chapterLevelIndices; }
    bool ContainsLevel(std::string_view levelID) const;
    bool ContainsLevel(int levelIndex) const;

    void SetNeedToPlayUnlockAnim(bool need) { m_needToPlayUnlockAnimOnMap = need; }
    bool GetNeedToPlayUnlockAnim() const { return m_needToPlayUnlockAnimOnMap; }

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

private:
    std::string m_id;
    std::vector<std::string> m_levelIDs;
    std::vector<int> m_chapterLevelIndices;
    int m_starsRequired = 0;
    int m_patrolMedalsRequired = 0;
    bool m_patrolChapter = false;
    bool m_available = false;
    bool m_needToPlayUnlockAnimOnMap = false;
};
