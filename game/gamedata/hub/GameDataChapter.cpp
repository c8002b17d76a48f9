#include "game/gamedata/hub/GameDataChapter.h"

#include <algorithm>

#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/CampaignXml.h"

constexpr const char* kChapterUnlockAnimKey = ".needToPlayUnlockAnimOnMap";

GameDataChapter::GameDataChapter(pugi::xml_node element)
    : m_id(RequiredCampaignText(element, "ID")),
      m_starsRequired(std::max(0, XmlUtil::GetInt(element, "MedalsRequired"))),
      m_patrolMedalsRequired(std::max(0, XmlUtil::GetInt(element, "PatrolsRequired"))),
      m_patrolChapter(XmlUtil::GetBool(element, "Patrol")),
      m_available(XmlUtil::GetBool(element, "Available")) {}

void GameDataChapter::AddLevel(std::string id, int levelIndex) {
    m_levelIDs.push_back(std::move(id));
    m_chapterLevelIndices.push_back(levelIndex);
}

bool GameDataChapter::ContainsLevel(std::string_view levelID) const {
    return std::ranges::find(m_levelIDs, levelID) != m_levelIDs.end();
}

bool GameDataChapter::ContainsLevel(int levelIndex) const {
    return levelIndex >= 0 && std::ranges::find(m_chapterLevelIndices, levelIndex) != m_chapterLevelIndices.end();
}

void GameDataChapter::Load(const ZRKeyValueStore& store) {
    m_needToPlayUnlockAnimOnMap = store.GetBool(m_id + kChapterUnlockAnimKey);
}

void GameDataChapter::Save(ZRKeyValueStore& store) {
    store.SetBool(m_id + kChapterUnlockAnimKey, m_needToPlayUnlockAnimOnMap);
}
