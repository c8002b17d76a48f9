#pragma once

#include <string_view>

#include "engine/math/Math.h"

class MeshRenderer;

// Installs an environment's baked lightmaps from "Lighting/<environment>/lmaps", and gives the meshes of the loaded
// scenes their places in them from "Lighting/<environment>/meshData", by name and position.
namespace LightmapTransferApply {

void AssignLightmaps();  // of the environment that is named like the active scene
// With `append`, those that are installed stay in front. Without such a list nothing changes.
void AssignLightmaps(std::string_view environment, bool append);

void AssignMeshOffsets(std::string_view environment, int indexOffset);
void LoadAndApplyMeshData(std::string_view resourcePath, int indexOffset);
void ApplyToMesh(MeshRenderer& renderer, int index, Vec4 scaleOffset);  // unless it is part of a batch
bool RoughlyEqual(Vec3 position, Vec3 baked);

}  // namespace LightmapTransferApply
