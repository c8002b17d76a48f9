/*
 * Maps the game's replaceable data files to their server ids and local file names. Create makes
 * the one component, whose OnCreated publishes the instance and fills the map that the id list and
 * SaveFileToLocalCache go through. Reading XML bypasses that map and loads the packaged asset.
 */
#include "game/online/facade/ServerFileLocalCacheManager.h"

#include <fmt/format.h>

#include "engine/assets/Asset.h"
#include "engine/assets/Assets.h"
#include "engine/data/Fields.h"
#include "engine/data/XmlFile.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/save/ZRFile.h"

void ServerFileLocalCacheManager::Describe(Fields<ServerFileLocalCacheManager>& f) { f.Base<Component>(); }

void ServerFileLocalCacheManager::Create() {
    // A second call does nothing, because OnCreated has set s_instance by then.
    if (!s_instance) SceneObject::Create("[ServerFileLocalCacheManager]").Add<ServerFileLocalCacheManager>();
}

void ServerFileLocalCacheManager::OnCreated() {
    s_instance = this;
    Object().KeepAcrossScenes();
    // The key is the resource path; the descriptor holds the server id and then the file name of
    // the copy.
    m_dicResourcePathToLocalCacheMapper = {{"CoreValues", {"CoreValues", "CoreValues.dat"}}};
}

std::string ServerFileLocalCacheManager::FileIdGetServerSettingsId_Version(std::string_view serverFileId) {
    // "CoreValues" gives "ServerFile.CoreValues.Version".
    return fmt::format("{}{}{}", k_strRootId, serverFileId, k_strVersionId);
}

std::string ServerFileLocalCacheManager::FileIdGetServerSettingsId_Path(std::string_view serverFileId) {
    return fmt::format("{}{}{}", k_strRootId, serverFileId, k_strPathId);
}

std::vector<std::string> ServerFileLocalCacheManager::GetServerFileIdsOfFilesPotentiallyInLocalCache() const {
    std::vector<std::string> ids;
    for (const auto& [path, file] : m_dicResourcePathToLocalCacheMapper) ids.push_back(file.P_strServerFileId);
    return ids;
}

void ServerFileLocalCacheManager::SaveFileToLocalCache(std::string_view serverFileId, std::string_view data) const {
    // An id that no entry has writes nothing, and the caller is not told.
    for (const auto& [path, file] : m_dicResourcePathToLocalCacheMapper)
        if (file.P_strServerFileId == serverFileId) ZRFile::Save(file.P_strLocalCachePath, data);
}

std::unique_ptr<XmlFile> ServerFileLocalCacheManager::GetXMLDocumentFromLocalCacheIfExistsOrResourceIfNot(
    std::string_view path) {
    const auto packaged = Assets::Load<TextAsset>(path);
    return packaged ? XmlFile::Parse(packaged->fileName, packaged->text) : nullptr;
}
