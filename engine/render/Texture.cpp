#include "engine/render/Texture.h"

#include <stb_image.h>
#include <stb_image_write.h>

#include <algorithm>
#include <climits>
#include <cstring>

#include "engine/core/PerRun.h"

namespace {

constexpr int kRgbaBytes = 4;

int BytesPerPixel(PixelFormat format) { return format == PixelFormat::Gray ? 1 : kRgbaBytes; }

// Picture files run from the top down.
void CopyRowsFlipped(const uint8_t* from, uint8_t* to, size_t rowBytes, int rows) {
    for (int row = 0; row < rows; ++row) std::memcpy(to + row * rowBytes, from + (rows - 1 - row) * rowBytes, rowBytes);
}

std::vector<uint8_t> RowsFromTheTop(const Texture& texture) {
    std::vector<uint8_t> rows(texture.Bytes().size());
    CopyRowsFlipped(texture.Bytes().data(), rows.data(), rows.size() / texture.Height(), texture.Height());
    return rows;
}

void AppendEncoded(void* text, void* bytes, int count) {
    static_cast<std::string*>(text)->append(static_cast<const char*>(bytes), count);
}

}  // namespace

Texture::Texture(int width, int height, PixelFormat format)
    : m_width(std::clamp(width, 1, kLargestSide)), m_height(std::clamp(height, 1, kLargestSide)), m_format(format) {}

std::shared_ptr<Texture> Texture::Create(int width, int height, PixelFormat format) {
    if (format != PixelFormat::Gray) format = PixelFormat::Rgba;
    std::shared_ptr<Texture> texture(new Texture(width, height, format));
    texture->m_bytes.resize(size_t(texture->m_width) * texture->m_height * BytesPerPixel(format));
    return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::string_view pngOrJpeg) {
    const bool known = pngOrJpeg.starts_with("\x89PNG") || pngOrJpeg.starts_with("\xff\xd8");
    if (!known || pngOrJpeg.size() > INT_MAX) return nullptr;
    const auto* bytes = reinterpret_cast<const stbi_uc*>(pngOrJpeg.data());
    const auto size = static_cast<int>(pngOrJpeg.size());

    int width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels)) return nullptr;
    if (width < 1 || height < 1 || width > kLargestSide || height > kLargestSide) return nullptr;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(bytes, size, &width, &height, &channels, kRgbaBytes), stbi_image_free);
    if (!pixels) return nullptr;

    std::shared_ptr<Texture> texture = Create(width, height);
    CopyRowsFlipped(pixels.get(), texture->m_bytes.data(), size_t(width) * kRgbaBytes, height);
    return texture;
}

const std::shared_ptr<Texture>& Texture::White() {
    struct WhiteTexture {
        WhiteTexture() { texture->Fill(Color32::From(Color::White())); }
        std::shared_ptr<Texture> texture = Create(1, 1);
    };
    return PerRun<WhiteTexture>().texture;
}

Color32 Texture::Pixel(int x, int y) const {
    if (m_bytes.empty()) return {};
    const size_t index = size_t(std::clamp(y, 0, m_height - 1)) * m_width + std::clamp(x, 0, m_width - 1);
    const uint8_t* at = &m_bytes[index * BytesPerPixel(m_format)];
    return m_format == PixelFormat::Gray ? Color32{*at, *at, *at, *at} : Color32{at[0], at[1], at[2], at[3]};
}

void Texture::SetPixel(int x, int y, Color32 color) {
    if (m_bytes.empty() || x < 0 || y < 0 || x >= m_width || y >= m_height) return;
    const int size = BytesPerPixel(m_format);
    std::memcpy(&EditBytes()[(size_t(y) * m_width + x) * size], &color, size);
}

void Texture::Fill(Color32 color) {
    const int size = BytesPerPixel(m_format);
    const std::span<uint8_t> bytes = EditBytes();
    for (size_t at = 0; at < bytes.size(); at += size) std::memcpy(&bytes[at], &color, size);
}

std::string Texture::EncodePng() const {
    std::string encoded;
    if (m_bytes.empty()) return encoded;
    stbi_write_png_to_func(AppendEncoded, &encoded, m_width, m_height, BytesPerPixel(m_format),
                           RowsFromTheTop(*this).data(), 0);
    return encoded;
}

std::string Texture::EncodeJpeg(int quality) const {
    std::string encoded;
    if (m_bytes.empty()) return encoded;
    stbi_write_jpg_to_func(AppendEncoded, &encoded, m_width, m_height, BytesPerPixel(m_format),
                           RowsFromTheTop(*this).data(), quality);
    return encoded;
}
