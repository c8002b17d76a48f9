#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/assets/Assets.h"
#include "engine/model/Palette.h"
#include "engine/model/Turntable.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/TestWorld.h"

namespace {

class ModelTest : public testing::Test {
protected:
    std::shared_ptr<Mesh> Build(const std::string& shapes) {
        const std::string name = "Case" + std::to_string(++m_count);
        world.AddFile("models/" + name + ".model", "<model fade='0'>\n" + shapes + "</model>");
        return Assets::Load<Mesh>(name);
    }

    // Comes out right only for a closed surface whose every triangle faces outwards.
    static float Volume(const MeshData& mesh) {
        const Vec3 anywhere(3, -2, 5);
        float volume = 0;
        for (size_t i = 0; i < mesh.indices.size(); i += 3) {
            const auto corner = [&](size_t n) { return mesh.vertices[mesh.indices[i + n]].position - anywhere; };
            const Vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
            EXPECT_GE(glm::dot(normal, mesh.vertices[mesh.indices[i]].normal), -1e-5f);
            volume += glm::dot(normal, corner(0)) / 6;
        }
        return volume;
    }

    TestWorld world;

private:
    int m_count = 0;
};

TEST_F(ModelTest, ShapesAreClosedFaceOutwardsAndHaveTheirSize) {
    struct Case {
        const char* shape;
        float volume;
        Vec3 size;
    };
    const Case cases[] = {
        {"<box size='1 2 3'/>", 6, {1, 2, 3}},
        {"<box size='1 2 3' axis='x' taper='0'/>", 2, {1, 2, 3}},
        {"<box size='2' bevel='0.1'/>", 7.885f, Vec3(2)},
        {"<box at='2 0 0' mirror='x'/>", 2, {5, 1, 1}},
        {"<box repeat='3' step='0 2 0'/>", 3, {1, 5, 1}},
        {"<box at='0 0 2' ring='4'/>", 4, {5, 1, 5}},
        {"<prism axis='x' length='2' outline='0 0; 3 0; 3 1; 1 1; 1 2; 0 2'/>", 8, {2, 2, 3}},
        {"<prism axis='z' outline='0 2; 1 2; 1 1; 3 1; 3 0; 0 0'/>", 4, {3, 2, 1}},
        {"<prism axis='z' symmetric='true' outline='0 1; 1 0; 0 -1'/>", 2, {2, 2, 1}},
        {"<cylinder axis='z' radius='1' length='2' sides='64'/>", 6.273f, Vec3(2)},
        {"<lathe sides='64' profile='1 0; 0 3'/>", 3.137f, {2, 3, 2}},
        {"<lathe sides='32' arc='180' hollow='true' profile='1 0; 2 0; 2 1; 1 1'/>", 4.705f, {4, 1, 2}},
        {"<loft corner='0' sections='0: 2 1; 1: 2 1 1 0'/>", 2, {3, 1, 1}},
        {"<sweep path='0 0 0; 0 4 0' radius='1' sides='64'/>", 12.546f, {2, 4, 2}},
        {"<sphere size='2' sides='64'/>", 4.172f, Vec3(2)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.shape);
        const auto mesh = Build(c.shape);
        EXPECT_NEAR(Volume(mesh->Data()), c.volume, 0.01f);
        EXPECT_LT(glm::distance(mesh->GetBounds().Size(), c.size), 0.01f);
    }
}

TEST_F(ModelTest, GroundFacesUpAndIsLevelAlongItsClearing) {
    const auto ground = Build("<ground size='100 200' height='20' clearing='0 -90 2; 0 90 2' flat='10 30'/>");
    for (const Vertex& vertex : ground->Data().vertices) {
        ASSERT_GT(vertex.normal.y, 0);
        if (std::abs(vertex.position.x) < 10 && std::abs(vertex.position.z) < 90) {
            ASSERT_NEAR(vertex.position.y, 2, 1e-4f);
        }
    }
    EXPECT_GT(ground->GetBounds().Max().y, 10);
}

TEST_F(ModelTest, PanelsAndStripsShowOneSideAndCoverTheirArea) {
    struct Case {
        const char* shape;
        Vec3 facing;  // as long as the area
    };
    const Case cases[] = {
        {"<panel size='2 3'/>", {0, 6, 0}},
        {"<panel axis='z' size='2 3'/>", {0, 0, 6}},
        {"<panel axis='x' outline='0 0; 0 2; 1 2; 1 1; 3 1; 3 0'/>", {4, 0, 0}},
        {"<panel axis='x' outline='3 0; 3 1; 1 1; 1 2; 0 2; 0 0'/>", {4, 0, 0}},
        {"<strip route='0 0; 30 40' profile='-2 0; 0 0; 2 0'/>", {0, 200, 0}},
        {"<strip route='0 0; 0 50' profile='5 0; 5 2' stretch='40 60'/>", {-40, 0, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.shape);
        const auto mesh = Build(c.shape);
        const MeshData& data = mesh->Data();
        Vec3 facing;
        for (size_t i = 0; i < data.indices.size(); i += 3) {
            const auto corner = [&](size_t n) { return data.vertices[data.indices[i + n]].position; };
            facing += glm::cross(corner(1) - corner(0), corner(2) - corner(0)) / 2.f;
        }
        EXPECT_LT(glm::distance(facing, c.facing), 0.01f);
    }
}

TEST_F(ModelTest, WhatStandsAlongARouteKeepsToItsSideAndStaysUprightOnARamp) {
    world.AddFile("models/Street.model", R"(<model route="0 0; 40 0; 80 0 8">
        <joint name="Lamp#" along="10 30; 60" every="20" at="5 0 0"><box/></joint>
        <joint name="Track"><joint name="Sleeper#" every="25"/></joint></model>)");
    world.Load(R"(<template src="Street" name="Street"/>)");

    EXPECT_EQ(world.Find("Street/Track").Children().size(), 4) << "they end where the route does";
    EXPECT_LT(glm::distance(world.Find("Street/Lamp2").Position(), Vec3(30, 0, -5)), 0.01f);
    EXPECT_LT(glm::distance(world.Find("Street/Lamp3").Position(), Vec3(60, 4, -5)), 0.05f);
    EXPECT_LT(glm::distance(world.Find("Street/Lamp3").Forward(), Vec3(1, 0, 0)), 0.001f);
}

TEST_F(ModelTest, WhatAUsedModelPutsInItsJointsIsRepeatedScaledAndMirroredWithIt) {
    // Two spellings of one figure.
    const char* hand = "<joint name='HandL' at='-2 3 0' turn='0 20 30'>{}</joint>{}";
    const char* blade =
        "<box {} at='-1 0 2' size='1 2 3' taper='0.5'><joint name='TipL' at='1 1 0'><box/></joint></box>";
    const auto write = [&](const std::string& name, const std::string& inside, const std::string& after) {
        world.AddFile("models/" + name + ".model",
                      "<model>" + fmt::format(fmt::runtime(hand), inside, after) + "</model>");
    };
    write("Nested", fmt::format(fmt::runtime(blade), ""), "");
    write("Added", "", fmt::format(fmt::runtime(blade), "in='HandL'"));

    for (const std::string how : {"repeat='3' step='9 0 0'", "scale='2'", "at='5 0 0' mirror='x'", "mirror='z'"}) {
        const auto nested = Build("<use model='Nested' " + how + "/>"),
                   added = Build("<use model='Added' " + how + "/>");
        const auto &expected = nested->Data().vertices, &built = added->Data().vertices;
        ASSERT_EQ(built.size(), expected.size()) << how;
        float worst = 0;
        for (size_t i = 0; i < built.size(); ++i)
            worst = std::max(worst, glm::distance(built[i].position, expected[i].position));
        EXPECT_LT(worst, 1e-3f) << how;
    }
}

TEST_F(ModelTest, MirroredJointsBecomeTwinObjectsThatAreNotInsideOut) {
    world.AddFile("models/Arm.model", R"(<model><box/><joint name="HandL" at="-1 0 0"><box at="-1 0 0"/>
        <box material="Unlit" at="0 2 0"/></joint></model>)");
    world.AddFile("models/Figure.model", R"(<model><joint name="ArmL" at="-1 5 0" turn="0 0 90" mirror="x">
        <use model="Arm"/></joint><joint name="Gun#" in="HandR" repeat="2" step="0 0 1"/></model>)");
    world.Load(R"(<template src="Figure" name="Figure"/>)");

    EXPECT_LT(glm::distance(world.Find("Figure/ArmR/HandR/Gun2").Position(), Vec3(1, 4, 1)), 1e-4f);
    EXPECT_EQ(world.Find("HandR").LocalScale(), Vec3(1));
    const MeshRenderer& hand = world.Get<MeshRenderer>("HandR");
    EXPECT_LT(glm::distance(hand.WorldBounds().center, Vec3(2, 3.5f, 0)), 1e-4f);
    EXPECT_EQ(hand.SharedMaterial(1), Material::Find("Unlit"));
    EXPECT_NEAR(Volume(Assets::Load<Mesh>("Figure#HandR")->Data()), 2, 1e-3f);

    const auto whole = Assets::Load<Mesh>("Figure");
    EXPECT_NEAR(Volume(whole->Data()), 6, 1e-3f);
    ASSERT_EQ(whole->SubMeshCount(), 2);
    EXPECT_EQ(whole->Data().subMeshes[0].indexCount, 2 * whole->Data().subMeshes[1].indexCount);
}

TEST_F(ModelTest, TheUserOfAModelHasTheLastWordOnItsColoursAndMaterials) {
    world.AddFile("models/Lamp.model", "<model swap='Iron=Red'><box color='Iron'/></model>");
    const Vertex vertex = Build("<use model='Lamp' swap='Iron=Lens'/>")->Data().vertices.at(0);
    EXPECT_EQ(vertex.color, Color32::From(Palette::Find("Lens")->color));
    EXPECT_GT(vertex.glow, 1);

    world.AddFile("models/Post.model",
                  "<model><joint name='Lamp' swap='Lit=Unlit'><use model='Lamp'/></joint></model>");
    world.Load("<template src='Post'/>");
    EXPECT_EQ(world.Get<MeshRenderer>("Lamp").SharedMaterial(), Material::Find("Unlit"));
}

TEST_F(ModelTest, MottlingRunsOnFromOneShapeToTheNextAndKeepsWithinItsStrength) {
    const auto yard = Build(R"(<group color="#808080" mottle="0.2 9">
        <panel size="4" repeat="12" step="4 0 0"/><panel at="0 0 4" size="4" repeat="12" step="4 0 0"/></group>)");
    std::map<std::pair<int, int>, int> greys;  // by place
    int darkest = 255, lightest = 0;
    for (const Vertex& vertex : yard->Data().vertices) {
        const int grey = vertex.color.g;
        const std::pair place(Math::RoundToInt(vertex.position.x), Math::RoundToInt(vertex.position.z));
        EXPECT_NEAR(greys.try_emplace(place, grey).first->second, grey, 1);
        darkest = std::min(darkest, grey), lightest = std::max(lightest, grey);
    }
    EXPECT_GE(darkest, 102);
    EXPECT_LE(lightest, 154);
    EXPECT_GT(lightest - darkest, 20);
}

TEST_F(ModelTest, AnAtlasRectangleCoversAPlateAndReadsTheRightWayOnItsTwin) {
    const auto plates = Build("<box at='3 0 0' size='2 4 1' mirror='x' uv='0.5 0 0.5 0.25' uvFrom='0 0 -1'/>");
    for (const Vertex& vertex : plates->Data().vertices) {
        const float middle = vertex.position.x > 0 ? 3 : -3;
        EXPECT_NEAR(vertex.uv.x, vertex.position.x > middle ? 1 : 0.5f, 1e-4f);
        EXPECT_NEAR(vertex.uv.y, vertex.position.y > 0 ? 0.25f : 0, 1e-4f);
    }
}

TEST_F(ModelTest, ASlipIsReportedOnceWithItsLine) {
    const char* slips[] = {
        "<bocks/>",
        "<box sise='2' repeat='5'/>",
        "<box color='Plaid' mirror='x'/>",
        "<box size='big'/>",
        "<box material='Velvet'/>",
        "<box in='Nowhere'/>",
        "<cylinder sides='100000'/>",
        "<prism outline='0 0; 1 1'/>",
        "<sweep path='0 0 0'/>",
        "<use model='Nothing'/>",
        "<use part='Nothing'/>",
        "<use part='Loop'/><part name='Loop' repeat='9'><use part='Loop'/></part>",
        "<group repeat='2000'><group repeat='2000'><group repeat='2000'/></group></group>",
    };
    for (const char* slip : slips) {
        EXPECT_TRUE(Build(slip)) << slip;
        const auto errors = world.TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << slip;
        EXPECT_NE(errors[0].find(".model:2"), std::string::npos) << errors[0];
    }
}

TEST_F(ModelTest, AbsurdNumbersLeaveNoBrokenVertices) {
    const auto mesh =
        Build(R"(<box size="3e38" scale="3e38" rough="1e30"/><rock scale="0"/><lathe profile="0 0" arc="-5"/>
        <ground size="-1 3e38" height="3e38" wavelength="0"/><sweep path="0 0 0; 0 0 0" round="3"/>
        <prism bevel="9" outline="0 0; 1 1; 1 0; 0 1"/><joint name="Flat" scale="0" uv="0 0 1 1"><box/></joint>)");
    for (const Vertex& vertex : mesh->Data().vertices) EXPECT_TRUE(std::isfinite(glm::length(vertex.position)));
}

TEST_F(ModelTest, TheTurntableFramesAFileByAnyOfItsNames) {
    world.AddFile("models/far/Tower.model", "<model><box at='300 40 0' size='10 80 10'/></model>");
    ASSERT_TRUE(Turntable::Choose("assets/models/far/Tower.model"));
    Scenes::Load(Turntable::kScene);
    world.Play(1);
    for (const float height : {0.f, 80.f}) EXPECT_TRUE(Camera::Main()->GetFrustum().Contains({300, height, 0}));

    EXPECT_FALSE(Turntable::Choose("far/Nothing"));
    EXPECT_EQ(world.TakeErrors().size(), 1u);
}

}  // namespace
