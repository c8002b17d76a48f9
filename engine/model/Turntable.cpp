/*
 * Copies a chosen template into the scene and circles a camera round it. Choose must run before
 * the first frame, since it leaves the path in a per-run record that OnFirstFrame reads. After
 * that, each late frame turns input into angles and zoom, then works out the camera's place from
 * them and the measured bounds.
 */
#include "engine/model/Turntable.h"

#include <fmt/format.h>

#include <cmath>
#include <filesystem>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"

namespace {

constexpr float kDegreesPerPixel = 0.3f;
constexpr float kZoomPerNotch = 0.88f;

// Outlives the scene, which is loaded anew whenever a file changes.
struct TurntableSubject {
    std::string path;
};

Bounds BoundsOfMeshes(const SceneObject& root) {
    std::optional<Bounds> all;
    // Starts from the first renderer's own box, so the world's origin is not drawn in. Without
    // meshes a box around the root stands in.
    for (const MeshRenderer* renderer : root.GetAllBelow<MeshRenderer>())
        (all ? *all : all.emplace(renderer->WorldBounds())).Encapsulate(renderer->WorldBounds());
    return all.value_or(Bounds{root.Position(), Vec3(2)});
}

}  // namespace

void Turntable::Describe(Fields<Turntable>& f) {
    f.Base<Component>();
    f.Field("floor", &Turntable::m_floor);
    f.Field("turnRate", &Turntable::m_turnRate);
}

bool Turntable::Choose(std::string_view file) {
    // Leading folders are dropped one by one until a template fits: "assets/models/props/Crate",
    // "models/props/Crate", "props/Crate". On failure the earlier choice stays.
    std::string path = std::filesystem::path(file).replace_extension().string();
    while (!Assets::Exists<Template>(path) && path.find('/') != path.npos) path.erase(0, path.find('/') + 1);
    if (!Assets::Exists<Template>(path)) {
        Log::Error(fmt::format("there is no model or template {} among the assets", file));
        return false;
    }
    PerRun<TurntableSubject>().path = path;
    return true;
}

void Turntable::OnFirstFrame() {
    const SceneObject* original = Template::Find(PerRun<TurntableSubject>().path);
    if (!original) return;
    m_subject = &original->Copy();
    m_subject->SetActive(true);
    m_bounds = BoundsOfMeshes(*m_subject);
    if (m_floor) {
        m_floor->SetPosition({m_bounds.center.x, std::min(m_bounds.Min().y, 0.f), m_bounds.center.z});
        m_floor->SetLocalScale(Vec3(glm::length(m_bounds.extents)));
    }
    // From here on the centre is relative to the subject. The floor above needs it in world space,
    // so this comes last.
    m_bounds.center -= m_subject->Position();
}

void Turntable::OnLateFrame(float dt) {
    Camera* camera = Object().Get<Camera>();
    if (!m_subject || !camera) return;
    Steer(dt);

    const float radius = std::max(glm::length(m_bounds.extents), 0.01f);
    // Fits a sphere round the bounds into the view: radius 1 and a field of view of 60 degrees
    // give a distance of 2 at zoom 1.
    const float distance = m_zoom * radius / std::sin(camera->fieldOfView / 2 * Math::kRadiansPerDegree);
    const Quat view = Math::FromEuler({m_angles, 0});
    Object().SetPlace(m_subject->Position() + m_bounds.center - view * Math::kForward * distance, view);
    camera->nearClip = distance / 50;
    camera->farClip = distance + 10 * radius;
}

void Turntable::Steer(float dt) {
    if (Input::IsHeld(MouseButton::Left)) {
        m_dragged = true;
        m_angles += Vec2(-Input::MouseDelta().y, Input::MouseDelta().x) * kDegreesPerPixel;
        // Stops short of straight up and down, where the heading would lose its meaning.
        m_angles.x = Math::Clamp(m_angles.x, -89.f, 89.f);
    }
    if (!m_dragged) m_angles.y += m_turnRate * dt;
    // Notches multiply, so two bring the camera to 0.77 of its distance and two back undo them,
    // within the limits.
    m_zoom = Math::Clamp(m_zoom * std::pow(kZoomPerNotch, Input::Wheel().y), 0.05f, 4.f);
}
