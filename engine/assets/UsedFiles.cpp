#include "engine/assets/UsedFiles.h"

#include <algorithm>

#include "engine/core/PerRun.h"

namespace used_files {

std::filesystem::file_time_type LastWritten(const std::string& path) {
    std::error_code missing;  // gives the earliest time, which counts as a change
    return std::filesystem::last_write_time(path, missing);
}

}  // namespace used_files

void UsedFiles::Note(const std::string& diskPath) {
    auto& files = PerRun<UsedFiles>().m_lastWritten;
    if (!files.contains(diskPath)) files.emplace(diskPath, used_files::LastWritten(diskPath));
}

void UsedFiles::Forget() { PerRun<UsedFiles>().m_lastWritten.clear(); }

std::vector<std::string> UsedFiles::All() {
    std::vector<std::string> paths;
    for (const auto& [path, written] : PerRun<UsedFiles>().m_lastWritten) paths.push_back(path);
    return paths;
}

bool UsedFiles::HasAnyChanged() {
    return std::ranges::any_of(PerRun<UsedFiles>().m_lastWritten,
                               [](const auto& file) { return used_files::LastWritten(file.first) != file.second; });
}
