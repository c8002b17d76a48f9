#include "engine/canvas/Canvas.h"

#include <fmt/format.h>

#include "engine/canvas/CanvasBatcher.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "tests/engine/canvas/MeasuredCanvas.h"

namespace {

std::string NamesHitAt(Vec2 point) {
    std::string names;
    for (const Graphic* graphic : Canvases::HitsAt(point)) names += graphic->Object().Name();
    return names;
}

struct Blot {
    Vec2 middle;
    float ink;  // the triangle's area, weighted by its alpha
};

std::vector<Blot> BlotsOf(const MeasuredCanvas& world) {
    std::vector<Blot> blots;
    for (const CanvasBatch& batch : world.Get<Canvas>("Canvas").Batches()) {
        const MeshData& data = batch.mesh.Data();
        for (size_t i = 0; i < data.indices.size(); i += 3) {
            const auto corner = [&](int n) { return data.vertices[data.indices[i + n]].position; };
            const float area = glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
            blots.push_back({Vec2(corner(0) + corner(1) + corner(2)) / 3.f,
                             area * data.vertices[data.indices[i]].color.ToColor().a});
        }
    }
    return blots;
}

// How much of the screen the canvas covers.
float InkOf(const MeasuredCanvas& world, const Rect& within = {-1e4f, -1e4f, 2e4f, 2e4f}) {
    float ink = 0;
    for (const Blot& blot : BlotsOf(world))
        if (within.Contains(blot.middle)) ink += blot.ink;
    return ink;
}

// A row of pixels, a letter for each: r, g, b or w for white.
std::shared_ptr<Texture> Stripes(std::string_view letters) {
    const auto texture = Texture::Create(static_cast<int>(letters.size()), 1);
    for (int x = 0; const char letter : letters) {
        const auto channel = [&](char own) { return static_cast<uint8_t>(letter == own || letter == 'w' ? 255 : 0); };
        texture->SetPixel(x++, 0, {channel('r'), channel('g'), channel('b')});
    }
    return texture;
}

// The colours at the middles of the first cells along the screen's lower edge, as those letters, and '.' for black.
std::string StripesSeen(TestWorld& world, int cells, int cellWidth) {
    world.Step();
    const std::shared_ptr<Texture> picture = Graphics::Capture();
    std::string letters;
    for (int cell = 0; cell < cells; ++cell) {
        const Color32 pixel = picture->Pixel(cell * cellWidth + cellWidth / 2, 5);
        letters += ".rg?b??w"[(pixel.r > 127) + 2 * (pixel.g > 127) + 4 * (pixel.b > 127)];
    }
    return letters;
}

class Doubler final : public Component, public IMeshEffect {
public:
    static void Describe(Fields<Doubler>& f) { f.Base<Component>(), f.Base<IMeshEffect>(); }
    void ModifyMesh(UIMesh& mesh) override {
        std::vector<UIVertex> stream;
        mesh.GetTriangleStream(stream);
        for (size_t i = 0, count = stream.size(); i < count; ++i) stream.push_back(UIVertex(stream[i]));
        mesh.SetTriangleStream(stream);
    }
};

}  // namespace

TEST(Canvas, HitsComeTopmostFirstAndRespectMasksGroupsAndSorting) {
    MeasuredCanvas world(R"(
        <object name="T" rect="fill"><Canvas overrideSorting="true" sortingOrder="5"/><HitArea/></object>
        <object name="A" rect="fill"><Image/>
          <object name="M" rect="center 100 100"><Mask chamfer="30 30 30 30"/><object name="B" rect="fill -200"><Image/></object></object>
        </object>
        <object name="C" rect="fill"><CanvasGroup/><Image color="#00000000"/></object>
        <object name="N" rect="fill"><Image blocksPointer="false"/></object>
        <object name="Z" rect="fill" scale="0"><Image/></object>)");
    EXPECT_EQ(NamesHitAt({500, 250}), "TCBA");
    EXPECT_EQ(NamesHitAt({545, 295}), "TCA");

    world.Find("C").SetSiblingIndex(0);
    world.Get<Canvas>("T").SetSortingOrder(-1);
    EXPECT_EQ(NamesHitAt({500, 250}), "BACT");

    world.Get<CanvasGroup>("C").SetBlocksPointer(false);
    world.Find("B").DestroyNow();
    EXPECT_EQ(NamesHitAt({500, 250}), "AT");

    world.Get<Canvas>("Canvas").SetEnabled(false);
    EXPECT_EQ(NamesHitAt({500, 250}), "");
}

TEST(Canvas, WhatIsDrawnFollowsEveryKindOfChange) {
    MeasuredCanvas world(R"(<object name="Window" rect="center 100 100"><Mask/><CanvasGroup/>
                           <object name="A" rect="center 100 100"><Image/></object></object>)");
    Image& image = world.Get<Image>("A");
    EXPECT_NEAR(InkOf(world), 10000, 1);
    image.Object().Move({50, 0, 0});
    EXPECT_NEAR(InkOf(world), 5000, 1);
    world.Get<UIRect>("Window").SetSize(Axis::Vertical, 50);
    EXPECT_NEAR(InkOf(world), 2500, 1);
    world.Get<CanvasGroup>("Window").SetAlpha(0.4f);
    EXPECT_NEAR(InkOf(world), 1000, 1);
    image.SetRendererAlpha(0.5f);
    EXPECT_NEAR(InkOf(world), 500, 1);
    EXPECT_EQ(image.GetColor().a, 1);

    image.SetRendererAlpha(1);
    image.Object().SetParent(&world.Find("Canvas"));
    EXPECT_NEAR(InkOf(world), 10000, 1);
    ClassRegistry::Add<Doubler>();
    image.Object().Add<Doubler>();
    image.MarkMeshDirty();
    EXPECT_NEAR(InkOf(world), 20000, 1);
    image.SetEnabled(false);
    EXPECT_EQ(InkOf(world), 0);
}

TEST(Canvas, AFadeGoesOnWhileTimeStandsAndEndsWhenHidden) {
    MeasuredCanvas world(R"(<object name="A" rect="fill"><Image/></object>)");
    Image& image = world.Get<Image>("A");
    Time::SetScale(0);
    image.FadeRendererAlpha(0, 1);
    world.Step(30);
    EXPECT_NEAR(image.RendererAlpha(), 0.5f, 0.02f);
    image.Object().SetActive(false);
    EXPECT_EQ(image.RendererAlpha(), 0);
}

TEST(Canvas, AFillShowsItsShareFromWhereItBegins) {
    const struct {
        const char* fill;
        Rect all;  // of the ink lies here
    } cases[] = {
        {R"(fill="Horizontal" fillFrom="Right")", {50, -50, 50, 100}},
        {R"(fill="Vertical")", {-100, -50, 200, 25}},
        {R"(fill="Radial360" fillFrom="Top")", {0, 0, 100, 50}},
        {R"(fill="Radial360" fillFrom="Top" clockwise="false")", {-100, 0, 100, 50}},
    };
    for (const auto& [fill, all] : cases) {
        MeasuredCanvas world(fmt::format(
            R"(<object name="A" rect="center 200 100"><Image type="Filled" fillAmount="0.25" {}/></object>)", fill));
        EXPECT_NEAR(InkOf(world, all), 5000, 1) << fill;
        for (float amount : {0.f, 0.25f, 0.75f, 1.f}) {
            world.Get<Image>("A").SetFillAmount(amount);
            EXPECT_NEAR(InkOf(world), 20000 * amount, 1) << fill;
        }
    }
}

TEST(Canvas, LikeGraphicsShareABatchUnlessSomethingLiesBetweenThem) {
    MeasuredCanvas world(R"(
        <object rect="left 100"><Image/><object rect="fill"><Image sprite="ui/Basic#Star"/></object></object>
        <object name="B" rect="right 100"><Image/><object rect="fill"><Image sprite="ui/Basic#Star"/></object></object>)");
    Canvas& canvas = world.Get<Canvas>("Canvas");
    ASSERT_EQ(canvas.Batches().size(), 2u);

    const auto stars = canvas.Batches()[1].mesh.SharedGeometry();
    world.Get<Image>("B").SetColor(Color::Black());
    EXPECT_EQ(canvas.Batches()[1].mesh.SharedGeometry(), stars);

    world.Get<UIRect>("B").Place("left 100");
    EXPECT_EQ(canvas.Batches().size(), 4u);
}

TEST(Canvas, ASlicedSpriteKeepsItsCornersOnTheScreen) {
    MeasuredCanvas world(R"(<object rect="fill"><Image color="#0000ff"/></object>
                         <object rect="bottom-left 100 100 600 200"><Image sprite="ui/Basic#Chamfer" color="#ff0000"/></object>)",
                         EngineOptions::Display::Offscreen);
    world.Step();
    const std::shared_ptr<Texture> picture = Graphics::Capture();
    const Color32 red{255, 0, 0}, blue{0, 0, 255};
    EXPECT_EQ(picture->Pixel(102, 297), blue);
    EXPECT_EQ(picture->Pixel(116, 297), red);
    EXPECT_EQ(picture->Pixel(102, 102), red);
    EXPECT_EQ(picture->Pixel(697, 102), blue);
}

TEST(Canvas, ARawImageFollowsItsTextureAndItsPartOfIt) {
    MeasuredCanvas world(R"(<object name="A" rect="bottom-left 0 0 400 10"><RawImage/></object>)",
                         EngineOptions::Display::Offscreen);
    RawImage& image = world.Get<RawImage>("A");
    EXPECT_EQ(StripesSeen(world, 5, 100), "wwww.");
    image.SetTexture(Stripes("rgbw"));
    EXPECT_EQ(StripesSeen(world, 5, 100), "rgbw.");
    image.SetUvRect({1, 0, -1, 1});
    EXPECT_EQ(StripesSeen(world, 5, 100), "wbgr.");
    image.SetTexture(Stripes("wwwwrgbr"));
    image.SetUvRect({1, 0, -0.5f, 1});
    EXPECT_EQ(StripesSeen(world, 5, 100), "rbgr.");
    image.SetNativeSize();
    EXPECT_EQ(image.GetRect().Size(), Vec2(4, 1));
}

TEST(Canvas, AnIdleCameraWakesForADialogAndClearsTheDepthForOneThatKeepsIt) {
    TestWorld world({.display = EngineOptions::Display::Offscreen, .width = 100, .height = 50});
    world.Load(R"(
        <object name="World"><Camera clear="Color" layers="Default"/></object>
        <object position="0 0 5"><MeshRenderer mesh="Cube" material="Unlit" color="#ff0000"/></object>
        <object name="Dialogs"><Camera depth="1" clear="Depth" layers="UI"/></object>
        <object name="Dialog" layer="UI" rect="fill" active="false">
          <Canvas mode="Camera" camera="/Dialogs" planeDistance="20"/><Image color="#00ff00"/>
        </object>
        <object name="Last"><Camera enabled="false" depth="2" clear="Nothing" layers="Ignore Raycast"/></object>
        <object layer="Ignore Raycast" position="0 0 9"><MeshRenderer mesh="Cube" material="Unlit" color="#0000ff"/></object>)");
    const auto expectFrame = [&](Color32 middle) {
        world.Step();
        EXPECT_EQ(Graphics::Capture()->Pixel(50, 25), middle);
    };
    expectFrame({255, 0, 0});
    world.Find("Dialog").SetActive(true);
    expectFrame({0, 255, 0});
    world.Find("Dialog").SetActive(false);
    world.Get<Camera>("Last").SetEnabled(true);
    expectFrame({0, 0, 255});
}

TEST(Canvas, WhatIsSeenOnTopIsWhatIsHitOnEveryKindOfCanvas) {
    TestWorld world({.display = EngineOptions::Display::Offscreen, .width = 200, .height = 100});
    world.Load(R"(
        <object name="Eye" tag="MainCamera"><Camera clear="Color"/></object>
        <object name="O" rect="fill"><Canvas sortingOrder="-9"/><Image color="#ff0000"/></object>
        <object name="W" rect="center 400 400" position="0 0 5" rotation="0 30 0" scale="0.01">
          <Canvas mode="World"/><Image color="#00ff00"/>
        </object>
        <object name="C" rect="fill"><Canvas mode="Camera" camera="/Eye" planeDistance="20"/><Image color="#0000ff"/></object>)");
    const auto expectOnTop = [&](const char* hits, Color32 color) {
        world.Step();
        EXPECT_EQ(NamesHitAt({100, 50}), hits);
        EXPECT_EQ(Graphics::Capture()->Pixel(100, 50), color) << hits;
    };
    expectOnTop("OWC", {255, 0, 0});
    world.Find("O").SetActive(false);
    expectOnTop("WC", {0, 255, 0});
    EXPECT_EQ(NamesHitAt({10, 50}), "C");
    world.Get<Canvas>("C").SetSortingOrder(1);
    expectOnTop("CW", {0, 0, 255});
    world.Get<Camera>("Eye").layers = {};
    expectOnTop("", {0, 0, 0});
}
