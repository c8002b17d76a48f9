#include "engine/render/DrawList.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"

void DrawList::Add(const DrawItem& item) {
    if (!item.mesh || !item.material || !item.material->GetShader() || item.subMesh >= item.mesh->SubMeshCount())
        return;
    const MeshData& data = item.mesh->Data();
    const SubMesh range =
        item.subMesh < 0 ? SubMesh{0, static_cast<uint32_t>(data.indices.size())} : data.subMeshes[item.subMesh];
    if (range.indexCount == 0) return;

    DrawCall& call = m_calls.emplace_back();
    call.source = item.source;
    call.camera = m_camera;
    call.geometry = item.mesh->SharedGeometry();
    if (item.morphTarget && item.morphTarget->SharedGeometry() != call.geometry &&
        item.morphTarget->Data().vertices.size() == data.vertices.size())
        call.morphTarget = item.morphTarget->SharedGeometry();
    call.range = range;
    call.matrix = item.matrix;
    call.bounds = item.mesh->GetBounds().Transformed(item.matrix);

    call.shader = item.material->GetShader();
    call.material = *item.material;
    if (item.values) call.values = *item.values;
    call.mainTexture = item.mainTexture;
    call.tint = item.tint;
    call.state = item.material->state;
    if (item.depthTest) call.state.depthTest = item.depthTest;
    call.receivesShadows = item.receivesShadows;

    call.sortingLayer = item.sortingLayer;
    call.sortingOrder = item.sortingOrder;
    call.queue = item.queue.value_or(item.material->Queue());
    call.sortPoint = item.sortPoint.value_or(call.bounds.center);
    if (!item.sortPoint) call.sortRadius = glm::length(call.bounds.extents);
}

std::optional<int> SortingLayers::Find(std::string_view name) {
    constexpr std::string_view kBackToFront[] = {"Background", "Default", "Effects", "UI", "Foreground"};
    const auto found = std::ranges::find(kBackToFront, name);
    if (found == std::end(kBackToFront)) return std::nullopt;
    return static_cast<int>(found - std::ranges::find(kBackToFront, "Default"));
}
