#include "engine/model/Facets.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/noise.hpp>
#include <limits>

#include "engine/model/ModelElement.h"
#include "engine/model/Shapes.h"

namespace {

constexpr float kTextureTile = 4;    // metres
constexpr float kLeastArea = 1e-9f;  // a face below it is where a shape comes to a point or an edge

uint32_t PlaceKey(Vec3 point) {
    uint32_t key = 0;
    for (int axis = 0; axis < 3; ++axis)
        key = ModelDice(key ^ static_cast<uint32_t>(Math::RoundToInt(point[axis] * 1000))).Bits();
    return key;
}

// A factor on the colour that depends on the place alone, so that its clouds run on over faces and shapes.
float Mottling(Vec3 point, Vec2 mottle) {
    if (mottle.x == 0 || mottle.y <= 0) return 1;
    const Vec2 place = (Vec2(point.x, point.z) + point.y) / mottle.y;
    return 1 + mottle.x * (0.65f * glm::simplex(place) + 0.35f * glm::simplex(place * 2.7f));
}

// The normals of a solid's faces, and for its corners a blend of those that meet there at a shallow angle.
class FacetNormals {
public:
    FacetNormals(const Solid& solid, float creaseDegrees)
        : m_solid(solid), m_leastCosine(std::cos(creaseDegrees * Math::kRadiansPerDegree)) {
        for (const Solid::Face& face : solid.faces) {
            const Vec3 areaNormal = solid.AreaNormal(face);
            const float area = glm::length(areaNormal);
            m_ofFaces.push_back(area > kLeastArea && std::isfinite(area) ? areaNormal / area : Vec3());
            if (creaseDegrees <= 0) continue;
            for (const int corner : face.corners) m_meeting.emplace(PlaceKey(solid.points[corner]), m_ofFaces.back());
        }
    }

    Vec3 OfFace(size_t face) const { return m_ofFaces[face]; }

    Vec3 OfCorner(size_t face, int corner) const {
        if (m_meeting.empty()) return m_ofFaces[face];
        Vec3 sum;
        for (auto [other, end] = m_meeting.equal_range(PlaceKey(m_solid.points[corner])); other != end; ++other)
            if (glm::dot(other->second, m_ofFaces[face]) >= m_leastCosine) sum += other->second;
        return Math::Normalized(sum);
    }

private:
    const Solid& m_solid;
    float m_leastCosine;
    std::vector<Vec3> m_ofFaces;
    std::multimap<uint32_t, Vec3> m_meeting;
};

}  // namespace

void Roughen(Solid& solid, float metres, ModelDice& dice) {
    const uint32_t seed = dice.Bits();
    for (Vec3& point : solid.points) point += ModelDice(seed ^ PlaceKey(point)).SignedVector() * metres;
}

Vec2 ProjectFromSide(Vec3 point, Vec3 normal) {
    const Vec3 lean = glm::abs(normal);
    if (lean.y > lean.x && lean.y > lean.z) return {normal.y > 0 ? -point.x : point.x, -point.z};
    if (lean.x > lean.z) return {normal.x > 0 ? point.z : -point.z, point.y};
    return {normal.z > 0 ? -point.x : point.x, point.y};
}

MeshData PaintFacets(const Solid& solid, const ModelElement& element, Vec3 up, ModelDice& dice) {
    const ModelStyle& style = element.Style();
    const Swatch own = element.Paint(style.color).value_or(Swatch());
    const FacetNormals normals(solid, style.smooth);
    float foot = std::numeric_limits<float>::max(), top = -foot;
    for (const Vec3& point : solid.points) {
        foot = std::min(foot, glm::dot(point, up));
        top = std::max(top, glm::dot(point, up));
    }

    MeshData mesh;
    for (size_t index = 0; index < solid.faces.size(); ++index) {
        const Solid::Face& face = solid.faces[index];
        if (normals.OfFace(index) == Vec3()) continue;
        const Swatch paint = face.paint.value_or(own);
        const float glow = style.glow.value_or(paint.glow);
        const float faceShade = style.shade * (1 + style.vary * dice.Signed());

        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (size_t i = 0; i < face.corners.size(); ++i) {
            const Vec3 point = solid.points[face.corners[i]];
            if (point == solid.points[face.corners[(i + 1) % face.corners.size()]]) continue;
            const float depth = glow > 0 ? 0 : Math::InverseLerp(top, foot, glm::dot(point, up));
            const float shade = faceShade * (1 - style.fade * depth) * (glow > 0 ? 1 : Mottling(point, style.mottle));
            mesh.vertices.push_back({.position = point,
                                     .normal = normals.OfCorner(index, face.corners[i]),
                                     .color = Color32::From((paint.color * shade).WithAlpha(paint.color.a)),
                                     .uv = ProjectFromSide(point, normals.OfFace(index)) / kTextureTile,
                                     .glow = glow,
                                     .extra = {static_cast<float>(paint.coat), shade, 0, 0}});
        }
        for (uint32_t last = first + 2; last < mesh.vertices.size(); ++last)
            mesh.indices.insert(mesh.indices.end(), {first, last - 1, last});
    }
    return mesh;
}
