#pragma once

#include <map>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/Signal.h"

// What Assets knows and holds. The run has one; whoever reads ahead on another thread does so in one of its own.
struct AssetLibrary {
    using Key = std::pair<ClassId, std::string>;                  // the path with its part
    using Index = std::map<std::string, AssetFile, std::less<>>;  // by path with extension

    static AssetLibrary& Current();
    static inline thread_local AssetLibrary* s_ofThisThread = nullptr;  // none: the run's

    const std::shared_ptr<Index>& GetIndex();  // never changed while it is shared
    // Their paths with part and extension: "ui/Basic#Panel.sprites".
    std::vector<std::string> LoadedFiles() const;

    std::vector<std::string> folders;
    std::vector<AssetFile> added;
    std::shared_ptr<Index> index;  // made when first needed
    std::map<Key, std::shared_ptr<Asset>> loaded;
    std::set<Key> loading;
    std::vector<std::string> filesToNote;                   // as UsedFiles, which only the main thread may do
    std::vector<std::shared_ptr<Asset>> outdatedTemplates;  // objects that outlive a reload still refer to them

    Signal<const AssetFile&> reading;  // a loader is about to run
};
