/*
 * Holds small components that each adjust one visual property of their object or of listed
 * renderers: a glow's pose, a glow's opacity, a texture's offset and a renderer's sorting. The
 * first three work anew in every frame from state they keep, while the sorting is applied once, on
 * the first frame. Empty entries in the renderer lists are skipped.
 */
#include "game/presentation/rendering/RenderingHelpers.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void ZRCameraFacingGlow::Describe(Fields<ZRCameraFacingGlow>& f) {
    f.Base<Component>();
    FIELD(DistanceForward);
    FIELD(Rotate);
    FIELD(RotationSpeed);
}

// Must be paired with RestoreParentAfterBatching: a second call in between would overwrite the
// remembered parent with the temporary one.
void ZRCameraFacingGlow::StoreParentBeforeBatching(SceneObject* temporaryParent) {
    m_realParent = Object().Parent();
    Object().SetParent(temporaryParent, Keep::LocalPlace);
}

void ZRCameraFacingGlow::RestoreParentAfterBatching() {
    Object().SetParent(m_realParent, Keep::LocalPlace);
    m_realParent = nullptr;
}

void ZRCameraFacingGlow::OnCreated() { m_pos = Object().LocalPosition(); }

void ZRCameraFacingGlow::OnFrame(float dt) {
    if (!m_Cam) m_Cam = Camera::Main();
    SceneObject& glow = Object();
    if (!m_Cam || !glow.Parent()) return;

    // Starts from the resting place stored on creation and not from the current position, which
    // already contains the last frame's shift towards the camera.
    const Vec3 anchor = glow.Parent()->PointToWorld(m_pos);
    const Vec3 toCamera = m_Cam->Object().Position() - anchor;
    glow.SetRotation(Math::LookRotation(toCamera));
    if (DistanceForward != 0)
        glow.SetPosition(anchor + glow.Forward() * std::min(glm::length(toCamera) / 2, DistanceForward));
    if (!Rotate) return;
    // The rotation was set afresh above, so the whole angle is turned each time, not just this
    // frame's share: 350 plus 18 degrees wraps to 8.
    m_fAngle = Math::Repeat(m_fAngle + RotationSpeed * dt, 360);
    glow.Turn(Math::AngleAxis(m_fAngle, Math::kForward));
}

void UberCrateGlow::Describe(Fields<UberCrateGlow>& f) {
    f.Base<Component>();
    FIELD(m_glowObjects);
    FIELD(m_alphaCurve);
}

void UberCrateGlow::OnCreated() { m_Animation = Object().Get<ClipPlayer>(); }

void UberCrateGlow::OnLateFrame(float) {
    if (!m_Animation) return;
    const Color color = Color::White().WithAlpha(Alpha());
    for (Renderer* glow : m_glowObjects)
        if (glow) glow->OwnMaterial().SetMainColor(color);
}

// The last enabled state in the list decides. At time 0 or 1 exactly the alpha is 0, whatever the
// curve holds there.
float UberCrateGlow::Alpha() const {
    float time = 0;
    for (const ClipState& state : m_Animation->States())
        if (state.enabled) time = state.NormalizedTime();
    return time > 0 && time < 1 ? Math::Clamp01(m_alphaCurve.Evaluate(time)) : 0;
}

void UVScroll::Describe(Fields<UVScroll>& f) {
    f.Base<Component>();
    FIELD(m_Renderers);
    FIELD(m_USpeed);
    FIELD(m_VSpeed);
}

void UVScroll::OnFrame(float dt) {
    // Takes off one whole texture at most, which is enough while a frame moves the offset by no
    // more than one.
    const auto wrapped = [](float offset) { return offset > 1 ? offset - 1 : offset < -1 ? offset + 1 : offset; };
    m_scroll = {wrapped(m_scroll.x + dt * m_USpeed), wrapped(m_scroll.y + dt * m_VSpeed)};
    for (Renderer* renderer : m_Renderers)
        if (renderer) renderer->OwnMaterial().SetMainTextureOffset(m_scroll);
}

void ZRSetSortingLayer::Describe(Fields<ZRSetSortingLayer>& f) {
    f.Base<Component>();
    FIELD(m_sortingLayerName);
    FIELD(m_sortingOrder);
}

void ZRSetSortingLayer::ApplyLayer() {
    Renderer* renderer = Object().Get<Renderer>();
    if (!renderer) return;
    // An unknown layer name only causes a warning; the order below is still set.
    if (!m_sortingLayerName.empty() && !renderer->SetSortingLayer(m_sortingLayerName))
        Log::Warning(fmt::format("{}: no sorting layer '{}'", Object().Path(), m_sortingLayerName));
    renderer->sortingOrder = m_sortingOrder;
}
