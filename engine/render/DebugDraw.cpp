#include "engine/render/DebugDraw.h"

#include <limits>
#include <set>
#include <string>

#include "engine/core/PerRun.h"
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace {

struct DebugLines {
    std::set<std::string, std::less<>> topics;
    MeshData inWorld;
    MeshData onScreen;
};

void AddDebugLine(MeshData& lines, Vec3 from, Vec3 to, Color color) {
    lines.topology = MeshData::Topology::Lines;
    for (Vec3 end : {from, to}) {
        lines.indices.push_back(static_cast<uint32_t>(lines.vertices.size()));
        lines.vertices.push_back({.position = end, .color = Color32::From(color)});
    }
}

}  // namespace

void DebugDraw::Show(std::string_view topic) { PerRun<DebugLines>().topics.emplace(topic); }

bool DebugDraw::IsShown(std::string_view topic) { return PerRun<DebugLines>().topics.contains(topic); }

void DebugDraw::Line(Vec3 from, Vec3 to, Color color) { AddDebugLine(PerRun<DebugLines>().inWorld, from, to, color); }

void DebugDraw::Box(const Bounds& box, Color color, const Mat4& toWorld) {
    const auto corner = [&](int bits) {
        const Vec3 side(bits & 1 ? 1 : -1, bits & 2 ? 1 : -1, bits & 4 ? 1 : -1);
        return Math::TransformPoint(toWorld, box.center + box.extents * side);
    };
    for (int bits = 0; bits < 8; ++bits)
        for (int axis : {1, 2, 4})
            if (!(bits & axis)) Line(corner(bits), corner(bits | axis), color);
}

void DebugDraw::Circle(Vec3 center, Vec3 axis, float radius, Color color) {
    constexpr int kSegments = 32;
    const Vec3 spoke = Math::FromToRotation(Math::kUp, axis) * Math::kRight * radius;
    const auto point = [&](int index) { return center + Math::AngleAxis(360.f * index / kSegments, axis) * spoke; };
    for (int index = 0; index < kSegments; ++index) Line(point(index), point(index + 1), color);
}

void DebugDraw::ScreenLine(Vec2 from, Vec2 to, Color color) {
    AddDebugLine(PerRun<DebugLines>().onScreen, Vec3(from, 0), Vec3(to, 0), color);
}

void DebugDraw::SubmitTo(DrawList& list) {
    const MeshData& lines = list.GetCamera() ? PerRun<DebugLines>().inWorld : PerRun<DebugLines>().onScreen;
    if (lines.indices.empty()) return;
    const Mesh mesh(lines);
    ShaderValues values;
    values.SetKeyword("NO_FOG");
    list.Add({.mesh = &mesh,
              .material = Material::Find("Transparent").get(),
              .values = &values,
              .sortingLayer = std::numeric_limits<int>::max(),
              .depthTest = Compare::Always});
}

void DebugDraw::EndFrame() {
    PerRun<DebugLines>().inWorld = {};
    PerRun<DebugLines>().onScreen = {};
}
