#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/assets/Asset.h"

struct AssetFile;

// Hands out a clip's samples in order. Each voice has its own.
class SoundReader {
public:
    virtual ~SoundReader() = default;

    virtual void Seek(int64_t frame) = 0;
    // Up to `frames` frames, channels side by side. Gives how many; 0 at the end.
    virtual int Read(float* samples, int frames) = 0;
};

// A sound of one or two channels: a ".wav" file of 16 bits, or an ".ogg" file, which is decoded while it plays.
class SoundClip final : public Asset {
public:
    using AssetKind = SoundClip;

    static std::shared_ptr<SoundClip> FromSamples(std::span<const float> samples, int channels, int rate);
    static std::shared_ptr<SoundClip> LoadWav(const AssetFile& file);
    static std::shared_ptr<SoundClip> LoadOgg(const AssetFile& file);

    float Length() const { return static_cast<float>(m_frames) / static_cast<float>(m_rate); }  // seconds
    int64_t Frames() const { return m_frames; }
    int Channels() const { return m_channels; }
    int Rate() const { return m_rate; }  // frames per second

    std::unique_ptr<SoundReader> Open() const;  // must not outlive the clip

private:
    bool IsPlayable() const;

    std::string m_bytes;  // the samples, or the whole compressed file
    bool m_compressed = false;
    int64_t m_frames = 0;
    int m_channels = 1;
    int m_rate = 1;
};
