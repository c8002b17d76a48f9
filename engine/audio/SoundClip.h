#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/assets/Asset.h"

class VorbisReader;
struct AssetFile;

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

private:
    friend class SoundReader;

    bool IsPlayable() const;

    std::string m_bytes;  // the samples, or the whole compressed file
    bool m_compressed = false;
    int64_t m_frames = 0;
    int m_channels = 1;
    int m_rate = 1;
};

// Hands out a clip's samples in order, and must not outlive it. Each voice has its own, which for a ".wav" file needs
// no memory from the heap.
class SoundReader {
public:
    explicit SoundReader(const SoundClip& clip);
    ~SoundReader();

    void Seek(int64_t frame);
    // Up to `frames` frames, channels side by side. Gives how many; 0 at the end.
    int Read(float* samples, int frames);

private:
    const SoundClip& m_clip;
    int64_t m_frame = 0;                     // of plain samples
    std::unique_ptr<VorbisReader> m_vorbis;  // for compressed ones
};
