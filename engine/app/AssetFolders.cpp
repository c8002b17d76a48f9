#include "engine/app/AssetFolders.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>

#include "engine/app/BuildInfo.h"

namespace fs = std::filesystem;

namespace {

fs::path ProgramFolder() {
    std::error_code ignored;
    return fs::read_symlink("/proc/self/exe", ignored).parent_path();
}

}  // namespace

bool RunsWhereItWasBuilt() {
    std::error_code missing;  // of a checkout that is gone
    return fs::equivalent(ProgramFolder(), BuildInfo::kBuildFolder, missing);
}

std::vector<std::string> AssetFolders() {
    const fs::path program = ProgramFolder();
    const fs::path authored =
        RunsWhereItWasBuilt() ? fs::path(BuildInfo::kSourceFolder) / "assets" : program / BuildInfo::kInstalledAssets;
    return {program / "assets", authored.lexically_normal()};
}

std::string WhyAssetsAreMissing() {
    const std::vector<std::string> folders = AssetFolders();
    // A build folder that was moved has only those that were made from others, and no scene is.
    const auto hasScenes = [](const std::string& folder) {
        std::error_code missing;
        return fs::is_directory(folder + "/scenes", missing);
    };
    if (std::ranges::any_of(folders, hasScenes)) return "";
    return fmt::format("The game's assets are missing. They were looked for in {}", fmt::join(folders, " and "));
}
