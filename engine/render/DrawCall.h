#pragma once

#include <memory>
#include <optional>

#include "engine/core/Ref.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderState.h"
#include "engine/render/ShaderValues.h"

class Camera;
class Component;
class Shader;
struct LightProbe;

// A DrawItem as it was when it was handed in: what the driver draws, and what a test may look at.
struct DrawCall {
    static const ShaderName kMainTexture, kLightmap;

    bool HasKeyword(ShaderName keyword) const { return values.HasKeyword(keyword) || material.HasKeyword(keyword); }
    const ShaderValues::Entry* FindEntry(ShaderName name, const ShaderValues& globals = {}) const;
    Vec4 GetVector(ShaderName name) const;
    const Texture* TextureFor(ShaderName name, const ShaderValues& globals) const;  // none is drawn as white
    bool IsOpaque() const { return queue <= RenderQueue::kLastOpaque; }

    Ref<const Component> source;
    Ref<const Camera> camera;  // none in the overlay

    std::shared_ptr<const Mesh::Geometry> geometry;
    std::shared_ptr<const Mesh::Geometry> morphTarget;
    SubMesh range;
    Mat4 matrix;
    Bounds bounds;  // in the world

    std::shared_ptr<const Shader> shader;
    int pass = -1;  // all of them
    ShaderValues material;
    ShaderValues values;
    std::shared_ptr<Texture> mainTexture;
    Color tint = Color::White();
    RenderState state;

    int sortingLayer = 0;
    int sortingOrder = 0;
    int queue = RenderQueue::kOpaque;
    Vec3 sortPoint;
    float sortRadius = 0;

    int layer = 0;
    bool castsShadows = false;
    bool receivesShadows = true;
    std::shared_ptr<Texture> lightmap;
    Vec4 lightmapScaleOffset;
    std::shared_ptr<const LightProbe> probe;
};
