#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <random>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/scene/Template.h"
#include "tests/support/TestWorld.h"

namespace damaged_assets {

// Mostly in ways that leave the XML well-formed, so that the damage reaches the readers behind the parser.
std::string Damage(std::string text, std::mt19937& chance) {
    static constexpr const char* kValues[] = {"",   "0", "-1", "1e30", "2147483647", "0 0 0", "nan",
                                              "..", "/", "@",  "#",    "true",       ";;,"};
    const auto somewhere = [&](const char* marks) { return text.find_first_of(marks, chance() % (text.size() + 1)); };
    for (int cuts = 1 + chance() % 4; cuts > 0; --cuts) {
        const int kind = chance() % 8;
        const size_t at = somewhere(kind < 4 ? "=" : kind < 6 ? "0123456789" : "\n");
        if (at == text.npos) continue;
        const size_t end = text.find_first_of(kind < 4 ? "\"\n" : "\n", at + 2);
        if (end == text.npos) continue;
        if (kind < 4) {
            text.replace(at + 2, end - at - 2, kValues[chance() % std::size(kValues)]);
        } else if (kind < 6) {
            text.insert(at, kind == 4 ? "-" : "99999");
        } else if (kind == 6) {
            text.erase(at, end - at);
        } else {
            text.insert(at, text.substr(at, end - at));
        }
    }
    return text;
}

std::vector<std::filesystem::path> FilesEndingIn(const std::string& extension, const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == extension) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

class DamagedAssets : public testing::TestWithParam<const char*> {};

// DAMAGE_ROUNDS=5000 in the environment looks further than every run can afford to.
TEST_P(DamagedAssets, AreReportedAndNeverCrash) {
    const std::string extension = GetParam();
    const auto files = FilesEndingIn(extension, std::filesystem::path(BuildInfo::kSourceFolder) / "assets");
    ASSERT_FALSE(files.empty());
    const char* asked = std::getenv("DAMAGE_ROUNDS");
    size_t reports = 0;

    for (int round = 0, rounds = asked ? std::atoi(asked) : 30; round < rounds; ++round) {
        std::mt19937 chance(round);
        const std::filesystem::path& file = files[chance() % files.size()];
        const std::string text = Damage(Files::Read(file).value(), chance);
        if (asked) Files::Replace("last-damaged" + extension, text);

        TestWorld world;
        world.AddFile("damaged/Damaged" + extension, text);
        Assets::LoadEverything("Damaged");
        if (extension == ".scene") Scenes::Load("Damaged");
        if (extension == ".clip" || extension == ".graph") {
            world.Load(std::string("<template src='Walker'>") +
                       (extension == ".clip" ? "<ClipPlayer clip='Damaged'/>" : "<Animator graph='Damaged'/>") +
                       "</template>");
        }
        if (const SceneObject* root = Template::Find("Damaged")) root->Copy();
        world.Step(4);
        Scenes::Instance().UnloadAll();
        reports += world.TakeErrors().size();
    }
    EXPECT_GT(reports, 0u);
}

INSTANTIATE_TEST_SUITE_P(EveryKind, DamagedAssets,
                         testing::Values(".scene", ".template", ".asset", ".model", ".clip", ".graph", ".sprites",
                                         ".material", ".font"),
                         [](const auto& info) { return std::string(info.param + 1); });

}  // namespace damaged_assets
