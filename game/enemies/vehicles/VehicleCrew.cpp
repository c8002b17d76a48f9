/*
 * Shows a crew figure and starts its clip when enabled, then watches the parent each frame and
 * hides the figure once the parent is dead.
 */
#include "game/enemies/vehicles/VehicleCrew.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"

void VehicleCrew::Describe(Fields<VehicleCrew>& f) {
    f.Base<Component>();
    FIELD(ParentObject);
    FIELD(KeyframeAnimator);
    FIELD(AnimID);
}

void VehicleCrew::OnEnabled() {
    // Without an animator or a matching clip the figure is still shown, only nothing is played.
    const int clip = KeyframeAnimator ? KeyframeAnimator->FindClip(AnimID, true) : -1;
    if (clip >= 0) KeyframeAnimator->Play(clip);
    Show(true);
}

void VehicleCrew::OnFrame(float) {
    // m_bAlive makes the hiding happen once; only OnEnabled brings the figure back.
    if (m_bAlive && ParentObject && ParentObject->IsDead()) Show(false);
}

void VehicleCrew::Show(bool alive) {
    m_bAlive = alive;
    if (auto* figure = Object().Get<Renderer>()) figure->SetEnabled(alive);
}
