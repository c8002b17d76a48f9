#include "engine/render/SceneView.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <limits>

#include "engine/core/PerRun.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderPass.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr Color kBoundsColor = Color::FromRgb(0xffd24a);
// Of the shadow distance. The ball reaches a little behind the camera, and no texels go on the far corners of the view.
constexpr float kShadowBallRadius = 0.56f;
constexpr float kShadowReachToSun = 200;  // metres beyond the ball from which things still shade it

Vec3 ShineOf(const Light& light) { return Vec3(light.color.r, light.color.g, light.color.b) * light.intensity; }

// A net over the picture, at whose knots the sky's colours are worked out. They change fastest from row to row.
struct SkyNet {
    static constexpr uint32_t kColumns = 8, kRows = 20;

    SkyNet() {
        MeshData net;
        for (uint32_t row = 0; row <= kRows; ++row)
            for (uint32_t column = 0; column <= kColumns; ++column)
                net.vertices.push_back({Vec3(Vec2(column, row) / Vec2(kColumns, kRows), 0)});
        for (uint32_t row = 0; row < kRows; ++row) {
            for (uint32_t column = 0; column < kColumns; ++column) {
                const uint32_t low = row * (kColumns + 1) + column, high = low + kColumns + 1;
                net.indices.insert(net.indices.end(), {low, high, high + 1, low, high + 1, low + 1});
            }
        }
        mesh.Set(std::move(net));
    }

    Mesh mesh;
};

}  // namespace

void SceneView::Record(std::span<const DrawCall> looseCalls, int shadowMapSize) {
    m_pass.worldToView = m_camera.WorldToView();
    m_pass.projection = m_camera.Projection();
    m_pass.eye = m_camera.Object().Position();
    m_pass.orthographic = m_camera.orthographic;
    if (m_camera.clear == Camera::Clear::Sky || m_camera.clear == Camera::Clear::Color)
        m_pass.clearColor = m_camera.background;
    m_pass.clearsDepth = m_camera.clear != Camera::Clear::Nothing;

    const Frustum view = Frustum::FromMatrix(m_pass.projection * m_pass.worldToView);
    GatherLights(view, shadowMapSize);
    std::optional<PassLighting::Shadows>& shadows = m_pass.lighting.shadows;
    const Frustum shadowView = shadows ? Frustum::FromMatrix(shadows->worldToClip) : Frustum();

    MeshRenderer::BatchNewStatics();
    const auto renderers = RendererSet::Current().Find(m_camera.layers, view, shadows ? &shadowView : nullptr);
    m_pass.calls.reserve(renderers.size() + looseCalls.size() + 1);
    for (const RendererSet::Found& found : renderers)
        if (found.inView || m_pass.lighting.sun.MayShade(view, found.bounds)) AddRenderer(found);

    for (const DrawCall& call : looseCalls) {
        if (!m_camera.layers.Has(call.layer)) continue;
        if (view.Intersects(call.bounds)) {
            m_pass.calls.emplace_back(call).camera = &m_camera;
        } else if (shadows && call.castsShadows && shadowView.Intersects(call.bounds)) {
            shadows->unseenCasters.push_back(call);
        }
    }

    // Cameras for the user interface usually see the sun too, but nothing that casts a shadow.
    if (shadows && shadows->unseenCasters.empty() && std::ranges::none_of(m_pass.calls, &DrawCall::castsShadows))
        shadows.reset();

    DrawList list(m_pass.calls, &m_camera);
    Graphics::Instance().cameraDrawing.Emit(list);
    if (m_camera.layers.Has(0) && !m_camera.target) DebugDraw::SubmitTo(list);
}

void SceneView::GatherLights(const Frustum& view, int shadowMapSize) {
    PassLighting& lighting = m_pass.lighting;
    if (const Environment* environment = Environment::For(m_camera.layers)) lighting.atmosphere = *environment;

    const Light* sun = nullptr;
    for (const Light* light : Light::All()) {
        if (!(light->layers & m_camera.layers).bits || light->intensity <= 0) continue;
        const Vec3 position = light->Object().Position();
        if (light->kind == Light::Kind::Directional) {
            if (!sun || Math::LengthSquared(ShineOf(*light)) > Math::LengthSquared(ShineOf(*sun))) sun = light;
        } else if (light->range > 0 && view.Intersects({position, Vec3(light->range)})) {
            lighting.lamps.push_back({position, light->range, ShineOf(*light), light->layers});
        }
    }
    if (!sun) return;
    lighting.sun = {-sun->Object().Forward(), ShineOf(*sun), sun->layers};
    if (sun->shadows && sun->shadowStrength > 0) FitShadows(sun->shadowStrength, shadowMapSize);
}

// The map keeps its size and its turn, and moves by whole texels, so that shadows' edges stay still as the camera
// moves.
void SceneView::FitShadows(float strength, int mapSize) {
    const float distance = std::min(Quality::Current().shadowDistance, m_camera.farClip);
    if (distance <= 0 || !Quality::Current().shadows) return;
    const float radius = distance * kShadowBallRadius;
    const Vec3 center = m_pass.eye + m_camera.Object().Forward() * (distance - radius);

    const Quat toSunSpace = glm::conjugate(Math::LookRotation(-m_pass.lighting.sun.towards));
    const float texel = 2 * radius / mapSize;
    const Vec3 middle = glm::round(toSunSpace * center / texel) * texel;
    const Mat4 worldToClip = glm::ortho(-radius, radius, -radius, radius, -radius - kShadowReachToSun, radius) *
                             Math::Compose(-middle, toSunSpace, Vec3(1));
    m_pass.lighting.shadows = PassLighting::Shadows{worldToClip, center, radius, Math::Clamp01(strength), mapSize};
}

void SceneView::AddRenderer(const RendererSet::Found& found) {
    Renderer& renderer = *found.renderer;
    RecycledVector<DrawCall>& calls = found.inView ? m_pass.calls : m_pass.lighting.shadows->unseenCasters;
    const size_t first = calls.size();
    DrawList list(calls, &m_camera);
    renderer.Submit(list);

    const BakedLight& baked = BakedLight::Current();
    std::shared_ptr<Texture> lightmap;
    std::shared_ptr<const LightProbe> probe;
    if (renderer.lightmapIndex >= 0 && renderer.lightmapIndex < std::ssize(baked.lightmaps)) {
        lightmap = baked.lightmaps[renderer.lightmapIndex];
    } else if (renderer.useLightProbes && found.inView && !baked.probes.empty()) {
        const Vec3 anchor = renderer.probeAnchor ? renderer.probeAnchor->Position() : found.bounds.center;
        probe = MakeRecycled<LightProbe>(baked.ProbeAt(anchor));
    }

    for (DrawCall& call : std::span(calls).subspan(first)) {
        call.bounds = found.bounds;
        call.layer = renderer.Object().Layer();
        call.castsShadows = renderer.castShadows;
        call.lightmap = lightmap;
        call.lightmapScaleOffset = renderer.lightmapScaleOffset;
        call.probe = probe;
    }
    if (found.inView && DebugDraw::IsShown("bounds")) DebugDraw::Box(found.bounds, kBoundsColor);
}

void SceneView::AddSky(const Material& sky) {
    if (m_camera.clear != Camera::Clear::Sky || !m_pass.lighting.atmosphere.sky) return;
    // After what is opaque it fills only what is left; but a backdrop that writes no depth must come over it.
    const bool hasBackdrop =
        std::ranges::any_of(m_pass.calls, [](const DrawCall& call) { return call.queue <= RenderQueue::kBackground; });
    DrawList(m_pass.calls, &m_camera)
        .Add({.mesh = &PerRun<SkyNet>().mesh,
              .material = &sky,
              .sortingLayer = hasBackdrop ? std::numeric_limits<int>::min() : 0,
              .queue = RenderQueue::kLastOpaque});
}
