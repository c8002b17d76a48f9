#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kLimiterRecovery = 0.006f;  // of the way back, each block: about 0.2 s

float HighestSafeGain(const MixBlock& block) {
    float peak = Mixer::kCeiling;
    for (const auto& side : block)
        for (float sample : side) peak = std::max(peak, std::abs(sample));
    return Mixer::kCeiling / peak;
}

}  // namespace

Voice& Mixer::Start(std::shared_ptr<const SoundClip> clip, double clipTime, const Voice::Settings& settings) {
    return m_voices.emplace_back(std::move(clip), clipTime, settings);
}

void Mixer::DropFinished() {
    std::erase_if(m_voices, [](const Voice& voice) { return voice.IsReleased() && voice.HasEnded(); });
}

void Mixer::Mix(std::span<float> samples) {
    for (size_t i = 0; i + 1 < samples.size(); i += 2, ++m_readyUsed) {
        if (m_readyUsed == kMixBlock) MixNextBlock();
        samples[i] = m_ready[0][m_readyUsed];
        samples[i + 1] = m_ready[1][m_readyUsed];
    }
}

void Mixer::Skip(int frames) {
    for (Voice& voice : m_voices)
        if (!voice.HasEnded()) voice.Skip(frames);
    m_ahead = {};  // else it would still sound afterwards
    m_readyUsed = kMixBlock;
}

void Mixer::MixNextBlock() {
    MixBlock next{};
    for (Voice& voice : m_voices)
        if (!voice.HasEnded()) voice.MixInto(next);

    // The gain runs straight between two values that are both safe for the block.
    const float nextLimit = HighestSafeGain(next);
    const float from = m_limiterGain;
    m_limiterGain = std::min({from + (1 - from) * kLimiterRecovery, m_aheadLimit, nextLimit});
    const float step = (m_limiterGain - from) / kMixBlock;
    for (int side = 0; side < 2; ++side)
        for (int i = 0; i < kMixBlock; ++i) m_ready[side][i] = m_ahead[side][i] * (from + step * static_cast<float>(i));

    m_ahead = next;
    m_aheadLimit = nextLimit;
    m_readyUsed = 0;
}
