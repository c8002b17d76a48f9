/*
 * Turns a wave into the bytes of a whole WAV or Ogg Vorbis file. The WAV is put together from
 * nested chunks around 16-bit samples. For Ogg, an encoder object sets up the libraries and writes
 * the headers, then takes the samples in portions and gathers pages as they fill. Channels may be
 * 1 or 2, as a wave has two sides.
 */
#include "tools/synth/Encoding.h"

#include <vorbis/vorbisenc.h>

#include <stdexcept>

namespace synth {
namespace {

std::string LittleEndian(int64_t number, int bytes) {
    std::string text;
    // The cast keeps the lowest byte, so 258 in two bytes gives 2, 1, and negative numbers come
    // out in two's complement.
    for (int i = 0; i < bytes; ++i) text += static_cast<char>(number >> 8 * i);
    return text;
}

std::string Chunk(const std::string& name, const std::string& bytes) {
    // The size leaves out the eight bytes of name and size. No padding is added, so contents must
    // be of even length, as they are here.
    return name + LittleEndian(std::ssize(bytes), 4) + bytes;
}

// Good for one Encode, which ends the stream. It must not be copied, since the library's structs
// point at each other.
class VorbisEncoder {
public:
    explicit VorbisEncoder(int channels) {
        constexpr float kQuality = 0.4f;
        vorbis_info_init(&m_info);
        if (vorbis_encode_init_vbr(&m_info, channels, kRate, kQuality) != 0)
            throw std::runtime_error("error: the Vorbis encoder refuses its settings");
        vorbis_comment_init(&m_comment);
        vorbis_analysis_init(&m_state, &m_info);
        vorbis_block_init(&m_state, &m_block);
        ogg_stream_init(&m_stream, 1);

        std::array<ogg_packet, 3> headers;
        vorbis_analysis_headerout(&m_state, &m_comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers) ogg_stream_packetin(&m_stream, &header);
        // Forced out so that the sound starts on a fresh page, as Ogg Vorbis demands.
        TakePages(&ogg_stream_flush);
    }
    ~VorbisEncoder() {
        ogg_stream_clear(&m_stream);
        vorbis_block_clear(&m_block);
        vorbis_dsp_clear(&m_state);
        vorbis_comment_clear(&m_comment);
        vorbis_info_clear(&m_info);
    }

    std::string Encode(const Wave& wave) {
        constexpr size_t kPortion = 4096;
        for (size_t at = 0; at < wave.Frames(); at += kPortion) {
            const int count = static_cast<int>(std::min(kPortion, wave.Frames() - at));
            float** planes = vorbis_analysis_buffer(&m_state, count);
            for (int side = 0; side < m_info.channels; ++side) std::copy_n(&wave.sides[side][at], count, planes[side]);
            Digest(count);
        }
        Digest(0);
        TakePages(&ogg_stream_flush);
        return m_bytes;
    }

private:
    // No frames: the end.
    void Digest(int frames) {
        vorbis_analysis_wrote(&m_state, frames);
        while (vorbis_analysis_blockout(&m_state, &m_block) == 1) {
            vorbis_analysis(&m_block, nullptr);
            vorbis_bitrate_addblock(&m_block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&m_state, &packet);)
                ogg_stream_packetin(&m_stream, &packet);
            TakePages(&ogg_stream_pageout);
        }
    }

    // ogg_stream_pageout yields pages once they are full enough, ogg_stream_flush also what is
    // left. A page points into the stream's memory, so its bytes are copied before the next call.
    void TakePages(int (*next)(ogg_stream_state*, ogg_page*)) {
        for (ogg_page page; next(&m_stream, &page);) {
            m_bytes.append(page.header, page.header + page.header_len);
            m_bytes.append(page.body, page.body + page.body_len);
        }
    }

    vorbis_info m_info;
    vorbis_comment m_comment;
    vorbis_dsp_state m_state;
    vorbis_block m_block;
    ogg_stream_state m_stream;
    std::string m_bytes;
};

}  // namespace

std::string EncodeWav(const Wave& wave, int channels) {
    std::string data;
    // Samples must lie within -1 to 1: 1 becomes 32767, but 1.1 would become 36044 and wrap round
    // to -29492.
    for (size_t i = 0; i < wave.Frames(); ++i)
        for (int side = 0; side < channels; ++side) data += LittleEndian(std::lround(wave.sides[side][i] * 32767), 2);

    constexpr int kPlainSamples = 1, kBits = 16;
    const int frameBytes = channels * kBits / 8;
    const std::string format = LittleEndian(kPlainSamples, 2) + LittleEndian(channels, 2) + LittleEndian(kRate, 4) +
                               LittleEndian(kRate * frameBytes, 4) + LittleEndian(frameBytes, 2) +
                               LittleEndian(kBits, 2);
    return Chunk("RIFF", "WAVE" + Chunk("fmt ", format) + Chunk("data", data));
}

std::string EncodeOgg(const Wave& wave, int channels) { return VorbisEncoder(channels).Encode(wave); }

}  // namespace synth
