#pragma once

#include <list>
#include <memory>
#include <span>

#include "engine/audio/Voice.h"
#include "engine/core/Recycled.h"

// Adds voices up, and turns the sum down just before it would clip. It knows nothing of scenes or threads.
class Mixer {
public:
    static constexpr float kCeiling = 0.98f;

    // The voice stays, ended or not, until it has been released.
    Voice& Start(std::shared_ptr<const SoundClip> clip, double clipTime, const Voice::Settings& settings);
    void DropFinished();

    void Mix(std::span<float> samples);  // left and right by turns
    void Skip(int frames);

private:
    void MixNextBlock();

    std::list<Voice, RecyclingAllocator<Voice>> m_voices;
    MixBlock m_ahead{};  // held back for a block, so that the limiter sees a peak coming
    float m_aheadLimit = 1;
    float m_limiterGain = 1;
    MixBlock m_ready{};
    int m_readyUsed = kMixBlock;  // frames
};
