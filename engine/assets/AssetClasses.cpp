#include <fmt/format.h>

#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "engine/scene/SceneBuilder.h"
#include "engine/scene/Template.h"

namespace {

std::shared_ptr<Asset> LoadTextAsset(const AssetFile& file) {
    std::optional<std::string> bytes = file.ReadBytes();
    if (!bytes) return nullptr;
    auto asset = std::make_shared<TextAsset>();
    asset->text = std::move(*bytes);
    asset->fileName = file.fileName;
    return asset;
}

std::shared_ptr<Asset> LoadDataAsset(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    const ClassInfo* info = ClassRegistry::Find(xml->Root().name());
    if (!info || !info->create || !info->IsA(kClassId<DataAsset>)) {
        xml->Slip(xml->Root(), fmt::format("no such class of data asset: {}", xml->Root().name()));
        return nullptr;
    }
    void* object = info->create();
    const std::shared_ptr<DataAsset> asset(static_cast<DataAsset*>(info->Cast(object, kClassId<DataAsset>)));
    FieldReader(*xml).Read(xml->Root(), object, *info);
    Assets::Publish(file, asset);
    asset->OnLoaded();
    return asset;
}

}  // namespace

void RegisterAssetClasses() {
    for (const char* extension : {".xml", ".json", ".txt", ".bytes"})
        Assets::AddLoader<TextAsset>(extension, LoadTextAsset);
    Assets::AddLoader<DataAsset>(".asset", LoadDataAsset);
    Assets::AddLoader<Template>(".template", SceneBuilder::LoadTemplate);
}
