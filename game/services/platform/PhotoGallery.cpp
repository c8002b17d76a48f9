/*
 * Copies an image file into the pictures folder under a name made from the current time, and can
 * open that folder afterwards. The last image added is remembered by hash and path, so adding it
 * again makes no second copy.
 */
#include "game/services/platform/PhotoGallery.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/platform/Opener.h"
#include "game/foundation/data/DateTime.h"

namespace photo_gallery {

struct LastAdded {
    size_t imageHash = 0;
    std::string path;
};

// A folder that cannot be read, such as one on a drive that is gone, holds none.
bool Exists(const std::string& path) {
    std::error_code unreadable;
    return std::filesystem::exists(path, unreadable);
}

// As cameras and phones do it, so that photos sort by time.
std::string FreePath() {
    const std::string now = DateTime::Now().ToString("yyyy-MM-dd HH.mm.ss");
    const std::string name = fmt::format("{}/Iron Knight {}", Engine::Instance().PicturesFolder(), now);
    std::string path = name + ".jpg";
    // For photos within the same second: the first has the plain name, the next ends in (2), then
    // (3).
    for (int copy = 2; Exists(path); ++copy) path = fmt::format("{} ({}).jpg", name, copy);
    return path;
}

}  // namespace photo_gallery

bool PhotoGallery::AddImage(const std::string& imageFile) {
    using namespace photo_gallery;
    const std::optional<std::string> image = Files::Read(imageFile);
    if (!image) return Log::Warning(fmt::format("there is no photo {} to keep", imageFile)), false;
    const size_t hash = std::hash<std::string>()(*image);
    LastAdded& last = PerRun<LastAdded>();
    // A copy that has since been deleted is written again. Only the latest is remembered, so
    // adding A, B and then A stores A twice.
    if (last.imageHash == hash && Exists(last.path)) return true;
    const std::string path = FreePath();
    if (!Files::Replace(path, *image)) return false;
    // Set only once the file is written, so a failed attempt can be repeated.
    last = {hash, path};
    return true;
}

bool PhotoGallery::Share(const std::string& imageFile) {
    const bool added = AddImage(imageFile);
    if (added) Opener::Open({.address = Engine::Instance().PicturesFolder()});
    return added;
}
