#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/ClassId.h"

class XmlFile;

// One file among the assets, as a loader gets it.
struct AssetFile {
    std::string path;      // "ui/Button"
    std::string part;      // what followed a "#" in the path asked for: one sprite of a sheet, one mesh of a model
    std::string fileName;  // "templates/ui/Button.template", for messages
    std::string diskPath;  // empty for a file that a test has added
    std::shared_ptr<const std::string> addedText;

    // Both log why when they give none. Any thread may call them.
    std::optional<std::string> ReadBytes() const;
    std::unique_ptr<XmlFile> ReadXml() const;
};

// Finds and keeps assets. A path leaves out the extension, which follows from the kind asked for, and the first folder,
// which is for people: "ui/Button" is assets/templates/ui/Button.template.
class Assets {
public:
    // None, silently, when there is no such file or it holds another class. Asking again gives the same asset.
    template <class T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(Load(kClassId<typename T::AssetKind>, path));
    }
    template <class T>
    static bool Exists(std::string_view path) {
        return Exists(kClassId<typename T::AssetKind>, path);
    }
    // The paths of that kind which begin with `prefix`, sorted.
    template <class T>
    static std::vector<std::string> List(std::string_view prefix = {}) {
        return List(kClassId<typename T::AssetKind>, prefix);
    }

    // Forgets the asset, so that it goes with its last user and the next Load reads it anew.
    static void Release(std::string_view path);
    // Releases what nobody else holds. Templates stay: Refs to their objects cannot be counted.
    static void ReleaseUnused();

    // A loader gives none, after logging why, when it can make nothing of the file. One extension may serve several
    // kinds, and one kind have several extensions. Loaders stay for the life of the program.
    using Loader = std::function<std::shared_ptr<Asset>(const AssetFile&)>;
    template <class T>
    static void AddLoader(std::string_view extension, Loader loader) {
        AddLoader(kClassId<T>, extension, std::move(loader));
    }
    // Lets a loader hand out an asset that is not finished, so that assets can refer to each other in a circle.
    template <class T>
    static void Publish(const AssetFile& file, std::shared_ptr<T> asset) {
        Publish(kClassId<typename T::AssetKind>, file, std::move(asset));
    }

    // Where two have the same file, the one added later holds.
    static void AddFolder(const std::string& folder);
    static void AddFile(std::string_view fileName, std::string text);  // "templates/Gun.template", in memory only

    static std::optional<AssetFile> FindFile(std::string_view path, std::string_view extension);
    static std::vector<std::string> ListFiles(std::string_view extension);  // their paths, sorted

    // Loads every file whose path begins so, with every loader that takes it, to hear of its slips.
    static void LoadEverything(std::string_view prefix = {});

    // Looks at the disk again. If a file that was used has changed, releases everything and says so.
    static bool ReleaseIfChanged();

private:
    static std::shared_ptr<Asset> Load(ClassId kind, std::string_view path);
    static bool Exists(ClassId kind, std::string_view path);
    static std::vector<std::string> List(ClassId kind, std::string_view prefix);
    static void AddLoader(ClassId kind, std::string_view extension, Loader loader);
    static void Publish(ClassId kind, const AssetFile& file, std::shared_ptr<Asset> asset);
};
