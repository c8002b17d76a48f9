#include "game/online/ServerFileLocalCacheManager.h"

#include "engine/assets/Asset.h"
#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"

std::unique_ptr<XmlFile> ServerFileLocalCacheManager::GetXMLDocumentFromLocalCacheIfExistsOrResourceIfNot(
    std::string_view path) {
    const auto packaged = Assets::Load<TextAsset>(path);
    return packaged ? XmlFile::Parse(packaged->fileName, packaged->text) : nullptr;
}
