#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PassQueue.h"
#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "tests/support/TestWorld.h"

namespace {

using testing::ElementsAre;

constexpr const char* kPlainEye = R"(<object name="Eye"><Camera layers="Default"/></object>)";

std::string CubeAt(std::string_view name, std::string_view position, std::string_view renderer = "",
                   std::string_view object = "") {
    return fmt::format(R"(<object name="{}" position="{}" {}><MeshRenderer mesh="Cube" {}/></object>)", name, position,
                       object, renderer);
}

std::vector<std::string> NamesDrawnNext(TestWorld& world) {
    world.Step();
    std::vector<std::string> names;
    for (const DrawCall& call : Graphics::Drawn())
        names.push_back(call.source ? call.source->Object().Name() : "loose");
    return names;
}

TEST(Renderer, OpaqueGoesNearToFarThenTransparentFarToNearWithinItsOrder) {
    TestWorld world;
    world.Load(kPlainEye + CubeAt("Over", "0 0 90", R"(material="Transparent" sortingLayer="Effects")") +
               CubeAt("Late", "0 0 80", R"(material="Transparent" sortingOrder="1")") +
               CubeAt("NearGlass", "0 0 3", R"(material="Additive")") +
               CubeAt("FarGlass", "0 0 30", R"(material="Transparent")") + CubeAt("Far", "0 0 20") +
               CubeAt("Near", "0 0 10"));
    EXPECT_THAT(NamesDrawnNext(world), ElementsAre("Near", "Far", "FarGlass", "NearGlass", "Late", "Over"));
}

TEST(Renderer, OnlyWhatACameraSeesIsDrawn) {
    for (const char* kind : {"", R"(static="true")"}) {
        SCOPED_TRACE(kind);
        TestWorld world;
        world.Load(kPlainEye + CubeAt("Ahead", "0 0 10", "", kind) + CubeAt("Behind", "0 0 -300", "", kind) +
                   CubeAt("Unseen", "0 0 10", "", std::string(kind) + R"( layer="UI")"));
        EXPECT_THAT(NamesDrawnNext(world), ElementsAre("Ahead"));

        world.Find("Behind").SetPosition({0, 0, 200});
        world.Find("Ahead").SetPosition({99, 0, 10});
        EXPECT_THAT(NamesDrawnNext(world), ElementsAre("Behind"));

        world.Find("Ahead").SetPosition({0, 0, 10});
        world.Find("Behind").DestroyNow();
        EXPECT_THAT(NamesDrawnNext(world), ElementsAre("Ahead"));
    }
}

TEST(Renderer, StaticsShareOneMeshUntilOneMoves) {
    TestWorld world;
    world.Load(kPlainEye + CubeAt("A", "1 0 10", "", R"(static="true")") +
               CubeAt("B", "3 0 10", "", R"(static="true")"));
    world.Step();
    EXPECT_EQ(Graphics::Drawn().at(0).geometry, Graphics::Drawn().at(1).geometry);

    world.Find("B").Move({0, 1, 0});
    world.Step();
    EXPECT_TRUE(world.Get<MeshRenderer>("A").IsBatched());
    EXPECT_EQ(Vec3(Graphics::Drawn(world.Find("B")).at(0).matrix[3]), Vec3(3, 1, 10));
}

TEST(Renderer, AnOwnMaterialLeavesTheSharedOneAndEarlierDrawsAlone) {
    TestWorld world;
    world.Load(kPlainEye + CubeAt("A", "0 0 10") + CubeAt("B", "0 0 20"));
    Renderer& a = world.Get<Renderer>("A");
    a.OwnMaterial().SetKeyword("HOT");
    a.OwnMaterial().SetFloat("_Shine", 3);
    a.values.SetFloat("_Rim", 2);
    world.Step();
    a.OwnMaterial().SetFloat("_Shine", 4);

    const std::vector<DrawCall> drawn = Graphics::Drawn();
    ASSERT_EQ(drawn.size(), 2u);
    EXPECT_TRUE(drawn[0].HasKeyword("HOT"));
    EXPECT_EQ(drawn[0].GetVector("_Shine").x, 3);
    EXPECT_EQ(drawn[0].GetVector("_Rim").x, 2);
    EXPECT_FALSE(drawn[1].HasKeyword("HOT"));
    EXPECT_LT(drawn[1].GetVector("_Shine").x, 1);
}

TEST(Renderer, ALooseMeshIsDrawnForOneFrame) {
    TestWorld world;
    world.Load(kPlainEye);
    const Mat4 ahead = Math::Compose({0, 0, 5}, Quat(), Vec3(1));
    const Mesh cube(Assets::Load<Mesh>("Cube")->Data());
    for (int layer : {0, 2}) Graphics::Draw({&cube, Material::Find("Lit").get(), ahead}, layer);
    EXPECT_THAT(NamesDrawnNext(world), ElementsAre("loose"));
    EXPECT_THAT(NamesDrawnNext(world), testing::IsEmpty());
}

TEST(Mesh, RefusesIndicesOutOfRange) {
    TestWorld world;
    EXPECT_TRUE(Mesh({.vertices = {{}, {}}, .indices = {0, 1, 2}}).IsEmpty());
    EXPECT_TRUE(Mesh({.vertices = {{}}, .indices = {0, 0, 0}, .subMeshes = {{1, 3}}}).IsEmpty());
    EXPECT_EQ(world.TakeErrors().size(), 2u);
}

TEST(RenderPass, TellsShadersTheTimeOfEachFrameAfterAFortnightToo) {
    TestWorld world;
    const auto screen = RenderTexture::Create({});
    const auto seconds = [&] { return RenderPass(RenderPass::Kind::Flat, *screen).time.y; };
    world.GetEngine().Step(14 * 24 * 3600);
    const float before = seconds();
    world.Step();
    EXPECT_NEAR(seconds() - before, 1 / 60.f, 1e-3f);
}

TEST(PassQueue, KeepsOnlyWhatThePresentPixelsDependOn) {
    TestWorld world;
    const auto screen = RenderTexture::Create({}), still = RenderTexture::Create({});
    auto read = RenderTexture::Create({}), forgotten = RenderTexture::Create({});
    PassQueue queue;
    const auto paint = [&](RenderTexture& target, float second, std::shared_ptr<Texture> from = nullptr) {
        auto pass = std::make_shared<RenderPass>(RenderPass::Kind::Flat, target);
        pass->time.x = second;
        pass->fillsViewport = true;
        pass->calls.emplace_back().mainTexture = std::move(from);
        queue.Add(pass);
        queue.DropUnseen();
    };
    for (int second = 0; second < 10; ++second) {
        paint(*screen, second);
        if (second == 4) paint(*still, 4.5f, screen);
    }
    paint(*read, 10);
    paint(*forgotten, 11);
    paint(*screen, 12, std::exchange(read, nullptr));
    forgotten = nullptr;
    std::vector<float> kept;
    for (const auto& pass : queue.Take()) kept.push_back(pass->time.x);
    EXPECT_THAT(kept, ElementsAre(4, 4.5f, 10, 12));
}

TEST(Material, SlipsAreToldWithTheirPlace) {
    const struct {
        const char *file, *text, *slip;
    } cases[] = {
        {"Bad.material", "<material shader='Lot'/>", "Bad.material:1: no such shader: Lot"},
        {"Bad.material", "<material shader='Lit'\n _Colour='#ffffff'/>", "Bad.material:2: shader 'Lit' has no uniform"},
        {"Bad.material", "<material shader='Lit' _MainTex='Nowhere'/>", "Bad.material:1: _MainTex: neither"},
        {"Bad.material", "<material shader='Lit' queue='Late'/>", "Bad.material:1: "},
        {"Bad.shader", "#include \"Unlit\"\n\n#pragma blend Much", "Bad.shader:3: cannot read: #pragma blend Much"},
        {"Bad.shader", "#include \"Unlit\"\n#include \"Lost\"", "Bad.shader:2: no such include"},
        {"Bad.shader", "#include \"Bad\"\n#pragma vertex\nvoid main() {}", "Bad.shader:1: a pass needs"},
    };
    for (const auto& c : cases) {
        TestWorld world;
        world.AddFile(std::string("materials/") + c.file, c.text);
        if (std::string_view(c.file).ends_with(".shader"))
            Shader::Find("Bad");
        else
            Material::Find("Bad");
        EXPECT_THAT(world.TakeErrors(), ElementsAre(testing::HasSubstr(c.slip)));
    }
}

TEST(Texture, KeepsItsWayUpThroughFilesAndRefusesDamagedOnes) {
    const std::shared_ptr<Texture> texture = Texture::Create(16, 32);
    texture->Fill({0, 0, 255, 255});
    for (int x = 0; x < 16; ++x)
        for (int y = 0; y < 16; ++y) texture->SetPixel(x, y, {255, 0, 0, 128});

    const std::string png = texture->EncodePng();
    EXPECT_TRUE(std::ranges::equal(Texture::Decode(png)->Bytes(), texture->Bytes()));
    EXPECT_GT(Texture::Decode(texture->EncodeJpeg())->Pixel(8, 4).r, 240);
    EXPECT_FALSE(Texture::Decode(png.substr(0, png.size() / 2)));
    EXPECT_FALSE(Texture::Decode("<html>Not found</html>"));
}

}  // namespace
