/*
 * Reshapes a wave in place: reverb, echo, drive or a filter, chosen by a line's keyword, and a
 * limiter that is called on its own. Effects with memory hand Run a function from input frame to
 * output frame, and Run lengthens a one-shot or warms up a loop. Their delays and filters live for
 * one call only. ApplyEffect checks for unread settings last, once the effect has read its own.
 */
#include "tools/synth/Effects.h"

namespace synth {
namespace {

using Frame = std::array<float, 2>;

// Added to each input so that fading feedback does not sink into denormal floats, which many
// processors handle slowly.
constexpr float kAgainstDenormals = 1e-15f;

// Runs every frame through a process that remembers `tail` seconds. A loop is first played into it for that long; any
// other wave grows by it.
template <class Process>
void Run(Wave& wave, float tail, Process process) {
    auto& [left, right] = wave.sides;
    if (!wave.loops) wave.Resize(wave.Frames() + FramesIn(tail));
    // The output of these frames is dropped. With 100 frames and a tail of 250 this begins at
    // frame 50, runs to the end, goes round twice more and stops at frame 99, right before frame
    // 0.
    for (size_t back = wave.loops ? FramesIn(tail) : 0; back > 0; --back) {
        const size_t i = wave.Frames() - 1 - (back - 1) % wave.Frames();
        process(Frame{left[i] + kAgainstDenormals, right[i] + kAgainstDenormals});
    }
    for (size_t i = 0; i < wave.Frames(); ++i) {
        const Frame result = process(Frame{left[i] + kAgainstDenormals, right[i] + kAgainstDenormals});
        left[i] = result[0];
        right[i] = result[1];
    }
}

class Delay {
public:
    explicit Delay(size_t frames) : m_samples(std::max<size_t>(frames, 1)) {}

    float Seconds() const { return SecondsIn(m_samples.size()); }
    // The slot at m_place holds the oldest sample and is the next to be overwritten, so read it
    // before Push.
    float Oldest() const { return m_samples[m_place]; }
    void Push(float sample) {
        m_samples[m_place] = sample;
        if (++m_place == m_samples.size()) m_place = 0;
    }
    // Smears a sound in time and leaves its colour alone.
    float Diffuse(float input) {
        constexpr float kFeedback = 0.62f;
        const float fed = input + kFeedback * Oldest();
        // An all-pass: it amounts to -0.62 of the input plus 0.6156 of the oldest sample. Both
        // lines must use the same feedback.
        const float output = Oldest() - kFeedback * fed;
        Push(fed);
        return output;
    }

private:
    Samples m_samples;
    size_t m_place = 0;
};

// Eight delays of unrelated lengths, each feeding all the others.
void Reverb(const Line& line, Wave& wave) {
    const float mix = line.Number("mix", 0.25f, 0, 10);
    const float time = line.Number("time", 1.5f, 0.05f, 20);
    const float size = line.Number("size", 1, 0.05f, 4);
    const float brightness = 1 - std::exp(-kTurn * line.Number("damp", 4500, 100, 20000) / kRate);

    struct Wall {
        Delay delay;
        float keep;
        float dulled = 0;
    };
    std::vector<Wall> walls;
    for (float frames : {1433.f, 1601.f, 1867.f, 2053.f, 2399.f, 2687.f, 3119.f, 3571.f}) {
        const Delay delay(static_cast<size_t>(frames * size));
        // The loss per pass that adds up to 60 dB after `time` seconds: 0.05 s of delay and a time
        // of 1.5 s lose 2 dB in each of 30 passes.
        walls.push_back({delay, FromDecibels(-60 * delay.Seconds() / time)});
    }
    std::array diffusers = {Delay(229), Delay(173), Delay(613), Delay(449)};
    Filter keepBassDry(Filter::Kind::HighPass);
    keepBassDry.Tune(110);

    Run(wave, time, [&](Frame frame) {
        float input = keepBassDry(frame[0] + frame[1]) / 4;
        for (Delay& diffuser : diffusers) input = diffuser.Diffuse(input);
        float sum = 0;
        for (Wall& wall : walls) sum += wall.dulled += brightness * (wall.delay.Oldest() * wall.keep - wall.dulled);
        for (size_t i = 0; i < walls.size(); ++i) {
            frame[i % 2] += mix * (i & 2 ? -1 : 1) * walls[i].dulled;
            // Taking off a quarter of the sum, 2 / 8 for eight walls, mixes the signals without
            // changing their energy, so only `keep` and the damping make them die. Another number
            // of walls needs another divisor.
            walls[i].delay.Push((i % 3 ? input : -input) + walls[(i + 3) % walls.size()].dulled - sum / 4);
        }
        return frame;
    });
}

// From side to side, duller each time.
void Echo(const Line& line, Wave& wave, float beat) {
    const float mix = line.Number("mix", 0.3f, 0, 10);
    const float time = line.Number("time", 0.25f, 0.001f, 8) * beat;
    const float feedback = line.Number("feedback", 0.35f, 0.01f, 0.9f);
    Filter dull(Filter::Kind::LowPass);
    dull.Tune(line.Number("damp", 3000, 100, 20000));
    Delay left(FramesIn(time)), right(FramesIn(time));

    // Long enough for the echoes to fall by 60 dB: a feedback of 0.1 loses 20 dB an echo, which
    // gives 1 + 3 delays.
    Run(wave, time * (1 - 60 / ToDecibels(feedback)), [&](Frame frame) {
        const Frame heard = {left.Oldest(), right.Oldest()};
        left.Push(dull((frame[0] + frame[1]) / 2 + feedback * heard[1]));
        right.Push(feedback * heard[0]);
        return Frame{frame[0] + mix * heard[0], frame[1] + mix * heard[1]};
    });
}

// Against the wave's own peak, so that the amount means the same whatever came before.
void Drive(const Line& line, Wave& wave) {
    const float amount = line.Number("amount", 2, 0.01f, 100);
    const float peak = std::max(wave.Peak(), 1e-6f);
    // A sample at the peak stays there while quiet ones grow, by about 2.07 times for an amount of
    // 2.
    for (Samples& side : wave.sides)
        for (float& sample : side) sample = peak * std::tanh(amount * sample / peak) / std::tanh(amount);
}

}  // namespace

void ApplyFilter(Wave& wave, Filter::Kind kind, float hertz, float resonance) {
    constexpr float kRinging = 0.25f;  // seconds
    Filter left(kind);
    left.Tune(hertz, resonance);
    Filter right = left;
    Run(wave, kRinging, [&](Frame frame) { return Frame{left(frame[0]), right(frame[1])}; });
}

bool ApplyEffect(const Line& line, Wave& wave, float beat) {
    using enum Filter::Kind;
    static const std::map<std::string, Filter::Kind> kFilters = {
        {"lowpass", LowPass}, {"highpass", HighPass}, {"bandpass", BandPass}};

    if (line.Keyword() == "reverb") {
        Reverb(line, wave);
    } else if (line.Keyword() == "echo") {
        Echo(line, wave, beat);
    } else if (line.Keyword() == "drive") {
        Drive(line, wave);
    } else if (const auto filter = kFilters.find(line.Keyword()); filter != kFilters.end()) {
        ApplyFilter(wave, filter->second, line.ToNumber(line.Name()), line.Number("q", Filter::kFlat, 0.1f, 100));
    } else {
        return false;
    }
    line.FailOnUnreadSettings();
    return true;
}

void Limit(Wave& wave, float ceiling) {
    constexpr float kRecovery = 1 / (0.06f * kRate), kForesight = 1 / (0.003f * kRate);  // of the way, each frame
    const size_t frames = wave.Frames();
    Samples gains(frames);
    for (size_t i = 0; i < frames; ++i)
        gains[i] = ceiling / std::max({ceiling, std::abs(wave.sides[0][i]), std::abs(wave.sides[1][i])});

    float after = 1, before = 1;
    for (int round = 0; round < (wave.loops ? 2 : 1); ++round) {
        // Gains are only ever lowered here, so the ceiling still holds. Going forward, a gain of
        // 0.5 is back at about 0.82 after 0.06 s; going backward, the same curve takes 3 ms. A
        // loop's second round starts from the values at the far end, which joins the gains across
        // the seam.
        for (size_t i = 0; i < frames; ++i) after = gains[i] = std::min(gains[i], after + (1 - after) * kRecovery);
        for (size_t i = frames; i-- > 0;) before = gains[i] = std::min(gains[i], before + (1 - before) * kForesight);
    }
    for (Samples& side : wave.sides)
        for (size_t i = 0; i < frames; ++i) side[i] *= gains[i];
}

}  // namespace synth
