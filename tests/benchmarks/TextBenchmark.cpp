#include <benchmark/benchmark.h>

#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "game/foundation/text/GameText.h"
#include "tests/support/TestWorld.h"

static void TextLookUp(benchmark::State& state) {
    TestWorld world;
    for (auto _ : state) benchmark::DoNotOptimize(&GameText::Get("STR_TOOLTIP_REWARD_BOOST_REVIVE"));
}
BENCHMARK(TextLookUp);

static void TextFormatAmount(benchmark::State& state) {
    TestWorld world;
    for (auto _ : state)
        benchmark::DoNotOptimize(GameText::GetCurrencyString("STR_SOFT_CURRENCY_X", "<#00B0FF>", 12'500));
}
BENCHMARK(TextFormatAmount);

static void TextLayOutParagraph(benchmark::State& state) {
    TestWorld world;
    std::string text;
    for (int i = 0; i < 10; ++i) text += "Hold the <#ffd820>northern gate</color> until the convoy is through. ";
    TextLayout layout;
    for (auto _ : state) {
        layout.SetText(text, *Font::Default(), {});
        layout.Arrange({0, 0, 600, 400});
    }
}
BENCHMARK(TextLayOutParagraph);

static void TextPaintHanGlyph(benchmark::State& state) {
    TestWorld world;
    const FontFace::Glyph& glyph = Font::Default()->GlyphOf(U'騎', false);
    for (auto _ : state) benchmark::DoNotOptimize(glyph.face->DistanceField(glyph));
}
BENCHMARK(TextPaintHanGlyph);
