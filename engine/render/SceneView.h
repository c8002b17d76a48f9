#pragma once

#include <span>

#include "engine/render/RendererSet.h"

class Camera;
class Material;
struct DrawCall;
struct RenderPass;

// Writes down what one camera sees: its lights, the renderers in sight, those that cast a shadow into it, and the sky.
class SceneView {
public:
    SceneView(const Camera& camera, RenderPass& pass) : m_camera(camera), m_pass(pass) {}

    void Record(std::span<const DrawCall> looseCalls, int shadowMapSize);
    void AddSky(const Material& sky);

private:
    void GatherLights(const Frustum& view, int shadowMapSize);
    void FitShadows(float strength, int mapSize);
    void AddRenderer(const RendererSet::Found& found);

    const Camera& m_camera;
    RenderPass& m_pass;
};
