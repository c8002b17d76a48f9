#include <algorithm>
#include <glm/gtc/noise.hpp>

#include "engine/model/ModelElement.h"
#include "engine/model/Shapes.h"

namespace {

// Hills, levelled along a line of points on which things are to stand and walk.
class Landscape {
public:
    Landscape(const ModelElement& element, ModelDice& dice)
        : m_height(element.Get("height", 0.f)),
          m_wavelength(std::max(element.Get("wavelength", 40.f), 0.01f)),
          m_flat(element.Get("flat", Vec2())),
          m_origin(Vec2(dice.SignedVector()) * 100.f) {
        for (const auto& row : element.Rows("clearing", 2, 3)) m_clearing.emplace_back(row.At(0), row.At(1), row.At(2));
        if (m_clearing.empty() && element.Style().route) {
            for (const Vec3& point : element.Style().route->Points())
                m_clearing.emplace_back(point.x, point.z, point.y);
        }
        if (m_clearing.empty()) m_clearing.emplace_back();
    }

    float Noise(Vec2 place, float frequency) const { return glm::simplex(m_origin + place * frequency / m_wavelength); }

    float HeightAt(Vec2 place) const {
        const float hills = (0.5f + 0.5f * Noise(place, 1) + 0.22f * Noise(place, 2.3f) + 0.1f * Noise(place, 5.1f));
        if (m_flat.y <= 0) return hills * m_height;

        float nearest = m_flat.y, level = 0;
        for (size_t i = 0; i < m_clearing.size(); ++i) {
            const Vec3 from = m_clearing[i > 0 ? i - 1 : 0], way = m_clearing[i] - from;
            const float along =
                glm::dot(place - Vec2(from), Vec2(way)) / std::max(Math::LengthSquared(Vec2(way)), 1e-6f);
            const Vec3 closest = from + way * Math::Clamp01(along);
            const float distance = glm::distance(place, Vec2(closest));
            if (distance < nearest) nearest = distance, level = closest.z;
        }
        return Math::SmoothStep(level, hills * m_height,
                                nearest < m_flat.y ? Math::InverseLerp(m_flat.x, m_flat.y, nearest) : 1);
    }

    float Top() const { return m_height; }

private:
    float m_height;
    float m_wavelength;
    Vec2 m_flat;  // level within the first distance from the clearing, untouched beyond the second
    Vec2 m_origin;
    std::vector<Vec3> m_clearing;  // x, z and height
};

void Tinge(Swatch& paint, const std::optional<Swatch>& other, float share) {
    if (other) paint.color = Math::Lerp(paint.color, other->color, share);
}

}  // namespace

Solid BuildGround(const ModelElement& element, ModelDice& dice) {
    const Landscape land(element, dice);
    const Vec2 size = element.Get("size", Vec2(100)), center = element.Get("middle", Vec2());
    const int cells = element.Count("cells", 32, 1, 256);
    const float longer = std::max({size.x, size.y, 0.01f});
    const auto cellsAlong = [&](float side) {
        return std::max(Math::RoundToInt(side / longer * static_cast<float>(cells)), 1);
    };
    const int columns = cellsAlong(size.x), rows = cellsAlong(size.y);

    Solid solid;
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            // The rim stays straight, so that pieces of ground meet.
            const bool inside = row % rows != 0 && column % columns != 0;
            const Vec2 cell = Vec2(column, row) + Vec2(dice.SignedVector()) * (inside ? 0.24f : 0);
            const Vec2 place = center + (cell / Vec2(columns, rows) - 0.5f) * size;
            solid.points.emplace_back(place.x, land.HeightAt(place), place.y);
            if (row == 0 || column == 0) continue;

            const int last = row * (columns + 1) + column, below = last - columns - 1;
            std::vector<int> corners{below - 1, last - 1, last, below};
            if (dice.Bits() & 1) std::ranges::rotate(corners, corners.begin() + 1);
            solid.faces.push_back({std::move(corners)});
        }
    }
    solid.SplitIntoTriangles();

    const Swatch own = element.Paint(element.Style().color).value_or(Swatch());
    const auto patches = element.Paint(element.Word("patches")), steep = element.Paint(element.Word("steep")),
               high = element.Paint(element.Word("high"));
    for (Solid::Face& face : solid.faces) {
        Vec3 middle;
        for (const int corner : face.corners) middle += solid.points[corner] / 3.f;
        Swatch& paint = face.paint.emplace(own);
        Tinge(paint, patches, land.Noise({middle.z, middle.x}, 3.1f) * 1.5f + 0.3f);
        Tinge(paint, high, Math::InverseLerp(0.3f * land.Top(), land.Top(), middle.y));
        Tinge(paint, steep, Math::InverseLerp(0.94f, 0.8f, Math::Normalized(solid.AreaNormal(face)).y));
    }
    return solid;
}
