/*
 * Renders one layer of sound from a description line: a tone, a noise or struck metal, with unison
 * voices, filters and an envelope. The constructor settles the times and whether the layer loops;
 * Render then makes and mixes the voices, colours the mix, keeps its last period and applies the
 * envelope. In a loop, the pitch, the vibrato and a steady tremolo are fitted to whole cycles so
 * that the end runs into the start. The voices draw from one shared m_chance, so the order of the
 * draws decides what each gets.
 */
#include "tools/synth/Layer.h"

#include <optional>

namespace synth {
namespace {

enum class Shape { Sine, Triangle, Saw, Square, Noise, Rumble, Crackle, Metal };
const std::map<std::string, Shape> kShapes = {
    {"sine", Shape::Sine},   {"triangle", Shape::Triangle}, {"saw", Shape::Saw},         {"square", Shape::Square},
    {"noise", Shape::Noise}, {"rumble", Shape::Rumble},     {"crackle", Shape::Crackle}, {"metal", Shape::Metal},
};

constexpr size_t kControlFrames = 16;     // between two readings of whatever sweeps
constexpr float kSixtyDecibels = 6.908f;  // as a natural logarithm
constexpr float kLongestLayer = 120;      // seconds

// Rounds a jump of a wave off, which would otherwise fold back from above the hearing range as a whistle.
float EdgeCorrection(float phase, float step) {
    // Reaches one step to either side of the jump. Taken from a saw, it brings the 1 just before
    // the jump and the -1 just after it both to 0. Step must be above 0, which the clamp in Cycles
    // ensures.
    if (phase < step) return phase / step * (2 - phase / step) - 1;
    const float before = (phase - 1) / step;
    return before > -1 ? before * (before + 2) + 1 : 0;
}

// Wraps negative values too: -0.25 gives 0.75. Phases stay doubles until here because a growing
// float would lose its fine steps.
float Fraction(double value) { return static_cast<float>(value - std::floor(value)); }
float Sine(double turns) { return std::sin(kTurn * Fraction(turns)); }
float Saw(float phase, float step) { return 2 * phase - 1 - EdgeCorrection(phase, step); }

class Layer {
public:
    Layer(const Line& line, const Strike& strike, size_t loopFrames);
    Wave Render();

private:
    Samples Cycles(float factor) const;
    double WholeInLoop(double hertz) const;
    Samples Tone(float detune);
    Samples Noise();
    Samples Metal(float detune);
    void Colour(Samples& samples) const;
    Samples Envelope() const;
    Sweep SweepOf(const std::string& setting, float fallback) const {
        return m_line.SweepOf(setting, fallback).Over(m_held);
    }
    float TimeAt(size_t frame) const { return SecondsIn(frame % m_period); }

    // Held by reference, so the line must outlive the layer.
    const Line& m_line;
    Shape m_shape;
    float m_pitch;
    Chance m_chance;
    float m_attack, m_hold, m_decay, m_sustain, m_release, m_held;
    bool m_loops;
    size_t m_period;  // frames
    size_t m_frames;  // a loop is made twice over, so that its filters have settled the second time round
};

Layer::Layer(const Line& line, const Strike& strike, size_t loopFrames)
    : m_line(line), m_shape(kShapes.at(line.Keyword())), m_pitch(strike.pitch), m_chance(strike.seed) {
    const auto seconds = [&](const char* setting, float fallback) {
        return line.Number(setting, fallback, 0, kLongestLayer);
    };
    m_attack = seconds("attack", 0.001f);
    m_hold = seconds("hold", 0);
    m_decay = seconds("decay", m_shape == Shape::Metal ? 1 : 0);
    // With a decay the layer dies away unless told otherwise; without one it holds at full level.
    // The loop and the held time below depend on this.
    m_sustain = line.Number("sustain", m_decay > 0 ? 0 : 1, 0, 1);
    m_release = seconds("release", 0.02f);
    m_loops = loopFrames > 0 && m_sustain > 0 && !line.Has("length");
    // A given length wins. Otherwise a loop lasts as long as asked, a sustained layer as long as
    // the strike, and any other just its attack, hold and decay.
    m_held = seconds("length", m_loops         ? SecondsIn(loopFrames)
                               : m_sustain > 0 ? strike.held
                                               : m_attack + m_hold + m_decay);
    if (m_held <= 0) line.Fail("a layer needs a decay or a length");
    m_period = m_loops ? loopFrames : FramesIn(m_held + m_release) + 1;
    m_frames = m_loops ? 2 * m_period : m_period;
}

Wave Layer::Render() {
    const int voices = static_cast<int>(m_line.Number("unison", 1, 1, 16));
    const float detune = m_line.Number("detune", 12) / 1200;  // octaves
    const float spread = m_line.Number("spread", 0.7f, 0, 1);
    const bool noisy = m_shape == Shape::Noise || m_shape == Shape::Rumble || m_shape == Shape::Crackle;

    Wave wave;
    for (int voice = 0; voice < voices; ++voice) {
        const float place = voices == 1 ? 0 : 2.f * static_cast<float>(voice) / static_cast<float>(voices - 1) - 1;
        const float factor = std::exp2(place * detune);
        const Samples samples = noisy ? Noise() : m_shape == Shape::Metal ? Metal(factor) : Tone(factor);
        // Unrelated voices add up in power, not in amplitude, so four of them are taken at half
        // level each. With three voices the places are -1, 0 and 1, which set both the detuning
        // and the side.
        wave.Add({{samples, samples}}, 0, 1 / std::sqrt(static_cast<float>(voices)), place * spread);
    }

    const Samples envelope = Envelope();
    for (size_t side = 0; side < (voices == 1 ? 1 : 2); ++side) {
        Samples& samples = wave.sides[side];
        Colour(samples);
        // Cut only after colouring, so that a loop's first pass has gone through the filters; a
        // one-shot loses nothing here.
        samples.erase(samples.begin(), samples.end() - static_cast<ptrdiff_t>(m_period));
        for (size_t i = 0; i < m_period; ++i) samples[i] *= envelope[i];
    }
    if (voices == 1) wave.sides[1] = wave.sides[0];
    wave.loops = m_loops;
    return wave;
}

// In a loop of 2 s, 5.6 Hz would make 11.2 cycles and is turned into 11, or 5.5 Hz. A rate of 0
// stays 0, while anything slower than one cycle a loop gets one.
double Layer::WholeInLoop(double hertz) const {
    return m_loops && hertz > 0 ? std::max(std::round(hertz * m_held), 1.0) * kRate / static_cast<double>(m_period)
                                : hertz;
}

// The part of a cycle that passes in each frame. In a loop they add up to a whole number.
Samples Layer::Cycles(float factor) const {
    const Sweep pitch = SweepOf("pitch", 1);
    const Sweep depth = SweepOf("vibrato", 0);  // cents
    const double rate = WholeInLoop(m_line.Number("vibratoRate", 5.5f, 0));
    Samples cycles(m_period);
    double sum = 0;
    for (size_t i = 0; i < m_period; i += kControlFrames) {
        const float time = TimeAt(i);
        const float hertz = m_pitch * factor * pitch.At(time) * std::exp2(depth.At(time) / 1200 * Sine(rate * time));
        for (size_t j = i; j < std::min(i + kControlFrames, m_period); ++j)
            sum += cycles[j] = std::clamp(hertz / kRate, 1e-7f, 0.5f);
    }
    // Each step is scaled a little: a sum of 439.7 is stretched to 440, so the phase is back where
    // it began after each period.
    if (m_loops)
        for (float& cycle : cycles) cycle = static_cast<float>(cycle * std::max(std::round(sum), 1.0) / sum);
    return cycles;
}

Samples Layer::Tone(float detune) {
    const Samples cycles = Cycles(detune);
    const float width = m_shape == Shape::Square ? m_line.Number("width", 0.5f, 0.01f, 0.99f) : 0;
    const Sweep depth = SweepOf("fm", 0);  // radians
    double ratio = m_line.Number("fmRatio", 1, 0);
    double total = 0;
    for (float cycle : cycles) total += cycle;
    // The modulator must close as well: 100 cycles with a ratio of 1.414 give it 141 cycles, a
    // ratio of 1.41.
    if (m_loops) ratio = std::round(ratio * total) / total;

    Samples samples(m_frames);
    // Detuned voices start at random phases, so that they do not all begin in step.
    double turns = detune == 1 ? 0 : m_chance.Signed();
    float bend = 0;
    for (size_t i = 0; i < m_frames; ++i) {
        if (i % kControlFrames == 0) bend = depth.At(TimeAt(i)) / kTurn;
        const float step = cycles[i % m_period];
        const float phase = Fraction(bend == 0 ? turns : turns + bend * Sine(turns * ratio));
        // A square is the difference of two saws, which has no constant offset at any width: a
        // width of 0.25 gives 1.5 for a quarter of the cycle and -0.5 for the rest.
        samples[i] = m_shape == Shape::Sine       ? Sine(phase)
                     : m_shape == Shape::Triangle ? 1 - 4 * std::abs(Fraction(phase + 0.25) - 0.5f)
                     : m_shape == Shape::Saw      ? Saw(phase, step)
                                                  : Saw(phase, step) - Saw(Fraction(phase + width), step);
        turns += step;
    }
    return samples;
}

Samples Layer::Noise() {
    constexpr float kRumbleLeak = 0.99f, kRumbleGain = 0.12f;  // falls by 6 dB an octave from 75 Hz
    constexpr float kCrackleFall = 0.985f;                     // a pop lasts some 2 ms
    const Sweep density = m_shape == Shape::Crackle ? SweepOf("density", 60) : Sweep(0);  // pops a second
    const Chance start(m_chance.Bits());
    Chance chance = start;
    Samples samples(m_frames);
    float state = 0;
    for (size_t i = 0; i < m_frames; ++i) {
        // A loop's second pass repeats the same random numbers, so the part that is kept follows
        // on from itself.
        if (i == m_period) chance = start;
        samples[i] = chance.Signed();
        if (m_shape == Shape::Rumble) samples[i] = state = state * kRumbleLeak + samples[i] * kRumbleGain;
        if (m_shape != Shape::Crackle) continue;
        const float size = chance.Signed();
        const bool pops = std::abs(chance.Signed()) < density.At(TimeAt(i)) / kRate;
        // A new pop takes over only when it is louder than what is left of the last. The floor
        // keeps the state off denormal floats.
        state = std::max(state * kCrackleFall, pops ? 2 * size * size : 1e-9f);
        samples[i] *= state;
    }
    return samples;
}

// The ringing of something struck: partials that are no multiples of each other, the higher dying sooner.
Samples Layer::Metal(float detune) {
    const std::vector<float> partials =
        m_line.Numbers("partials", {1, 1.59f, 2.14f, 2.76f, 3.61f, 4.53f, 5.4f, 6.92f, 8.93f});
    const float brightness = m_line.Number("brightness", 0.5f, 0, 2);
    const float scatter = m_line.Number("scatter", 0.02f, 0, 0.5f);
    const Samples cycles = Cycles(detune);
    Samples samples(m_frames);
    for (size_t n = 0; n < partials.size(); ++n) {
        const float ratio = partials[n] * (1 + (n == 0 ? 0 : scatter * m_chance.Signed()));
        // This comes on top of the envelope's decay: without sustain, a partial at ratio 4 fades
        // twice as fast as the first. The inner max keeps ratios below 1 from growing.
        const float fall =
            std::exp(-kSixtyDecibels * std::max(std::sqrt(ratio) - 1, 0.f) / std::max(m_decay, 0.01f) / kRate);
        float level = std::pow(ratio, brightness - 1) * (n % 2 ? -0.5f : 0.5f);
        double turns = 0;
        for (size_t i = 0; i < m_frames && std::abs(level) > 1e-4f; ++i, level *= fall) {
            const float step = cycles[i % m_period] * ratio;
            // A partial too near half the sample rate is left silent rather than folded back, but
            // its phase goes on in case the pitch comes down.
            if (step < 0.45f) samples[i] += level * Sine(turns);
            turns += step;
        }
    }
    return samples;
}

void Layer::Colour(Samples& samples) const {
    if (const float drive = m_line.Number("drive", 0, 0.01f); drive > 0)
        for (float& sample : samples) sample = std::tanh(sample * drive) / std::tanh(drive);

    using enum Filter::Kind;
    // The filters run one after another in this order, whatever the order on the line.
    for (const auto& [setting, kind] :
         {std::pair{"lowpass", LowPass}, {"highpass", HighPass}, {"bandpass", BandPass}}) {
        if (!m_line.Has(setting)) continue;
        const Sweep hertz = SweepOf(setting, 0);
        const float resonance = m_line.Number("q", Filter::kFlat, 0.1f, 100);
        Filter filter(kind);
        for (size_t i = 0; i < samples.size(); ++i) {
            if (i % kControlFrames == 0) filter.Tune(hertz.At(TimeAt(i)), resonance);
            samples[i] = filter(samples[i]);
        }
    }
}

Samples Layer::Envelope() const {
    const Sweep level = SweepOf("level", 1);
    const float tremolo = m_line.Number("tremolo", 0, 0, 1);
    const Sweep rate = SweepOf("tremoloRate", 8);
    const float fall = m_decay > 0 ? std::exp(-kSixtyDecibels / m_decay / kRate) : 1;

    Samples envelope(m_period);
    float decaying = 1;
    double turns = 0;
    for (size_t i = 0; i < m_period; ++i) {
        const float time = SecondsIn(i);
        envelope[i] = level.At(time);
        if (tremolo > 0) {
            // Starts at full level and dips to 1 - tremolo.
            envelope[i] *= 1 - tremolo * (0.5f + 0.5f * Sine(turns - 0.25));
            turns += WholeInLoop(rate.At(time)) / kRate;
        }
        // In a loop, attack, decay and release would be heard at every repeat.
        if (m_loops) continue;
        if (time > m_attack + m_hold && decaying > 1e-6f) decaying *= fall;
        const float rising = time < m_attack ? time / m_attack : 1;
        const float ending = time > m_held ? std::max(1 - (time - m_held) / m_release, 0.f) : 1;
        // A sustain of 0.25 and a `decaying` of 0.5 give 0.625. Half-way through the release the
        // square leaves 0.25.
        envelope[i] *= rising * std::lerp(m_sustain, 1.f, decaying) * ending * ending;
    }
    return envelope;
}

}  // namespace

// Ask this before RenderLayer, whose lookup of the shape throws for any other keyword.
bool IsLayer(const Line& line) { return kShapes.contains(line.Keyword()); }

Wave RenderLayer(const Line& line, const Strike& strike, size_t loopFrames) {
    return Layer(line, strike, loopFrames).Render();
}

}  // namespace synth
