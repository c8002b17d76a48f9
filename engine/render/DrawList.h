#pragma once

#include <memory>
#include <optional>

#include "engine/core/Recycled.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/render/RenderState.h"

class Camera;
class Component;
class Material;
class Mesh;
class ShaderValues;
class Texture;
struct DrawCall;

// One thing to draw. All of it is taken as it is at the call, so mesh, material and values may be changed or dropped
// at once; only the pixels of textures are read later. Without a mesh or a material nothing is drawn.
struct DrawItem {
    static constexpr int kWholeMesh = -1;

    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    Mat4 matrix;  // from the mesh to the world; in the overlay, to pixels
    int subMesh = kWholeMesh;
    Color tint = Color::White();           // u_tint
    std::shared_ptr<Texture> mainTexture;  // in place of the material's "_MainTex"
    const ShaderValues* values = nullptr;  // over the material's
    const Mesh* morphTarget = nullptr;     // of as many vertices; "_AnimBlend" says how far towards it

    // The order: all that is opaque first; then by sorting layer, sorting order, queue and distance; then as handed in.
    int sortingLayer = 0;
    int sortingOrder = 0;
    std::optional<int> queue;       // in place of the material's
    std::optional<Vec3> sortPoint;  // in place of the middle of the mesh. Items that share it keep their order.

    std::optional<Compare> depthTest;  // in place of the material's
    bool receivesShadows = true;
    const Component* source = nullptr;  // for whoever asks what was drawn
};

// Takes what one camera, or the overlay, is to draw.
class DrawList {
public:
    DrawList(RecycledVector<DrawCall>& calls, const Camera* camera) : m_calls(calls), m_camera(camera) {}

    const Camera* GetCamera() const { return m_camera; }  // none for the overlay
    void Add(const DrawItem& item);

private:
    RecycledVector<DrawCall>& m_calls;
    const Camera* m_camera;
};

// The project's sorting layers, from the back to the front. "Default" is 0.
struct SortingLayers {
    static std::optional<int> Find(std::string_view name);  // "Background", "Default", "Effects", "UI", "Foreground"
};
