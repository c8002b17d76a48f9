#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/platform/Window.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Environment.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "engine/render/gl/GlProgram.h"
#include "tests/support/TestWorld.h"

namespace {

MATCHER_P(LooksLike, rgb, "") {
    const Color32 expected = Color32::From(Color::FromRgb(rgb));
    *result_listener << "it is " << +arg.r << " " << +arg.g << " " << +arg.b;
    return std::abs(arg.r - expected.r) + std::abs(arg.g - expected.g) + std::abs(arg.b - expected.b) < 12;
}

// A camera that shows x and y from -5 to 5 on 100 by 100 pixels.
class Picture : public testing::TestWithParam<EngineOptions::Display> {
protected:
    Picture() {
        world.Load(R"(<object name="Eye" position="0 0 -10">
                        <Camera orthographic="true" clear="Color" background="#000040" farClip="30"/></object>)");
    }

    void LoadWall(std::string_view renderer = "") {
        world.Load(
            R"(<object name="Air"><Environment ambientSky="#202020" ambientGround="#202020" fog="false"/></object>
                      <object name="Wall" scale="8"><MeshRenderer mesh="Quad" )" +
            std::string(renderer) + "/></object>");
        Material& matt = world.Get<Renderer>("Wall").OwnMaterial();
        matt.SetFloat("_Shine", 0);
        matt.SetFloat("_Rim", 0);
    }

    Color32 At(float x, float y) {
        world.Step();
        const Vec3 pixel = world.Get<Camera>("Eye").WorldToScreen({x, y, 0});
        return Graphics::Capture()->Pixel(Math::FloorToInt(pixel.x), Math::FloorToInt(pixel.y));
    }

    TestWorld world{{.display = GetParam(), .width = 100, .height = 100}};
};

TEST_P(Picture, EveryShaderCompilesAndNothingIsDrawnBeforeItIsAskedFor) {
    LoadWall();
    world.Play(20);
    EXPECT_EQ(Window::Instance().HasGraphics(), GetParam() == EngineOptions::Display::Unseen);
    EXPECT_THAT(At(4.5f, 0), LooksLike(0x000040));

    const auto context = std::make_shared<int>();
    for (const std::string& name : Assets::List<Shader>()) {
        const std::shared_ptr<Shader> shader = Shader::Find(name);
        GlShader compiled(context);
        for (int pass = 0; pass < std::ssize(shader->passes); ++pass) {
            const int detail = Quality::Current().shaderDetail;
            EXPECT_TRUE(compiled.Program(*shader, {pass, 0, detail})) << name;
            for (size_t bit = 0; bit < shader->keywords.size(); ++bit)
                EXPECT_TRUE(compiled.Program(*shader, {pass, uint64_t{1} << bit, detail})) << name;
        }
    }
}

TEST_P(Picture, AShaderErrorNamesItsFileAndLineOnce) {
    world.AddFile("shaders/Helper.glsl", "#ifdef NEVER\n#include \"Dither\"\n#endif\nfloat Half() { return oops; }\n");
    world.AddFile("shaders/Broken.shader", "#include \"Helper\"\n#include \"Unlit\"\n");
    LoadWall();
    world.Get<Renderer>("Wall").SetMaterial(Material::FromShader("Broken"));
    EXPECT_THAT(At(0, 0), LooksLike(0x000040));
    EXPECT_THAT(world.TakeErrors(), testing::Contains(testing::ContainsRegex("Helper.glsl:4: .*oops")));
    At(0, 0);
}

// A wall of 200 m in cells of `cell` metres, of which the camera sees the middle.
std::shared_ptr<Mesh> TiledWall(int cell) {
    MeshData wall;
    for (int x = -100; x < 100; x += cell)
        for (int y = -100; y < 100; y += cell)
            wall.AddRect(Rect::FromMinMax(Vec2(x, y), Vec2(x + cell, y + cell)), {200, 160, 120, 255});
    return std::make_shared<Mesh>(std::move(wall));
}

TEST_P(Picture, AMeshInPatchesOfSmallFacesLooksLikeOneOfASingleFace) {
    world.Load(R"(
        <object name="Air"><Environment ambientSky="#303040" fogColor="#80a0ff" fogStart="0" fogEnd="90"/></object>
        <object name="Sun" rotation="0 45 0"><Light intensity="0.6" shadows="true"/></object>
        <object name="Lamp" position="3 3 -1"><Light kind="Point" color="#ff4000" range="3"/></object>
        <object name="Block" position="-4 -2 -2" scale="1.5"><MeshRenderer mesh="Cube"/></object>
        <object name="Wall" position="7 3 0" rotation="0 0 30"><MeshRenderer/></object>)");
    const auto picture = [&](int cell) {
        world.Get<MeshRenderer>("Wall").SetMesh(TiledWall(cell));
        world.Step();
        return Graphics::Capture();
    };
    const std::shared_ptr<Texture> whole = picture(200), inPatches = picture(2);
    ASSERT_GT(whole->Pixel(80, 80).r, whole->Pixel(80, 30).r + 20) << "the lamp";
    ASSERT_LT(whole->Pixel(30, 30).r, whole->Pixel(80, 30).r - 20) << "the block's shadow";

    int worst = 0;
    for (size_t i = 0; i < whole->Bytes().size(); ++i)
        worst = std::max(worst, std::abs(whole->Bytes()[i] - inPatches->Bytes()[i]));
    EXPECT_LE(worst, 4);
}

TEST_P(Picture, TrianglesThatAreKeptFromTheDriverAreNotMissed) {
    world.AddFile("shaders/Unsifted.shader", "#include \"Lit\"\n#pragma rigidUnless UNSIFTED\n");
    LoadWall();
    world.Load(R"(
        <object name="Sun" rotation="10 35 0"><Light shadows="true"/></object>
        <object name="AtTheEdge" position="-4.5 3 -2" scale="3"><MeshRenderer mesh="Sphere"/></object>
        <object name="Mirrored" position="0 -1 -3" rotation="20 50 70" scale="-4 2 1"><MeshRenderer mesh="Sphere"/></object>)");
    const auto picture = [&](bool sifted) {
        const std::shared_ptr<Material> material = Material::FromShader("Unsifted");
        material->SetKeyword("UNSIFTED", !sifted);
        for (const char* name : {"AtTheEdge", "Mirrored"}) world.Get<Renderer>(name).SetMaterial(material);
        world.Step();
        return Graphics::Capture();
    };
    for (const bool orthographic : {true, false}) {
        world.Get<Camera>("Eye").orthographic = orthographic;
        const std::shared_ptr<Texture> sifted = picture(true), whole = picture(false);
        EXPECT_TRUE(std::ranges::equal(sifted->Bytes(), whole->Bytes())) << "orthographic: " << orthographic;
    }
}

TEST_P(Picture, TheSunCastsShadowsAlsoOfWhatIsOutOfSight) {
    LoadWall();
    Environment::For()->ambientSky = Environment::For()->ambientGround = Color::Black();
    world.Load(R"(<object name="Sun" rotation="0 60 0"><Light color="#ff0000" intensity="2" shadows="true"/></object>
                  <object name="Block" position="-8.66 2 -5" scale="2"><MeshRenderer mesh="Sphere"/></object>)");
    EXPECT_THAT(At(0, 2), LooksLike(0x000000));
    EXPECT_THAT(At(0, -2), LooksLike(0xff0000));
    Quality::Current().shadowDistance = 0;
    EXPECT_THAT(At(0, 2), LooksLike(0xff0000));
}

TEST_P(Picture, TwoLampsOnOneThingBothShine) {
    LoadWall();
    world.Load(
        R"(<object name="A" position="3 0 -1"><Light kind="Point" color="#00ff00" intensity="9" range="2"/></object>
                  <object name="B" position="-3 0 -1"><Light kind="Point" color="#ff0000" intensity="9" range="2"/></object>)");
    EXPECT_GT(At(3, 0).g, 200);
    EXPECT_GT(At(-3, 0).r, 200);
}

TEST_P(Picture, LampsLightWhatIsInTheirRange) {
    LoadWall();
    world.Load(
        R"(<object name="Lamp" position="2 0 -1"><Light kind="Point" color="#00ff00" intensity="9" range="3"/></object>)");
    EXPECT_THAT(At(2, 0), LooksLike(0x20ff20));
    EXPECT_THAT(At(-2, 0), LooksLike(0x202020));
}

TEST_P(Picture, BakedLightTakesThePlaceOfTheAmbient) {
    LoadWall(R"(useLightProbes="true")");
    BakedLight& baked = BakedLight::Current();
    baked.probes = {{.position = {0, 0, 0}}, {.position = {50, 0, 0}}};
    baked.probes[0].coefficients[LightProbe::kPerChannel + 2] = -1;  // green on what faces -z
    baked.probes[1].coefficients[0] = 1;
    EXPECT_THAT(At(0, 0), LooksLike(0x00ff00));

    baked.lightmaps = {nullptr, Texture::Create(2, 1)};
    baked.lightmaps[1]->SetPixel(1, 0, {255, 0, 255});
    world.Get<Renderer>("Wall").lightmapIndex = 1;
    world.Get<Renderer>("Wall").lightmapScaleOffset = {0, 0, 1, 0};
    EXPECT_THAT(At(0, 0), LooksLike(0xff00ff));
}

TEST_P(Picture, ValuesComeFromRendererThenMaterialThenGlobalsThenShader) {
    LoadWall(R"(material="Unlit")");
    Renderer& wall = world.Get<Renderer>("Wall");
    EXPECT_THAT(At(0, 0), LooksLike(0xffffff));
    Graphics::Globals().SetColor("_Color", {1, 0, 0});
    EXPECT_THAT(At(0, 0), LooksLike(0xff0000));
    wall.OwnMaterial().SetMainColor({0, 1, 0});
    EXPECT_THAT(At(0, 0), LooksLike(0x00ff00));
    wall.values.SetColor("_Color", {0, 0, 1});
    EXPECT_THAT(At(0, 0), LooksLike(0x0000ff));
}

TEST_P(Picture, PassesKeywordsAndDetailChooseWhatABlitDraws) {
    world.AddFile("shaders/Two.shader", R"(#include "Blit"
        #pragma fragment
        void main() { o_color = vec4(1, 0, 0, 1); }
        #pragma pass
        #pragma blend Add
        #pragma fragment
        void main() {
            o_color = vec4(0, SHADER_DETAIL > 100, 0, 1);
        #ifdef BLUE
            o_color.b = 1.0;
        #endif
        })");
    const auto material = Material::FromShader("Two");
    const auto target = RenderTexture::Create({4, 4});
    const auto blit = [&](int pass) {
        Graphics::Clear(*target, Color::Black());
        Graphics::Blit(*Texture::White(), *target, *material, pass);
        return target->ReadPixels()->Pixel(1, 1);
    };
    EXPECT_THAT(blit(0), LooksLike(0xff0000));
    EXPECT_THAT(blit(Graphics::kAllPasses), LooksLike(0xffff00));
    Graphics::Globals().SetKeyword("BLUE");
    Quality::Current().shaderDetail = 50;
    EXPECT_THAT(blit(1), LooksLike(0x0000ff));
}

TEST_P(Picture, ATextureDrawnLongAgoShowsThingsAsTheyWereThen) {
    LoadWall(R"(material="Unlit")");
    MeshRenderer& wall = world.Get<MeshRenderer>("Wall");
    wall.OwnMaterial().SetMainColor({1, 0, 0});
    world.Step();
    const auto still = RenderTexture::Create({16, 16});
    Graphics::Blit(Graphics::ScreenTarget(), *still);

    wall.OwnMaterial().SetMainColor({0, 1, 0});
    wall.GetMesh()->Clear();
    world.Play(1);
    EXPECT_THAT(still->ReadPixels()->Pixel(8, 8), LooksLike(0xff0000));
    EXPECT_THAT(At(0, 0), LooksLike(0x000040));
}

TEST_P(Picture, ATextureWithMipmapsCanBeDrawnAgain) {
    LoadWall(R"(material="Unlit")");
    const auto drawn = RenderTexture::Create({64, 64});
    drawn->sampling = {.mipmaps = true};
    world.Get<MeshRenderer>("Wall").OwnMaterial().SetTexture("_MainTex", drawn);
    for (const uint32_t rgb : {0xff0000, 0x00ff00}) {
        Graphics::Clear(*drawn, Color::FromRgb(rgb));
        for (int frame = 0; frame < 3; ++frame) EXPECT_THAT(At(0, 0), LooksLike(rgb)) << "frame " << frame;
    }
    EXPECT_THAT(drawn->ReadPixels()->Pixel(1, 1), LooksLike(0x00ff00));
}

TEST_P(Picture, StaticAndMirroredThingsShowTheirOutsides) {
    world.Load(
        R"(<object name="A" static="true" position="1 0 0" scale="-1 1 1"><MeshRenderer mesh="Quad" material="Unlit"/></object>
                  <object name="B" static="true" position="2 0 0"><MeshRenderer mesh="Quad" material="Unlit"/></object>
                  <object name="C" static="true" position="3 0 0"><MeshRenderer mesh="Quad" material="Unlit"/></object>
                  <object name="D" position="-1 0 0" scale="-1 1 1"><MeshRenderer mesh="Quad" material="Unlit"/></object>
                  <object name="E" position="-3 0 0" rotation="0 180 0"><MeshRenderer mesh="Quad" material="Unlit"/></object>)");
    for (float x : {1, 2, 3, -1}) EXPECT_THAT(At(x, 0), LooksLike(0xffffff)) << x;
    world.Find("B").SetActive(false);
    for (float x : {2, -3}) EXPECT_THAT(At(x, 0), LooksLike(0x000040)) << x;
    EXPECT_THAT(At(3, 0), LooksLike(0xffffff));
}

TEST_P(Picture, TheOverlayIsInItsPlaceAtAnyDrawingSize) {
    Quality::Current().drawingWidth = Quality::Current().drawingHeight = 50;
    MeshData corner;
    corner.AddRect({0, 50, 50, 50}, {255, 255, 0});
    const Subscription overlay = Graphics::Instance().overlayDrawing.Listen([&](DrawList& list) {
        const Mesh mesh(corner);
        list.Add({.mesh = &mesh, .material = Material::Find("Transparent").get()});
    });
    EXPECT_THAT(At(-2, 2), LooksLike(0xffff00));
    EXPECT_THAT(At(2, 2), LooksLike(0x000040));
    EXPECT_THAT(At(-2, -2), LooksLike(0x000040));
}

TEST_P(Picture, BloomSpillsOnlyWhatIsBrighterThanWhiteAndKeepsEarlierCameras) {
    world.Load(R"(<object name="Spark" layer="UI"><MeshRenderer mesh="Quad" material="Unlit" color="#ff0000"/></object>
                  <object name="Top" position="0 0 -10">
                    <Camera depth="1" orthographic="true" clear="Depth" layers="UI"/><BloomEffect vignette="0"/></object>)");
    EXPECT_THAT(At(1, 0), LooksLike(0x000040));
    world.Get<Renderer>("Spark").color = {6, 0, 0};
    EXPECT_GT(At(1, 0).r, 30);
}

TEST_P(Picture, FogHidesWhatIsFarAndTheSkyRisesOutOfIt) {
    world.Load(
        R"(<object name="Air"><Environment fogColor="#804020" fogStart="11" fogEnd="20" skyHigh="#0000ff"/></object>
                  <object name="Near" position="-2 0 0"><MeshRenderer mesh="Quad" material="Unlit"/></object>
                  <object name="Far" position="2 0 15" scale="3"><MeshRenderer mesh="Quad" material="Unlit"/></object>)");
    EXPECT_THAT(At(-2, 0), LooksLike(0xffffff));
    EXPECT_THAT(At(2, 0), LooksLike(0x804020));

    Camera& eye = world.Get<Camera>("Eye");
    eye.clear = Camera::Clear::Sky;
    eye.orthographic = false;
    eye.fieldOfView = 120;
    EXPECT_THAT(At(0, -3), LooksLike(0x804020));
    EXPECT_THAT(At(0, 16), LooksLike(0x0000ff));
}

TEST_P(Picture, AMorphMovesVerticesAndBoundsAreShownOnRequest) {
    MeshData from, to;
    from.AddRect({-4, -1, 2, 2}, {255, 0, 0});
    to.AddRect({2, -1, 2, 2}, {255, 0, 0});
    const Mesh start(from), end(to);
    ShaderValues halfWay;
    halfWay.SetFloat("_AnimBlend", 0.5f);
    Graphics::Draw(
        {.mesh = &start, .material = Material::Find("Unlit").get(), .values = &halfWay, .morphTarget = &end});
    EXPECT_THAT(At(0, 0), LooksLike(0xff0000));

    world.Load(R"(<object name="Box" scale="4.1"><MeshRenderer mesh="Sphere"/></object>)");
    EXPECT_THAT(At(2.05f, 1.8f), LooksLike(0x000040));
    DebugDraw::Show("bounds");
    EXPECT_GT(At(2.05f, 1.8f).r, 128);
}

TEST_P(Picture, TheTextureLimitDropsFineLevels) {
    LoadWall(R"(material="Unlit")");
    const auto stripes = Texture::Create(2, 2);
    stripes->sampling = {.filter = TextureFilter::Point, .mipmaps = true};
    for (int y : {0, 1}) stripes->SetPixel(1, y, {255, 255, 255});
    world.Get<Renderer>("Wall").OwnMaterial().SetMainTexture(stripes);
    EXPECT_THAT(At(2, 0), LooksLike(0xffffff));
    Quality::Current().textureLimit = 1;
    EXPECT_THAT(At(2, 0), LooksLike(0x808080));
}

// As a tool takes it, and as a player sees it.
INSTANTIATE_TEST_SUITE_P(, Picture, testing::Values(EngineOptions::Display::Offscreen, EngineOptions::Display::Unseen),
                         [](const auto& display) {
                             return display.param == EngineOptions::Display::Unseen ? "InEachFrame" : "WhenAskedFor";
                         });

}  // namespace
