#include "engine/audio/SoundClip.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"

namespace {

static_assert(std::endian::native == std::endian::little, "wav files are read as they stand");

constexpr float kFullScale = 32768;
constexpr int kHighestRate = 96000;

template <class T>
T NumberAt(std::string_view bytes, size_t offset) {
    T number;
    std::memcpy(&number, bytes.data() + offset, sizeof number);
    return number;
}

// Empty when there is none. A chunk that is cut short gives what is there.
std::string_view WavChunk(std::string_view file, std::string_view name) {
    constexpr size_t kFileHeader = 12, kChunkHeader = 8;
    if (file.size() < kFileHeader || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") return {};
    for (size_t at = kFileHeader; at + kChunkHeader <= file.size();) {
        const size_t size = NumberAt<uint32_t>(file, at + 4);
        if (file.substr(at, 4) == name) return file.substr(at + kChunkHeader, size);
        at += kChunkHeader + size + size % 2;
    }
    return {};
}

std::shared_ptr<SoundClip> RefuseSound(const AssetFile& file, std::string_view expected) {
    Log::Error(file.fileName + ": not " + std::string(expected) + " with one or two channels");
    return nullptr;
}

}  // namespace

class VorbisReader {
public:
    explicit VorbisReader(std::string_view bytes) : m_bytes(bytes) {
        m_open = ov_open_callbacks(this, &m_file, nullptr, 0, {&ReadBytes, &SeekByte, nullptr, &TellByte}) == 0;
    }
    ~VorbisReader() {
        if (m_open) ov_clear(&m_file);
    }

    // Streams that are chained may change their form on the way.
    bool IsUsable() { return m_open && ov_streams(&m_file) == 1; }
    const vorbis_info& Info() { return *ov_info(&m_file, 0); }
    int64_t Frames() { return ov_pcm_total(&m_file, 0); }

    void Seek(int64_t frame) { ov_pcm_seek(&m_file, frame); }

    int Read(float* samples, int frames) {
        float** planes = nullptr;
        const long count = ov_read_float(&m_file, &planes, frames, nullptr);
        const int channels = Info().channels;
        for (long i = 0; i < count; ++i)
            for (int channel = 0; channel < channels; ++channel) *samples++ = planes[channel][i];
        return static_cast<int>(std::max(count, 0L));
    }

private:
    static size_t ReadBytes(void* into, size_t size, size_t count, void* reader) {
        auto& self = *static_cast<VorbisReader*>(reader);
        const size_t copied = self.m_bytes.copy(static_cast<char*>(into), size * count, self.m_offset);
        self.m_offset += copied;
        return copied / size;
    }
    static int SeekByte(void* reader, ogg_int64_t offset, int from) {
        auto& self = *static_cast<VorbisReader*>(reader);
        const size_t target = offset + (from == SEEK_CUR ? self.m_offset : from == SEEK_END ? self.m_bytes.size() : 0);
        if (target > self.m_bytes.size()) return -1;
        self.m_offset = target;
        return 0;
    }
    static long TellByte(void* reader) { return static_cast<long>(static_cast<VorbisReader*>(reader)->m_offset); }

    std::string_view m_bytes;
    size_t m_offset = 0;
    OggVorbis_File m_file{};
    bool m_open = false;
};

std::shared_ptr<SoundClip> SoundClip::FromSamples(std::span<const float> samples, int channels, int rate) {
    auto clip = std::make_shared<SoundClip>();
    for (float sample : samples) {
        const int number = Math::RoundToInt(Math::Clamp(sample * kFullScale, -kFullScale, kFullScale - 1));
        clip->m_bytes += {static_cast<char>(number), static_cast<char>(number >> 8)};
    }
    clip->m_frames = std::ssize(samples) / channels;
    clip->m_channels = channels;
    clip->m_rate = rate;
    assert(clip->IsPlayable());
    return clip;
}

std::shared_ptr<SoundClip> SoundClip::LoadWav(const AssetFile& file) {
    const std::optional<std::string> bytes = file.ReadBytes();
    if (!bytes) return nullptr;

    constexpr uint16_t kPlainSamples = 1;
    const std::string_view format = WavChunk(*bytes, "fmt ");
    auto clip = std::make_shared<SoundClip>();
    if (format.size() >= 16 && NumberAt<uint16_t>(format, 0) == kPlainSamples && NumberAt<uint16_t>(format, 14) == 16) {
        clip->m_channels = NumberAt<uint16_t>(format, 2);
        clip->m_rate = NumberAt<int32_t>(format, 4);
        clip->m_bytes = WavChunk(*bytes, "data");
        clip->m_frames = std::ssize(clip->m_bytes) / 2 / std::max(clip->m_channels, 1);
    }
    return clip->IsPlayable() ? clip : RefuseSound(file, "a 16-bit wav file");
}

std::shared_ptr<SoundClip> SoundClip::LoadOgg(const AssetFile& file) {
    std::optional<std::string> bytes = file.ReadBytes();
    if (!bytes) return nullptr;

    auto clip = std::make_shared<SoundClip>();
    clip->m_bytes = std::move(*bytes);
    clip->m_compressed = true;
    if (VorbisReader reader(clip->m_bytes); reader.IsUsable()) {
        clip->m_channels = reader.Info().channels;
        clip->m_rate = static_cast<int>(reader.Info().rate);
        clip->m_frames = reader.Frames();
    }
    return clip->IsPlayable() ? clip : RefuseSound(file, "an Ogg Vorbis file");
}

bool SoundClip::IsPlayable() const {
    return m_frames > 0 && (m_channels == 1 || m_channels == 2) && m_rate > 0 && m_rate <= kHighestRate;
}

SoundReader::SoundReader(const SoundClip& clip) : m_clip(clip) {
    if (clip.m_compressed) m_vorbis = std::make_unique<VorbisReader>(clip.m_bytes);
}

SoundReader::~SoundReader() = default;

void SoundReader::Seek(int64_t frame) {
    if (m_vorbis) return m_vorbis->Seek(frame);
    m_frame = std::clamp<int64_t>(frame, 0, m_clip.Frames());
}

int SoundReader::Read(float* samples, int frames) {
    if (m_vorbis) return m_vorbis->Read(samples, frames);
    const auto count = static_cast<int>(std::min<int64_t>(frames, m_clip.Frames() - m_frame));
    const int64_t first = m_frame * m_clip.Channels();
    for (int i = 0; i < count * m_clip.Channels(); ++i)
        samples[i] = NumberAt<int16_t>(m_clip.m_bytes, (first + i) * sizeof(int16_t)) / kFullScale;
    m_frame += count;
    return count;
}
