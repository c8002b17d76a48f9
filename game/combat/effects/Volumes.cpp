/*
 * Animates shells and trails by scaling their objects and passing fade values to their shaders.
 * Trigger starts a run, OnFrame advances it, and isPlaying tells the owner when it is over. Both
 * kinds draw through Show, which switches the renderer off whenever the values are those of rest,
 * so a volume is hidden before its run and after it.
 */
#include "game/combat/effects/Volumes.h"

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/shell/Global.h"

namespace volumes {
namespace {

// No opacity in x, and the end of the noise or growth in y. Show compares for exactly this pair.
constexpr Vec2 kAtRest{0, 1};

void Show(const SceneObject* volume, Vec2 params, Vec3 centre) {
    Renderer* renderer = volume ? volume->Get<Renderer>() : nullptr;
    if (!renderer) return;
    renderer->SetEnabled(params != kAtRest);  // its pixels would cost as much unseen
    renderer->values.SetVector("_EffectParams", {params, 0, 0});
    renderer->values.SetVector("_CentrePos", {centre, 0});
}

}  // namespace
}  // namespace volumes

void VolumeExplosion::Describe(Fields<VolumeExplosion>& f) {
    f.Base<Component>();
    FIELD(m_expandTime);
    FIELD(m_startScale);
    FIELD(m_endScale);
    FIELD(m_scale);
    FIELD(m_fade);
    FIELD(m_noiseBlend);
    FIELD(m_cameraFacing);
    FIELD(m_constrainX);
    FIELD(m_constrainY);
    FIELD(m_constrainZ);
}

void VolumeExplosion::OnCreated() {
    Object().SetLocalScale(Vec3(m_startScale));
    volumes::Show(&Object(), volumes::kAtRest, Object().Position());
    // Taken once, before FaceCamera can change the rotation, so repeated triggers do not add up.
    m_rotationOffset = Object().Euler();
}

void VolumeExplosion::Trigger() {
    isPlaying = true;
    timer = 0;
    Object().SetLocalScale(Vec3(m_startScale));
    volumes::Show(&Object(), {1, 1}, Object().Position());
    // Done only here: the shell does not follow the camera while it expands.
    if (m_cameraFacing) FaceCamera();
}

void VolumeExplosion::FaceCamera() {
    const Camera* camera = Global::GetMainCamera();
    if (!camera) return;
    Object().LookAt(camera->Object().Position());
    Vec3 turn = Object().Euler();
    // One axis at most is held, x before y before z. It is zeroed before the offset is added, so
    // it keeps its original angle: a turn of (30, 45, 0) held in x with an offset of (5, 10, 0)
    // gives (5, 55, 0).
    if (m_constrainX) {
        turn.x = 0;
    } else if (m_constrainY) {
        turn.y = 0;
    } else if (m_constrainZ) {
        turn.z = 0;
    }
    Object().SetEuler(turn + m_rotationOffset);
}

void VolumeExplosion::OnFrame(float dt) {
    if (!isPlaying) return;
    // Tested before the division, so an expand time of 0 ends the run at once, and t stays below
    // 1.
    if (timer >= m_expandTime) {
        isPlaying = false;
        timer = 0;
        return volumes::Show(&Object(), volumes::kAtRest, Object().Position());
    }
    const float t = timer / m_expandTime;
    Object().SetLocalScale(Vec3(Math::Lerp(m_startScale, m_endScale, m_scale.Evaluate(t))));
    volumes::Show(&Object(), {m_fade.Evaluate(t), m_noiseBlend.Evaluate(t)}, Object().Position());
    // Advanced after drawing, so the first frame shows the curves at 0.
    timer += dt;
}

void VolumeTrails::Describe(Fields<VolumeTrails>& f) {
    f.Base<Component>();
    FIELD(m_trails);
    FIELD(m_scale);
    FIELD(m_alpha);
    FIELD(m_animationTime);
    FIELD(m_minScale);
    FIELD(m_maxScale);
    FIELD(m_minStartDelay);
    FIELD(m_maxStartDelay);
}

void VolumeTrails::OnCreated() {
    m_growth.reserve(m_trails.size());
    for (const SceneObject* trail : m_trails) volumes::Show(trail, volumes::kAtRest, Object().Position());
}

void VolumeTrails::Trigger() {
    isPlaying = true;
    m_growth.clear();
    for (SceneObject* trail : m_trails) {
        // Empty trails get an entry too, because OnFrame pairs both lists by index.
        m_growth.push_back({.delay = SharedRandom::Range(m_minStartDelay, m_maxStartDelay)});
        if (trail) trail->SetLocalScale(m_minScale);
    }
    // Hides the trails again, in case the last run was cut short; each reappears when its delay is
    // over.
    OnCreated();
}

void VolumeTrails::OnFrame(float dt) {
    if (!isPlaying) return;
    // Lowered first and raised again by any trail that is not done, including one still waiting
    // out its delay.
    isPlaying = false;
    for (size_t i = 0; i < m_growth.size(); ++i) {
        SceneObject* trail = m_trails[i];
        Growth& growth = m_growth[i];
        const bool done = !trail || growth.grown >= m_animationTime;
        isPlaying |= !done;
        // A missing trail counts as done, so the lines below can use the pointer without a test.
        if (done || growth.waited <= growth.delay) {
            growth.waited += dt;
            volumes::Show(trail, volumes::kAtRest, Object().Position());
            continue;
        }
        const float t = growth.grown / m_animationTime;
        trail->SetLocalScale(Math::Lerp(m_minScale, m_maxScale, m_scale.Evaluate(t)));
        // Alpha is clamped because a curve may overshoot. The second value is below 1 here, so a
        // growing trail is never taken for one at rest.
        volumes::Show(trail, {Math::Clamp01(m_alpha.Evaluate(t)), t}, Object().Position());
        growth.grown += dt;
    }
}
