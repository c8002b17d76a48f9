#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// The files on the disk that assets have been made of in this run.
class UsedFiles {
public:
    static void Note(const std::string& diskPath);
    static void Forget();

    static std::vector<std::string> All();  // sorted
    static bool HasAnyChanged();            // since it was first noted

private:
    std::map<std::string, std::filesystem::file_time_type> m_lastWritten;
};
