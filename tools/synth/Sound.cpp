/*
 * Turns blocks of the description into waves. RenderBlock takes a block's lines in order: an
 * effect works on the sum so far, and any other line is rendered and added by AddPart, which comes
 * back to RenderBlock when the line plays another block. Randomness is handed down as seeds that
 * start from the sound's name, so one sound does not change when another is added. RenderVariant
 * then brings the result to its channels, its end and its peak.
 */
#include "tools/synth/Sound.h"

#include "tools/synth/Effects.h"

namespace synth {
namespace {

constexpr int kDeepestNesting = 8;
constexpr float kLongestSound = 120;  // seconds
constexpr float kLowestHeard = 24;    // hertz
constexpr float kQuietest = -60;      // decibels below the peak
constexpr float kEndFade = 0.01f;     // seconds

uint32_t SeedOf(const std::string& name) {
    uint32_t seed = 0;
    // The cast gives bytes above 127 the same value whether char is signed or not, and the sum may
    // wrap around.
    for (char c : name) seed = seed * 31 + static_cast<unsigned char>(c);
    return seed;
}

Wave RenderPart(const Description& description, const Line& line, Strike strike, size_t loopFrames, int depth) {
    if (IsLayer(line)) return RenderLayer(line, strike, loopFrames);
    if (line.Keyword() != "play") line.Fail("no such layer or effect: " + line.Keyword());
    // Ends the recursion of blocks that play each other in a circle. A play line at depth 8 still
    // works, one at depth 9 fails.
    if (depth > kDeepestNesting) line.Fail(line.Name() + " plays itself");
    strike.pitch *= line.Number("pitch", 1, 0);
    // A length replaces the one handed down, while a pitch multiplies it.
    strike.held = line.Number("length", strike.held, 0, kLongestSound);
    return RenderBlock(description, description.Named(line.Name(), line), strike, depth + 1);
}

// One line of a block, as often as it is repeated.
void AddPart(const Description& description, const Line& line, const Strike& strike, int depth, Wave& wave) {
    Chance chance(strike.seed);
    const int repeats = static_cast<int>(line.Number("repeat", 1, 1, 2000));
    const Sweep every = line.SweepOf("every", 0.1f).Over(1);
    const Sweep gain = line.SweepOf("gain", 1).Over(1);
    const Sweep pan = line.SweepOf("pan", 0).Over(1);
    const Sweep transpose = line.SweepOf("transpose", 0).Over(1);
    const float jitter = line.Number("jitter", 0, 0, kLongestSound);
    const float vary = line.Number("vary", 0, 0, 0.9f);

    double at = line.Number("at", 0, 0, kLongestSound);
    for (int i = 0; i < repeats; ++i) {
        // Five repeats give 0, 0.25, 0.5, 0.75 and 1. The max keeps a single one from dividing 0
        // by 0.
        const float progress = static_cast<float>(i) / static_cast<float>(std::max(repeats - 1, 1));
        // Each repeat draws four numbers in a fixed order, even where vary or jitter is 0, so
        // turning one of them on does not shift the others.
        const float pitch = strike.pitch * std::exp2(transpose.At(progress) / 12) * (1 + vary * chance.Signed());
        const Wave part =
            RenderPart(description, line, {pitch, strike.held, chance.Bits()}, wave.loops ? wave.Frames() : 0, depth);
        // The jitter stays out of "at", so it does not add up over the repeats. A start before 0
        // becomes 0.
        const size_t start = FramesIn(at + jitter * chance.Signed());
        wave.Add(part, start, gain.At(progress) * (1 + vary * chance.Signed()), pan.At(progress));
        at += every.At(progress);
    }
    line.FailOnUnreadSettings();
}

FinishedSound RenderVariant(const Description& description, const Block& block, const std::string& name) {
    const Line& head = block.head;
    Chance chance(SeedOf(name));
    const float pitch = 1 + head.Number("vary", 0, 0, 0.9f) * chance.Signed();
    FinishedSound sound{name, RenderBlock(description, block, {pitch, 0, chance.Bits()}),
                        head.Number("channels", 1, 1, 2) == 2, head.Number("stream", 0, 0, 1) == 1};
    Wave& wave = sound.wave;
    // Mixed down before the peak is measured, as two sides can partly cancel out.
    for (size_t i = 0; i < wave.Frames() && !sound.stereo; ++i)
        wave.sides[0][i] = wave.sides[1][i] = (wave.sides[0][i] + wave.sides[1][i]) / 2;
    Tidy(wave);
    // Written as a negation so that a loudness that is not a number fails too.
    if (!(wave.Loudness() > 0 && std::isfinite(wave.Loudness()))) head.Fail(name + " is silent");
    wave.Scale(FromDecibels(head.Number("peak", -3, -60, 0)) / wave.Peak());
    head.FailOnUnreadSettings();
    return sound;
}

}  // namespace

Wave RenderBlock(const Description& description, const Block& block, const Strike& strike, int depth) {
    const size_t loopFrames = FramesIn(block.head.Number("loop", 0, 0.01f, kLongestSound));
    const float held = block.head.Number("length", strike.held, 0, kLongestSound);
    Wave wave = loopFrames > 0 ? Wave::Loop(loopFrames) : Wave();
    Chance chance(strike.seed);
    for (const Line& line : block.body)
        if (!ApplyEffect(line, wave)) AddPart(description, line, {strike.pitch, held, chance.Bits()}, depth, wave);
    return wave;
}

void Tidy(Wave& wave) {
    ApplyFilter(wave, Filter::Kind::HighPass, kLowestHeard);
    if (wave.loops) return;

    // A thousandth of the peak. In a silent wave this is 0, nothing lies below it, and no frame is
    // cut.
    const float quiet = wave.Peak() * FromDecibels(kQuietest);
    size_t end = wave.Frames();
    while (end > 0 && std::abs(wave.sides[0][end - 1]) < quiet && std::abs(wave.sides[1][end - 1]) < quiet) --end;
    const size_t fade = FramesIn(kEndFade);
    // The fade lies behind the last audible frame, in the quiet tail or in new zeros, and its last
    // frame is exactly 0.
    wave.Resize(end + fade);
    for (Samples& side : wave.sides)
        for (size_t i = 1; i <= fade; ++i) side[end + i - 1] *= static_cast<float>(fade - i) / static_cast<float>(fade);
}

std::vector<FinishedSound> RenderSounds(const Description& description) {
    std::vector<FinishedSound> sounds;
    for (const Block* block : description.All("sound")) {
        const std::string& name = block->head.Name();
        const Block& only = description.Named(name, block->head);
        const int variants = static_cast<int>(only.head.Number("variants", 0, 2, 32));
        if (variants == 0) sounds.push_back(RenderVariant(description, only, name));
        for (int i = 1; i <= variants; ++i)
            sounds.push_back(RenderVariant(description, only, name + std::to_string(i)));
    }
    return sounds;
}

}  // namespace synth
