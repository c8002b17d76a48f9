/*
 * Measures what a canvas of a thousand images costs to bring up to date after a small change. One
 * template builds the list, plays a frame to settle it, then alternates an edit with an update of
 * all canvases. The three benchmarks differ in the edit they pass in: none, a colour or a size.
 */
#include <benchmark/benchmark.h>

#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/SceneObject.h"

namespace {

// A list of 40 rows, each with 25 images. `change` gets one of them before each round.
template <class Change>
void LayOutAndBatch(benchmark::State& state, Change change) {
    Engine engine;
    SceneObject& root = SceneObject::Create("Canvas");
    Canvas& canvas = root.Add<Canvas>();
    root.Add<VerticalLayout>().SetSizing(Axis::Vertical, LineLayout::Sizing::Wish);
    for (int row = 0; row < 40; ++row) {
        SceneObject& line = UIRect::Create("Row", root, "center 1800 24").Object();
        line.Add<HorizontalLayout>();
        for (int cell = 0; cell < 25; ++cell)
            UIRect::Create("Cell", line, "center 64 24")
                .Object()
                .Add<Image>()
                .SetSprite(Assets::Load<Sprite>("ui/Basic#Star"));
    }
    // Plays the first frame ahead of the loop, so the work for newly made rows is not timed.
    engine.Step();

    // Children count from 0, so this is the 21st row and the 13th of its 25 cells, near the
    // middle.
    Image& image = *root.Child(20).Child(12).Get<Image>();
    bool odd = false;
    for (auto _ : state) {
        // `odd` flips in every round, so each edit sets a value that differs from the one before
        // it, as with alpha 0.5, 1, 0.5.
        change(image, odd = !odd);
        Canvases::Update();
        benchmark::DoNotOptimize(&canvas.Batches());
    }
}

void ThousandElementsNoneChanged(benchmark::State& state) {
    LayOutAndBatch(state, [](Image&, bool) {});
}
void ThousandElementsOneRecoloured(benchmark::State& state) {
    LayOutAndBatch(state, [](Image& image, bool odd) { image.SetAlpha(odd ? 0.5f : 1); });
}
void ThousandElementsOneResized(benchmark::State& state) {
    LayOutAndBatch(state, [](Image& image, bool odd) { image.GetRect().SetSizeDelta({odd ? 60 : 64, 24}); });
}

}  // namespace

BENCHMARK(ThousandElementsNoneChanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(ThousandElementsOneRecoloured)->Unit(benchmark::kMicrosecond);
BENCHMARK(ThousandElementsOneResized)->Unit(benchmark::kMicrosecond);
