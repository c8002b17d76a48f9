#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/render/GpuCopy.h"

enum class PixelFormat {
    Rgba,
    Gray,      // one byte a pixel; shaders read it in every channel, alpha too
    Rgb565,    // these two are for render textures only
    RgbaHalf,  // keeps what is brighter than 1
};
ENUM_NAMES(PixelFormat, Rgba, Gray, Rgb565, RgbaHalf)
enum class TextureFilter { Point, Bilinear };
ENUM_NAMES(TextureFilter, Point, Bilinear)
enum class TextureWrap { Clamp, Repeat, Mirror };
ENUM_NAMES(TextureWrap, Clamp, Repeat, Mirror)

struct Sampling {
    TextureFilter filter = TextureFilter::Bilinear;
    TextureWrap wrap = TextureWrap::Clamp;
    bool mipmaps = false;
    bool operator==(const Sampling&) const = default;
};

// A picture for shaders to read, always held by shared_ptr. Rows run from the bottom up, as uv and the screen do.
// One from a ".png" or ".jpg" file repeats and has mip levels. "White", "Black" and "Clear" are built in.
class Texture : public Asset, public std::enable_shared_from_this<Texture> {
public:
    using AssetKind = Texture;
    static constexpr int kLargestSide = 8192;

    // All zero. Sides are brought into 1 to kLargestSide.
    static std::shared_ptr<Texture> Create(int width, int height, PixelFormat format = PixelFormat::Rgba);
    static std::shared_ptr<Texture> Decode(std::string_view pngOrJpeg);  // none for bytes that are neither
    static const std::shared_ptr<Texture>& White();

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Vec2 Size() const { return Vec2(m_width, m_height); }
    PixelFormat Format() const { return m_format; }
    bool IsRenderTexture() const { return m_bytes.empty(); }  // it has no pixels here: see RenderTexture::ReadPixels

    Color32 Pixel(int x, int y) const;           // the nearest one, for a place outside
    void SetPixel(int x, int y, Color32 color);  // nothing, for a place outside
    void Fill(Color32 color);
    std::span<const uint8_t> Bytes() const { return m_bytes; }
    std::span<uint8_t> EditBytes() { return ++m_version, m_bytes; }  // ask again for each change
    uint32_t Version() const { return m_version; }

    std::string EncodePng() const;
    std::string EncodeJpeg(int quality = 90) const;

    Sampling sampling;
    mutable GpuCopy gpu;

protected:
    Texture(int width, int height, PixelFormat format);

private:
    int m_width;
    int m_height;
    PixelFormat m_format;
    uint32_t m_version = 1;
    std::vector<uint8_t> m_bytes;
};
