#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <random>
#include <regex>
#include <sstream>

#include "engine/app/BuildInfo.h"
#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/XmlFile.h"
#include "engine/scene/Template.h"
#include "tests/support/Damage.h"
#include "tests/support/MissionWorld.h"

namespace damaged_assets {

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
        const std::string text = (extension == ".shader" ? Damaged : DamagedXml)(Files::Read(file).value(), chance);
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
                                         ".material", ".font", ".palette", ".shader"),
                         [](const auto& info) { return std::string(info.param + 1); });

// Every reference that an attribute gives to a class of such a name leads nowhere afterwards. False if there is none.
bool CutReferences(pugi::xml_node element, const std::regex& classes) {
    bool cut = false;
    for (pugi::xml_node child : element) cut |= CutReferences(child, classes);
    const ClassInfo* info = ClassRegistry::Find(element.name());
    if (!info || !std::regex_match(info->name, classes)) return cut;
    for (pugi::xml_attribute attribute : element.attributes()) {
        const FieldInfo* field = info->FindField(attribute.name());
        if (!field || (field->type->item ? field->type->item : field->type)->kind != FieldType::Kind::Reference)
            continue;
        attribute.set_value(std::regex_replace(attribute.value(), std::regex("[^ ,]+"), "Gone").c_str());
        cut = true;
    }
    return cut;
}

void CutReferencesInAllFiles(TestWorld& world, const std::regex& classes) {
    for (const char* extension : {".scene", ".template"}) {
        for (const std::string& path : Assets::ListFiles(extension)) {
            const AssetFile file = *Assets::FindFile(path, extension);
            const auto xml = file.ReadXml();
            if (!CutReferences(xml->Root(), classes)) continue;
            std::ostringstream text;
            xml->Root().print(text);
            world.AddFile(file.fileName, text.str());
        }
    }
}

TEST(LostReferences, AMissionIsWonWithAHUDThatHasLostItsParts) {
    for (const char* classes : {"HUD|TutorialHUD", "HUD.+|.+Crosshair|InGameUI.+"}) {
        MissionWorld mission;
        CutReferencesInAllFiles(mission, std::regex(classes));
        mission.Do("rate 30 \n set fitting gear \n mission RS01 \n finish skilled \n expect outcome Success");
        EXPECT_THAT(mission.TakeErrors(), testing::Contains(testing::HasSubstr(" needs m_"))) << classes;
    }
}

}  // namespace damaged_assets
