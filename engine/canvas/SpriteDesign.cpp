#include "engine/canvas/SpriteDesign.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/core/Log.h"

namespace {

constexpr float kLargestSpriteSide = 2048;         // pixels
constexpr int64_t kMostPixelVisits = 300'000'000;  // for one sprite; about a second

using SpriteShape = SpriteDesign::Shape;
using SpritePaint = SpriteDesign::Paint;

Vec4 Premultiplied(Color color) {
    const Vec4 c = glm::clamp(Vec4(color.r, color.g, color.b, color.a), 0.f, 1.f);
    return {Vec3(c) * c.a, c.a};
}

// A paint made ready for one shape: a table of premultiplied colours, and where in it each pixel lies.
class Brush {
public:
    Brush(const SpritePaint& paint, const Rect& box) : m_direction(paint.direction), m_center(box.Center()) {
        m_perPixel = 1.f / glm::max(box.Size(), Vec2(1));
        const int count = m_direction == SpritePaint::Direction::None ? 1 : kSteps;
        for (int i = 0; i < count; ++i) m_colors[i] = Premultiplied(paint.colors.Evaluate(i / (kSteps - 1.f)));
    }

    Vec4 At(Vec2 pixel) const {
        const Vec2 fromCenter = (pixel - m_center) * m_perPixel;
        switch (m_direction) {
        case SpritePaint::Direction::None: break;
        case SpritePaint::Direction::Down: return Step(0.5f + fromCenter.y);
        case SpritePaint::Direction::Up: return Step(0.5f - fromCenter.y);
        case SpritePaint::Direction::Right: return Step(0.5f + fromCenter.x);
        case SpritePaint::Direction::Left: return Step(0.5f - fromCenter.x);
        case SpritePaint::Direction::Out: return Step(2 * glm::length(fromCenter));
        }
        return m_colors[0];
    }

private:
    static constexpr int kSteps = 512;
    Vec4 Step(float t) const { return m_colors[static_cast<int>(Math::Clamp01(t) * (kSteps - 1) + 0.5f)]; }

    SpritePaint::Direction m_direction;
    Vec2 m_center;
    Vec2 m_perPixel;
    std::array<Vec4, kSteps> m_colors;
};

// Paints shapes by each pixel's distance to their outline, from which edges, strokes and glows all follow.
class SpritePainter {
public:
    SpritePainter(glm::ivec2 size, Vec2 scale)
        : m_size(size), m_scale(scale), m_pixels(size.x * size.y), m_distances(m_pixels.size()) {}

    bool IsExhausted() const { return m_visits > kMostPixelVisits; }

    void Draw(const SpriteShape& shape) {
        std::vector<Edge> edges;
        Vec2 min(INFINITY), max(-INFINITY);
        for (const SpriteDesign::Contour& contour : shape.contours) {
            for (size_t i = 0; i < contour.size(); ++i) {
                const size_t next = shape.closed ? (i + 1) % contour.size() : std::min(i + 1, contour.size() - 1);
                edges.push_back({contour[i] * m_scale, contour[next] * m_scale});
                min = glm::min(min, edges.back().from);
                max = glm::max(max, edges.back().from);
            }
        }
        if (edges.empty()) return;

        const float stroke = shape.stroke ? shape.width : 0, glow = shape.glow || shape.innerGlow ? shape.reach : 0;
        const float range = (std::abs(shape.grow) + stroke + glow + shape.blur) * m_scale.x + 2;
        const Area area = AreaAround(min, max, range);
        ForEachPixel(area, [&](int index, Vec2) { m_distances[index] = range * range; });
        for (const Edge& edge : edges) MeasureFrom(edge, range);
        ForEachPixel(area, [&](int index, Vec2) { m_distances[index] = std::sqrt(m_distances[index]); });
        if (shape.closed) NegateInside(edges, area);
        Shade(shape, area, Rect::FromMinMax(min, max));
    }

    std::shared_ptr<Texture> Finish() const {
        // Filtering blends clear pixels into an edge, so they take the colour of what is beside them.
        Vec4 mean(1e-6f);
        for (const Vec4& pixel : m_pixels) mean += pixel;

        auto texture = Texture::Create(m_size.x, m_size.y);
        uint8_t* out = texture->EditBytes().data();
        for (int y = m_size.y - 1; y >= 0; --y) {
            for (int x = 0; x < m_size.x; ++x, out += sizeof(Color32)) {
                const Vec4 pixel = m_pixels[y * m_size.x + x];
                const Vec4 hue = pixel.a > kClear ? pixel : HueAround(x, y, mean);
                const Color32 color = Color32::From({hue.r / hue.a, hue.g / hue.a, hue.b / hue.a, pixel.a});
                std::memcpy(out, &color, sizeof color);
            }
        }
        return texture;
    }

private:
    static constexpr float kClear = 0.002f;
    struct Edge {
        Vec2 from, to;
    };
    struct Area {
        glm::ivec2 min, end;
    };

    Area AreaAround(Vec2 min, Vec2 max, float range) const {
        const auto onSheet = [&](Vec2 p) {
            return glm::clamp({Math::FloorToInt(p.x), Math::FloorToInt(p.y)}, glm::ivec2(0), m_size);
        };
        return {onSheet(min - range), onSheet(max + range + 1.f)};
    }

    template <class Visit>
    void ForEachPixel(const Area& area, Visit visit) {
        if (IsExhausted()) return;
        m_visits += (area.end.x - area.min.x) * (area.end.y - area.min.y);
        for (int y = area.min.y; y < area.end.y; ++y)
            for (int x = area.min.x; x < area.end.x; ++x) visit(y * m_size.x + x, Vec2(x + 0.5f, y + 0.5f));
    }

    void MeasureFrom(const Edge& edge, float range) {
        const Vec2 along = edge.to - edge.from;
        const Vec2 projector = along / std::max(Math::LengthSquared(along), 1e-9f);
        ForEachPixel(
            AreaAround(glm::min(edge.from, edge.to), glm::max(edge.from, edge.to), range), [&](int index, Vec2 pixel) {
                const Vec2 offset = pixel - edge.from;
                const float squared = Math::LengthSquared(offset - along * Math::Clamp01(glm::dot(offset, projector)));
                m_distances[index] = std::min(m_distances[index], squared);
            });
    }

    void NegateInside(const std::vector<Edge>& edges, const Area& area) {
        std::vector<float> crossings;
        for (int y = area.min.y; y < area.end.y && !IsExhausted(); ++y) {
            const float middle = y + 0.5f;
            m_visits += edges.size();
            crossings.clear();
            for (const auto& [from, to] : edges)
                if ((from.y <= middle) != (to.y <= middle))
                    crossings.push_back(from.x + (to.x - from.x) * (middle - from.y) / (to.y - from.y));
            std::ranges::sort(crossings);
            for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
                const int end = std::min(Math::CeilToInt(crossings[i + 1] - 0.5f), area.end.x);
                for (int x = std::max(Math::CeilToInt(crossings[i] - 0.5f), area.min.x); x < end; ++x)
                    m_distances[y * m_size.x + x] *= -1;
            }
        }
    }

    void Shade(const SpriteShape& shape, const Area& area, const Rect& box) {
        const auto brushFor = [&](const std::optional<SpritePaint>& paint) {
            return paint ? std::make_unique<Brush>(*paint, box) : nullptr;
        };
        const auto fill = brushFor(shape.fill), stroke = brushFor(shape.stroke);
        const auto glow = brushFor(shape.glow), innerGlow = brushFor(shape.innerGlow);
        const float width = shape.width * m_scale.x, reach = std::max(shape.reach * m_scale.x, 1.f);
        const float swell = shape.grow * m_scale.x + (shape.closed ? 0 : width / 2);
        const float sharpness = 1 / (1 + 2 * shape.blur * m_scale.x);
        const auto coverage = [&](float distance) {
            const float linear = Math::Clamp01(0.5f - distance * sharpness);
            return shape.blur > 0 ? linear * linear * (3 - 2 * linear) : linear;
        };
        const auto fading = [&](float distance) {
            const float left = 1 - Math::Clamp01(distance / reach);
            return left * left;
        };
        const auto over = [](Vec4 top, Vec4 bottom) { return top + bottom * (1 - top.a); };

        ForEachPixel(area, [&](int index, Vec2 pixel) {
            const float distance = m_distances[index] - swell;
            const float covered = coverage(distance);
            if (covered <= 0 && !glow) return;
            Vec4 color = fill ? fill->At(pixel) : Vec4(0);
            if (innerGlow) color = over(innerGlow->At(pixel) * fading(-distance), color);
            if (stroke) {
                const float inner = shape.closed ? coverage(distance + width) : 0;
                color = over(stroke->At(pixel), color) * (covered - inner) + color * inner;
            } else {
                color *= covered;
            }
            if (glow) color += glow->At(pixel) * (fading(distance) * (1 - covered));

            Vec4& below = m_pixels[index];
            switch (shape.blend) {
            case SpriteShape::Blend::Over: below = over(color, below); break;
            case SpriteShape::Blend::Cut: below *= 1 - color.a; break;
            case SpriteShape::Blend::Inside: below = color * below.a + below * (1 - color.a); break;
            }
        });
    }

    Vec4 HueAround(int x, int y, Vec4 fallback) const {
        constexpr int kReach = 2;
        Vec4 sum(0);
        for (int dy : {-kReach, 0, kReach})
            for (int dx : {-kReach, 0, kReach})
                sum += m_pixels[Math::Clamp(y + dy, 0, m_size.y - 1) * m_size.x + Math::Clamp(x + dx, 0, m_size.x - 1)];
        return sum.a > kClear ? sum : fallback;
    }

    glm::ivec2 m_size;
    Vec2 m_scale;
    std::vector<Vec4> m_pixels;  // premultiplied, from the top row down
    std::vector<float> m_distances;
    int64_t m_visits = 0;
};

}  // namespace

std::shared_ptr<Texture> SpriteDesign::Render(float pixelsPerUnit) const {
    const Vec2 wanted = size * std::min(pixelsPerUnit, kLargestSpriteSide / std::max(size.x, size.y));
    const glm::ivec2 pixels = glm::max(glm::ivec2(Math::RoundToInt(wanted.x), Math::RoundToInt(wanted.y)), 1);
    SpritePainter painter(pixels, Vec2(pixels) / size);
    for (const Shape& shape : shapes) painter.Draw(shape);
    if (painter.IsExhausted())
        Log::Error("sprite " + name + " takes too long to paint: give it a lower density or fewer glows");

    std::shared_ptr<Texture> texture = painter.Finish();
    texture->sampling = {.wrap = wrap, .mipmaps = true};
    texture->SetAssetName(name);
    return texture;
}
