#include "game/foundation/data/ZRXmlResourceContainer.h"

#include <gmock/gmock.h>

#include "engine/data/ClassRegistry.h"
#include "engine/data/XmlFile.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/ZRXmlResource_Example.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "tests/support/Damage.h"
#include "tests/support/TestWorld.h"

namespace {

struct Errand {
    static void Describe(Fields<Errand>& f) { FIELD(Due); }
    virtual ~Errand() = default;
    DateTime Due;
};

struct HuntErrand : Errand {
    static void Describe(Fields<HuntErrand>& f) {
        f.Base<Errand>();
        FIELD(Kills);
    }
    int Kills = 0;
};

struct ErrandList : ZRXmlResource {
    static void Describe(Fields<ErrandList>& f) {
        f.Base<ZRXmlResource>();
        FIELD(Errands);
    }
    void PostLoad() override { countsAtPostLoad.push_back(Errands.size()); }

    ZRSerializableList<Errand> Errands;
    std::vector<size_t> countsAtPostLoad;
};

constexpr std::string_view kTwoErrands = R"(
    <ErrandList ResourceName="X" Type="ErrandList"><Errands>
        <Errand Type="HuntErrand" Due="2026-06-01"><Kills>3</Kills></Errand> <!-- a comment -->
        <Errand Type="Errand"/>
    </Errands></ErrandList>)";
constexpr std::string_view kNoErrands = R"(<ErrandList ResourceName="X" Type="ErrandList"><Errands/></ErrandList>)";

struct ResourceContainerTest : testing::Test {
    ResourceContainerTest() {
        ClassRegistry::Add<Errand>("Errand");
        ClassRegistry::Add<HuntErrand>("HuntErrand");
        ClassRegistry::Add<ErrandList>("ErrandList");
    }
    static std::string Container(std::string_view content) {
        return "<ZRXmlResourceContainer>" + std::string(content) + "</ZRXmlResourceContainer>";
    }
    bool LoadText(std::string text) {
        const std::string name = "Container" + std::to_string(++files);
        world.AddFile("data/" + name + ".xml", std::move(text));
        return ZRXmlResourceContainer::Load(name);
    }

    TestWorld world;
    ZRXmlResources& resources = ZRXmlResources::Instance();
    int files = 0;
};

TEST_F(ResourceContainerTest, FirstResourceOfANameStaysUntilItIsRemoved) {
    EXPECT_FALSE(ZRXmlResourceContainer::Load("NoSuchContainer"));
    ASSERT_TRUE(LoadText(Container(kTwoErrands)));
    ASSERT_TRUE(LoadText(Container(kNoErrands)));
    const auto list = resources.Find<ErrandList>("X");
    ASSERT_THAT(list->countsAtPostLoad, testing::ElementsAre(2));
    EXPECT_EQ(dynamic_cast<HuntErrand&>(*list->Errands[0]).Kills, 3);
    EXPECT_EQ(list->Errands[0]->Due, DateTime(2026, 6, 1));
    EXPECT_FALSE(dynamic_cast<HuntErrand*>(list->Errands[1].get()));

    resources.Remove("X");
    ASSERT_TRUE(ZRXmlResourceContainer::Load("Container2"));
    EXPECT_TRUE(resources.Find<ErrandList>("X")->Errands.empty());
}

TEST_F(ResourceContainerTest, FaultyResourceEndsTheLoadAndKeepsThoseBeforeIt) {
    for (const std::string faulty : {
             R"(<A ResourceName="Y" Type="NoSuchClass"/>)",
             R"(<A ResourceName="Y" Type="ZRCrashLogger"/>)",
             R"(<A Type="ErrandList"/>)",
             R"(<A ResourceName="Y" Type="ZRXmlResource_Example" TestInteger="many"/>)",
             R"(<A ResourceName="Y" Type="ErrandList"><Errands><Errand Type="ErrandList"/></Errands></A>)",
         }) {
        resources.Clear();
        EXPECT_FALSE(
            LoadText(Container(std::string(kNoErrands) + faulty + R"(<A ResourceName="Z" Type="ErrandList"/>)")));
        EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr(".xml:1:"))) << faulty;
        EXPECT_TRUE(resources.Get("X"));
        EXPECT_EQ(resources.GetNumResources(), 1) << faulty;
    }
}

TEST_F(ResourceContainerTest, ReadsWhatItWrote) {
    auto example = std::make_shared<ZRXmlResource_Example>();
    example->ResourceName = "Example";
    example->TestString = "<b>&";
    example->TestListOfFloats = {0.1f, 2};
    example->TestListOfExampleClasses = {{.ExampleClassInteger = 4}};
    LoadText(Container(kTwoErrands));
    ZRXmlResourceContainer container;
    container.AddResource(example);
    container.AddResource(resources.Get("X"));
    resources.Clear();

    ASSERT_TRUE(LoadText(container.WriteXml()));
    const auto again = resources.Find<ZRXmlResource_Example>("Example");
    EXPECT_EQ(again->TestString, "<b>&");
    EXPECT_EQ(again->TestListOfFloats, example->TestListOfFloats);
    EXPECT_EQ(again->TestListOfExampleClasses.at(0).ExampleClassInteger, 4);
    EXPECT_EQ(dynamic_cast<HuntErrand&>(*resources.Find<ErrandList>("X")->Errands.at(0)).Kills, 3);
}

TEST_F(ResourceContainerTest, EveryPackagedContainerLoads) {
    for (const std::string& path : Assets::List<TextAsset>()) {
        if (Assets::Load<TextAsset>(path)->text.find("<ZRXmlResourceContainer") == std::string::npos) continue;
        resources.Clear();
        EXPECT_TRUE(ZRXmlResourceContainer::Load(path)) << path;
    }
}

TEST_F(ResourceContainerTest, DamagedContainerLoadsOrSaysWhyNot) {
    std::mt19937 chance(1);
    for (int i = 0; i < 3000; ++i) {
        resources.Clear();
        const auto file = XmlFile::Parse("Damaged.xml", (i % 2 ? Damaged : DamagedXml)(Container(kTwoErrands), chance));
        const bool loaded = file && ZRXmlResourceContainer::ReadXml(*file);
        EXPECT_EQ(loaded, world.TakeErrors().empty());
    }
}

}  // namespace
