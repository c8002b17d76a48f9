#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/app/BuildInfo.h"
#include "engine/core/Strings.h"

namespace unique_names {

// The types that a formatted source defines outside any namespace.
std::vector<std::string> GlobalTypesIn(const std::filesystem::path& path) {
    std::vector<std::string> names;
    std::ifstream file(path);
    int depth = 0;
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with("namespace") && line.ends_with('{')) ++depth;
        if (line.starts_with("}  // namespace")) --depth;
        const bool defines =
            line.starts_with("class ") || line.starts_with("struct ") || line.starts_with("enum class ");
        if (depth > 0 || !defines || (line.find(';') < line.find('{'))) continue;
        auto words = Strings::Words(line, " {");
        std::erase(words, "[[nodiscard]]");
        names.emplace_back(words.at(words[0] == "enum" ? 2 : 1));
    }
    return names;
}

// The linker would silently take one's code for the other's.
TEST(Sources, NoTwoTypesHaveTheSameName) {
    std::map<std::string, std::filesystem::path> definedIn;
    for (const char* folder : {"engine", "game", "tests"}) {
        for (const auto& entry :
             std::filesystem::recursive_directory_iterator(std::filesystem::path(BuildInfo::kSourceFolder) / folder)) {
            if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
            for (const std::string& name : GlobalTypesIn(entry.path())) {
                const auto [first, isNew] = definedIn.emplace(name, entry.path());
                EXPECT_TRUE(isNew) << name << " is defined in " << first->second << " and in " << entry.path();
            }
        }
    }
    EXPECT_TRUE(definedIn.contains("SceneObject"));
}

}  // namespace unique_names
