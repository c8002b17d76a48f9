#include "engine/assets/Assets.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/assets/AssetLibrary.h"
#include "engine/assets/UsedFiles.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/XmlFile.h"

class Template;

namespace {

namespace fs = std::filesystem;

struct AssetLoader {
    ClassId kind;
    std::string extension;
    Assets::Loader load;
};

std::vector<AssetLoader>& AssetLoaders() {
    static std::vector<AssetLoader> loaders;
    return loaders;
}

using AssetKey = AssetLibrary::Key;
using AssetIndex = AssetLibrary::Index;

void IndexAssetFile(AssetIndex& index, AssetFile file) {
    const std::string key = file.fileName.substr(file.fileName.find('/') + 1);
    file.path = key.substr(0, key.rfind('.'));
    index[key] = std::move(file);
}

const AssetIndex& IndexOfAssets() { return *AssetLibrary::Current().GetIndex(); }

AssetKey KeyOfAsset(ClassId kind, const AssetFile& file) {
    return {kind, file.part.empty() ? file.path : file.path + '#' + file.part};
}

}  // namespace

AssetLibrary& AssetLibrary::Current() { return s_ofThisThread ? *s_ofThisThread : PerRun<AssetLibrary>(); }

const std::shared_ptr<AssetIndex>& AssetLibrary::GetIndex() {
    if (index) return index;
    index = std::make_shared<Index>();
    for (const std::string& folder : folders) {
        std::error_code error;
        for (fs::recursive_directory_iterator it(folder, error), end; !error && it != end; it.increment(error)) {
            const std::string& path = it->path().native();
            if (it->is_regular_file(error))
                IndexAssetFile(*index, {.fileName = path.substr(folder.size() + 1), .diskPath = path});
        }
    }
    for (const AssetFile& file : added) IndexAssetFile(*index, file);
    return index;
}

std::vector<std::string> AssetLibrary::LoadedFiles() const {
    std::vector<std::string> files;
    for (const auto& [key, asset] : loaded)
        for (const AssetLoader& loader : AssetLoaders())
            if (loader.kind == key.first) files.push_back(key.second + loader.extension);
    return files;
}

std::optional<std::string> AssetFile::ReadBytes() const {
    if (addedText) return *addedText;
    std::optional<std::string> bytes = Files::Read(diskPath);
    if (!bytes) Log::Error(fmt::format("cannot read {}", diskPath));
    return bytes;
}

std::unique_ptr<XmlFile> AssetFile::ReadXml() const {
    std::optional<std::string> text = ReadBytes();
    return text ? XmlFile::Parse(fileName, std::move(*text)) : nullptr;
}

std::shared_ptr<Asset> Assets::Load(ClassId kind, std::string_view path) {
    auto& library = AssetLibrary::Current();
    const AssetKey key(kind, path);
    if (const auto found = library.loaded.find(key); found != library.loaded.end()) return found->second;

    const size_t partStart = path.find('#');
    for (const AssetLoader& loader : AssetLoaders()) {
        std::optional<AssetFile> file =
            loader.kind == kind ? FindFile(path.substr(0, partStart), loader.extension) : std::nullopt;
        if (!file) continue;
        if (partStart != path.npos) file->part = path.substr(partStart + 1);
        if (!library.loading.insert(key).second) {
            Log::Error(fmt::format("{} needs itself to be loaded", file->fileName));
            return nullptr;
        }
        library.reading.Emit(*file);
        std::shared_ptr<Asset> asset = loader.load(*file);
        library.loading.erase(key);
        Publish(kind, *file, asset);  // a failure as well, so that it is reported once
        return asset;
    }
    return nullptr;
}

void Assets::Publish(ClassId kind, const AssetFile& file, std::shared_ptr<Asset> asset) {
    const AssetKey key = KeyOfAsset(kind, file);
    if (asset && asset->m_assetPath.empty()) asset->m_assetPath = key.second;
    if (asset && asset->m_assetName.empty()) asset->m_assetName = key.second.substr(key.second.find_last_of("/#") + 1);
    AssetLibrary::Current().loaded[key] = std::move(asset);
}

bool Assets::Exists(ClassId kind, std::string_view path) {
    return std::ranges::any_of(AssetLoaders(), [&](const AssetLoader& loader) {
        return loader.kind == kind &&
               IndexOfAssets().contains(std::string(path.substr(0, path.find('#'))) + loader.extension);
    });
}

std::vector<std::string> Assets::List(ClassId kind, std::string_view prefix) {
    std::set<std::string> paths;
    for (const AssetLoader& loader : AssetLoaders()) {
        if (loader.kind != kind) continue;
        for (std::string& path : ListFiles(loader.extension))
            if (path.starts_with(prefix)) paths.insert(std::move(path));
    }
    return {paths.begin(), paths.end()};
}

void Assets::Release(std::string_view path) {
    std::erase_if(AssetLibrary::Current().loaded, [&](const auto& entry) { return entry.first.second == path; });
}

void Assets::ReleaseUnused() {
    const auto isUnused = [](const auto& entry) {
        return entry.first.first != kClassId<Template> && entry.second.use_count() == 1;
    };
    // A material that goes may have been the last user of a texture.
    while (std::erase_if(AssetLibrary::Current().loaded, isUnused) > 0) continue;
}

void Assets::AddLoader(ClassId kind, std::string_view extension, Loader loader) {
    auto& loaders = AssetLoaders();
    if (std::ranges::none_of(loaders, [&](auto& known) { return known.kind == kind && known.extension == extension; }))
        loaders.push_back({kind, std::string(extension), std::move(loader)});
}

void Assets::AddFolder(const std::string& folder) {
    auto& library = AssetLibrary::Current();
    library.folders.push_back(folder.substr(0, folder.find_last_not_of('/') + 1));
    library.index.reset();
}

void Assets::AddFile(std::string_view fileName, std::string text) {
    auto& library = AssetLibrary::Current();
    library.added.push_back(
        {.fileName = std::string(fileName), .addedText = std::make_shared<std::string>(std::move(text))});
    if (!library.index) return;
    if (library.index.use_count() > 1) library.index = std::make_shared<AssetIndex>(*library.index);
    IndexAssetFile(*library.index, library.added.back());
}

std::optional<AssetFile> Assets::FindFile(std::string_view path, std::string_view extension) {
    const AssetIndex& index = IndexOfAssets();
    const auto found = index.find(std::string(path).append(extension));
    if (found == index.end()) return std::nullopt;
    const AssetFile& file = found->second;
    if (file.addedText) return file;
    if (AssetLibrary* own = AssetLibrary::s_ofThisThread) {
        own->filesToNote.push_back(file.diskPath);
    } else {
        UsedFiles::Note(file.diskPath);
    }
    return file;
}

std::vector<std::string> Assets::ListFiles(std::string_view extension) {
    std::vector<std::string> paths;
    for (const auto& [key, file] : IndexOfAssets())
        if (key.ends_with(extension)) paths.push_back(file.path);
    std::ranges::sort(paths);
    return paths;
}

void Assets::LoadEverything(std::string_view prefix) {
    for (const AssetLoader& loader : AssetLoaders())
        for (const std::string& path : ListFiles(loader.extension))
            if (path.starts_with(prefix)) Load(loader.kind, path);
}

bool Assets::ReleaseIfChanged() {
    if (!UsedFiles::HasAnyChanged()) return false;
    auto& library = AssetLibrary::Current();
    for (auto& [key, asset] : library.loaded)
        if (key.first == kClassId<Template>) library.outdatedTemplates.push_back(std::move(asset));
    library.loaded.clear();
    UsedFiles::Forget();
    library.index.reset();
    return true;
}
