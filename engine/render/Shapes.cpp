#include "engine/render/Shapes.h"

#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"
#include "engine/render/Mesh.h"

namespace {

enum class ShapeKind { Quad, Cube, Sphere, Cylinder };
ENUM_NAMES(ShapeKind, Quad, Cube, Sphere, Cylinder);

constexpr int kShapeSides = 24;
constexpr int kSphereRings = 12;

MeshData QuadShape() {
    MeshData quad;
    quad.AddRect({-0.5f, -0.5f, 1, 1}, Color32::From(Color::White()));
    return quad;
}

MeshData CubeShape() {
    MeshData cube;
    for (Vec3 euler : {Vec3(0), Vec3(0, 90, 0), Vec3(0, 180, 0), Vec3(0, 270, 0), Vec3(90, 0, 0), Vec3(270, 0, 0)}) {
        const Quat turn = Math::FromEuler(euler);
        cube.Append(QuadShape(), Math::Compose(turn * Vec3(0, 0, -0.5f), turn, Vec3(1)));
    }
    for (Vertex& vertex : cube.vertices) {  // exact, so that the faces meet
        vertex.position = glm::round(vertex.position * 2.f) / 2.f;
        vertex.normal = glm::round(vertex.normal);
    }
    return cube;
}

// Sweeps the piece of an outline from `low` to `high`, which lie at +x, round the y axis.
void AddBand(MeshData& mesh, const Vertex& low, const Vertex& high) {
    const auto turned = [](Vertex vertex, int side) {
        const Quat turn = Math::AngleAxis(-360.f * (side % kShapeSides) / kShapeSides, Math::kUp);
        vertex.position = turn * vertex.position;
        vertex.normal = turn * vertex.normal;
        vertex.uv = {static_cast<float>(side) / kShapeSides, vertex.position.y + 0.5f};
        return vertex;
    };
    for (int side = 0; side < kShapeSides; ++side)
        mesh.AddQuad(turned(low, side), turned(high, side), turned(high, side + 1), turned(low, side + 1));
}

MeshData SphereShape() {
    const auto ring = [](int index) {
        const float angle = Math::kPi * index / kSphereRings;
        const Vec3 normal(std::sin(angle), -std::cos(angle), 0);
        return Vertex{normal / 2.f, normal};
    };
    MeshData sphere;
    for (int index = 0; index < kSphereRings; ++index) AddBand(sphere, ring(index), ring(index + 1));
    return sphere;
}

MeshData CylinderShape() {
    MeshData cylinder;
    AddBand(cylinder, {{0, -0.5f, 0}, -Math::kUp}, {{0.5f, -0.5f, 0}, -Math::kUp});
    AddBand(cylinder, {{0.5f, -0.5f, 0}, Math::kRight}, {{0.5f, 0.5f, 0}, Math::kRight});
    AddBand(cylinder, {{0.5f, 0.5f, 0}, Math::kUp}, {{0, 0.5f, 0}, Math::kUp});
    return cylinder;
}

}  // namespace

std::shared_ptr<Mesh> ReadShape(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    xml->SlipUnknownAttributes(xml->Root(), {"kind"});
    switch (xml->Attribute(xml->Root(), "kind", ShapeKind::Cube)) {
    case ShapeKind::Quad: return std::make_shared<Mesh>(QuadShape());
    case ShapeKind::Cube: return std::make_shared<Mesh>(CubeShape());
    case ShapeKind::Sphere: return std::make_shared<Mesh>(SphereShape());
    case ShapeKind::Cylinder: return std::make_shared<Mesh>(CylinderShape());
    }
    return nullptr;
}
