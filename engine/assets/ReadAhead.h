#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"

// Brings assets in before they are asked for, without a long frame. It searches the texts of the files that it is
// given for the paths of others, and those in turn. Models, pictures and sounds are then read on other threads, and
// templates a few in each frame. All of them stay loaded at least as long as this lives.
//
// It only saves time: what it has not found, or not yet read, is read when it is asked for.
class ReadAhead {
public:
    // Of assets of any kind, or of scenes. Those that lead nowhere are passed over.
    explicit ReadAhead(std::vector<std::string> paths);
    ~ReadAhead();

    bool Advance();  // once in a frame; true when all is there
    void Finish();   // however long it takes

    // Says that T's loader for such files needs nothing of the main thread, and loads only assets of which the same
    // is true. `finish` does what the asset would otherwise put off until its first use.
    template <class T>
    static void Allow(std::string extension, void (*finish)(const T&) = nullptr) {
        Allow(kClassId<typename T::AssetKind>, std::move(extension), [finish](std::string_view path) {
            const std::shared_ptr<T> asset = Assets::Load<T>(path);
            if (asset && finish) finish(*asset);
            return asset;
        });
    }
    // For assets that files name without their folder, since code adds it: "Templates/Spawnables/".
    static void AlsoLookIn(std::string folder);

private:
    struct Work;
    static void Allow(ClassId kind, std::string extension,
                      std::function<std::shared_ptr<Asset>(std::string_view)> read);

    std::unique_ptr<Work> m_work;
};
