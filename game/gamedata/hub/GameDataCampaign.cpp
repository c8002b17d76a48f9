// The hub's campaign: reading the document "GameData", and looking things up in it.

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/XmlFile.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/online/facade/ServerFileLocalCacheManager.h"

namespace {

template <class List, class Predicate>
int IndexOfFirst(const List& list, Predicate matches) {
    const auto found = std::ranges::find_if(list, matches);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

template <class T>
const T* DrawOneOf(const std::vector<T>& list) {
    const int drawn = SharedRandom::Range(0, static_cast<int>(list.size()));
    return list.empty() ? nullptr : &list[drawn];
}

// The entry of a table that has one for each member; none for Count, None and their kin.
template <class Table, class Enum>
auto* EntryFor(Table& table, Enum member) {
    return static_cast<size_t>(member) < table.size() ? &table[static_cast<size_t>(member)] : nullptr;
}

template <class Enum, class Table>
bool SetEntryNamed(const XmlFile& file, pugi::xml_attribute name, Table& table, int value) {
    const std::optional<Enum> member = EnumFromName<Enum>(name.value());
    int* entry = member ? EntryFor(table, *member) : nullptr;
    if (!entry) {
        file.Slip(name, fmt::format("no such {}: '{}'", name.name(), name.value()));
        return false;
    }
    *entry = value;
    return true;
}

bool HasCampaignAttribute(const XmlFile& file, pugi::xml_node element, const char* name) {
    if (element.attribute(name)) return true;
    file.Slip(element, fmt::format("a {} needs a {}", element.name(), name));
    return false;
}

}  // namespace

void GameData::LoadXml() {
    m_chapters.clear();
    m_patrolChapter = std::make_unique<GameDataChapter>();
    m_levels.clear();
    m_patrolEnvironments.clear();
    m_loadingTips.clear();
    m_multiplayerTips.clear();
    m_featureUnlocksAt = {};
    m_itemSubTypeUnlocksAt = {};

    // A downloaded campaign may be meant for a later version too, and know attributes that this one does not.
    std::optional<ShippedXml> shipped;
    const auto downloaded =
        ServerFileLocalCacheManager::OpenCachedFileForResource("GameData")
            ? ServerFileLocalCacheManager::GetXMLDocumentFromLocalCacheIfExistsOrResourceIfNot("GameData")
            : nullptr;
    const XmlFile* file = downloaded ? downloaded.get() : shipped.emplace("GameData").File();
    if (!file) return Log::Error("GameData: the campaign document could not be read");
    const pugi::xml_node root = file->Root();
    if (std::string_view(root.name()) != "GameData") return file->Slip(root, "expected <GameData>");

    for (pugi::xml_node element : root.children("Level")) {
        m_levels.push_back(std::make_unique<GameDataLevel>(element));
        if (m_levels.back()->GetNumChallenges() == 0) file->Slip(element, "a Level needs a Challenge");
    }
    for (pugi::xml_node element : root.children("Chapter")) {
        auto chapter = std::make_unique<GameDataChapter>(element);
        for (pugi::xml_node level : element.children("Level"))
            if (const int index = FindNamedLevel(*file, level, "ID"); index >= 0)
                chapter->AddLevel(m_levels[index]->GetID(), index);
        RegisterSaveGameHandlers(*chapter);
        if (chapter->IsPatrolChapter())
            m_patrolChapter = std::move(chapter);
        else
            m_chapters.push_back(std::move(chapter));
    }
    if (!ReadAccess(*file) || !ReadTips(*file)) return;
    for (pugi::xml_node element : root.children("PatrolEnvironment"))
        m_patrolEnvironments.emplace_back(element, static_cast<int>(m_patrolEnvironments.size()));
}

int GameData::FindNamedLevel(const XmlFile& file, pugi::xml_node element, const char* attribute) const {
    const std::string id = XmlUtil::GetString(element, attribute);
    const int index = GetLevelIndexByID(id);
    if (index < 0) file.Slip(element, fmt::format("no such Level: '{}'", id));
    return index;
}

bool GameData::ReadAccess(const XmlFile& file) {
    for (pugi::xml_node element : file.Root().children("Access")) {
        if (!element.attribute("UnlockAt")) continue;
        const int levelIndex = FindNamedLevel(file, element, "UnlockAt");
        if (const pugi::xml_attribute feature = XmlUtil::GetAttribute(element, "Feature")) {
            if (!SetEntryNamed<FeatureAccess>(file, feature, m_featureUnlocksAt, levelIndex)) return false;
        } else if (const pugi::xml_attribute subType = XmlUtil::GetAttribute(element, "ItemSubType")) {
            if (!SetEntryNamed<ItemSubType>(file, subType, m_itemSubTypeUnlocksAt, levelIndex)) return false;
        }
    }
    return true;
}

bool GameData::ReadTips(const XmlFile& file) {
    using enum GameDataLoadingTip::SubTipEnum;
    for (pugi::xml_node element : file.Root().children("LoadingTip")) {
        if (!HasCampaignAttribute(file, element, "StringID") || !HasCampaignAttribute(file, element, "UnlockAt"))
            return false;
        GameDataLoadingTip& tip =
            m_loadingTips.emplace_back(XmlUtil::GetString(element, "StringID"),
                                       FindNamedLevel(file, element, "UnlockAt"), XmlUtil::GetBool(element, "SubTip"));
        if (const auto variant = XmlUtil::GetAttribute(element, "PencilTip")) tip.SetSubTip(Pencil, variant.value());
        if (const auto variant = XmlUtil::GetAttribute(element, "ForceTouchTip"))
            tip.SetSubTip(ForceTouch, variant.value());
    }
    for (pugi::xml_node element : file.Root().children("MultiplayerTip")) {
        if (!HasCampaignAttribute(file, element, "StringID")) return false;
        m_multiplayerTips.emplace_back(XmlUtil::GetString(element, "StringID"), GetLevelIndexByID("RS01"), false);
    }
    return true;
}

int GameData::GetChapterIndexByID(std::string_view id) const {
    return IndexOfFirst(m_chapters, [id](const auto& chapter) { return chapter->GetID() == id; });
}

int GameData::GetChapterIndexFromLevel(int levelIndex) const {
    return IndexOfFirst(m_chapters, [levelIndex](const auto& chapter) { return chapter->ContainsLevel(levelIndex); });
}

int GameData::GetChapterFromLevel(int levelIndex) const {
    if (m_patrolChapter->ContainsLevel(levelIndex)) return GetNumAvailableCampaignMapChapters() - 1;
    for (int i = 1; i < GetNumChapters(); ++i)
        if (m_chapters[i]->ContainsLevel(levelIndex)) return i - 1;
    return -1;
}

int GameData::GetNumAvailableChapters() const {
    return static_cast<int>(std::ranges::count_if(m_chapters, &GameDataChapter::IsAvailable));
}

int GameData::GetNumAvailableCampaignMapChapters() const {
    return GetNumAvailableChapters() + m_patrolChapter->IsAvailable() - 1;
}

std::vector<GameDataLevel*> GameData::GetLevelsOf(const GameDataChapter& chapter) const {
    std::vector<GameDataLevel*> levels;
    for (int index : chapter.GetLevelIndices())
        if (GameDataLevel* level = GetLevel(index)) levels.push_back(level);
    return levels;
}

GameDataLevel* GameData::GetLevel(int index) const {
    return index >= 0 && index < GetNumLevels() ? m_levels[index].get() : nullptr;
}

int GameData::GetLevelIndexByID(std::string_view id) const {
    return IndexOfFirst(m_levels, [id](const auto& level) { return level->GetID() == id; });
}

int GameData::GetNumAvailablePatrols() const {
    return static_cast<int>(std::ranges::count_if(GetLevelsOf(*m_patrolChapter), &GameDataLevel::IsReadyPatrol));
}

bool GameData::AnyObjectiveUnlocked() const {
    for (const auto& level : m_levels)
        for (int i = 1; i < level->GetNumChallenges(); ++i)
            if (level->GetChallenge(i)->GetUnlocked()) return true;
    return false;
}

int GameData::GetFeatureUnlockAt(FeatureAccess feature) const {
    const int* levelIndex = EntryFor(m_featureUnlocksAt, feature);
    return levelIndex ? *levelIndex : -1;
}

int GameData::GetItemSubTypeUnlocked(ItemSubType subType) const {
    const int* levelIndex = EntryFor(m_itemSubTypeUnlocksAt, subType);
    return levelIndex ? *levelIndex : -1;
}

bool GameData::IsItemSubTypeUnlockedForCrafting(ItemSubType subType) const {
    if (subType == ItemSubType::PowerFist && !m_playerData->HasEverOwnedAPowerFist()) return false;
    if (subType == ItemSubType::LightningCannon && !m_playerData->HasEverOwnedALightningCannon()) return false;
    if (subType == ItemSubType::Rovededu && !m_playerData->HasEverOwnedAGraviton()) return false;
    return IsItemSubTypeUnlocked(subType);
}

bool GameData::IsAccessibleByLevel(int levelIndex) const { return GameDataUnlocking::GetLevelUnlocked(levelIndex); }

bool GameData::IsPrologueDone() const { return GameDataUnlocking::GetChapterUnlocked(1); }

void GameData::UpdateLoadingTipUnlocks() {
    for (GameDataLoadingTip& tip : m_loadingTips) tip.TryUnlock();
}

std::string GameData::GetRandomLoadingTip() {
    UpdateLoadingTipUnlocks();
    std::vector<std::string_view> candidates;
    for (const GameDataLoadingTip& tip : m_loadingTips)
        if (tip.IsUnlocked() && !tip.IsSubTip()) candidates.push_back(tip.GetTipStringID());
    const std::string_view* id = DrawOneOf(candidates);
    return id ? GameText::Get(*id, true) : "";
}

std::string GameData::GetRandomMultiplayerTipStrID() const {
    const GameDataLoadingTip* tip = DrawOneOf(m_multiplayerTips);
    return tip ? tip->GetTipStringID() : "";
}

std::optional<std::string> GameData::GetSubTipForOverride(GameDataLoadingTip::SubTipEnum kind,
                                                          std::string_view tipID) const {
    const auto tip = std::ranges::find(m_loadingTips, tipID, &GameDataLoadingTip::GetTipStringID);
    return tip == m_loadingTips.end() ? std::nullopt : tip->GetSubTip(kind);
}

GameDataPatrolEnvironment* GameData::GetPatrolEnvironment(int index) {
    if (m_patrolEnvironments.empty()) return nullptr;
    return &m_patrolEnvironments[std::clamp(index, 0, static_cast<int>(m_patrolEnvironments.size()) - 1)];
}

int GameData::GetPatrolEnvironmentFromEnvID(std::string_view envID) const {
    const auto found = std::ranges::find(m_patrolEnvironments, envID, &GameDataPatrolEnvironment::GetEnvID);
    return found == m_patrolEnvironments.end() ? 0 : found->GetIndex();
}

int GameData::GetRandomUnusedPatrolEnvironment(bool onlyAlreadyPlayed) const {
    std::vector<int> candidates;
    for (const GameDataPatrolEnvironment& environment : m_patrolEnvironments) {
        if (!environment.GetUsed() && (!onlyAlreadyPlayed || CompletedObjectiveInEnv(environment.GetEnvID())))
            candidates.push_back(environment.GetIndex());
    }
    const int* index = DrawOneOf(candidates);
    return index ? *index : 0;
}

std::string GameData::GetLoadingImgNameForPatrolEnv(std::string_view scene) const {
    const auto found = std::ranges::find(m_patrolEnvironments, scene, &GameDataPatrolEnvironment::GetEnvScene);
    return found == m_patrolEnvironments.end() ? "shardmoor_loading" : found->GetLoadingImage();
}

std::string GameData::GetPostFXIDForPatrolEnv(std::string_view scene) const {
    const auto found = std::ranges::find(m_patrolEnvironments, scene, &GameDataPatrolEnvironment::GetEnvScene);
    return found == m_patrolEnvironments.end() ? "RS_Patrol" : found->GetPostFXConfigID();
}

bool GameData::CompletedObjectiveInEnv(std::string_view envID) const {
    static constexpr std::pair<std::string_view, std::string_view> kFirstLevelIn[] = {
        {"RS", "RS01"}, {"HB", "HB01"}, {"HH", "HH01"}, {"DM", "HH11"}, {"FD", "FD02"}};
    return std::ranges::any_of(kFirstLevelIn, [&](const auto& entry) {
        const GameDataLevel* level = entry.first == envID ? GetLevelByID(entry.second) : nullptr;
        return level && level->IsAnyChallengeCleared();
    });
}

void GameData::IncreaseAmountOfInitialPatrolsSetup() {
    m_initialPatrolSetupCount = SaturatingAdd(m_initialPatrolSetupCount, 1);
}
