/*
 * Moves a figure between its Animator and a ClipPlayer, with only one of them enabled at a time.
 * The joints are listed once at creation. On the way out of a duel their last pose is captured,
 * and OnLateFrame mixes it into the Animator's pose with a falling weight.
 */
#include "game/player/melee/MeleeAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"

void MeleeTransform::Capture() {
    if (!t) return;
    localPosition = t->LocalPosition();
    localScale = t->LocalScale();
    localRotation = t->LocalRotation();
}

void MeleeTransform::Blend(float fWeight) const {
    if (!t) return;
    t->SetLocalScale(Math::Lerp(t->LocalScale(), localScale, fWeight));
    t->SetLocalPosition(Math::Lerp(t->LocalPosition(), localPosition, fWeight));
    t->SetLocalRotation(Math::Slerp(t->LocalRotation(), localRotation, fWeight));
}

void MeleeAnimator::Describe(Fields<MeleeAnimator>& f) { f.Base<Component>(); }

void MeleeAnimator::OnCreated() {
    m_Animator = Object().Get<Animator>();
    m_Animation = &Object().GetOrAdd<ClipPlayer>();
    Enter(ECharacterAnimMode::Animator_Shooting);
    ListTransformsBelow(Object());
    CaptureTransforms();
}

void MeleeAnimator::ListTransformsBelow(const SceneObject& parent) {
    for (SceneObject* child : parent.Children()) {
        // The figure's own object is not listed, so a blend moves its joints but not its place.
        m_Transforms.push_back({.t = child});
        ListTransformsBelow(*child);
    }
}

void MeleeAnimator::Enter(ECharacterAnimMode mode) {
    m_eAnimMode = mode;
    if (m_Animator) m_Animator->SetEnabled(mode == ECharacterAnimMode::Animator_Shooting);
    if (m_Animation) m_Animation->SetEnabled(mode == ECharacterAnimMode::Legacy_Melee);
}

ClipPlayer& MeleeAnimator::SwitchToMelee() {
    // This destroys the old ClipPlayer, so callers should use the one returned here, not one kept
    // from before. Enter comes later, so that it enables the new one.
    FlushAnimations();
    CaptureTransforms();
    m_vPreMeleePos = Object().LocalPosition();
    Object().SetPlace(m_vMeleeOriginPos, m_qMeleeOriginRotation);
    Enter(ECharacterAnimMode::Legacy_Melee);
    // A blend still running from the last duel would pull the joints away from the clips.
    EndBlend();
    return *m_Animation;
}

void MeleeAnimator::SwitchFromMelee(bool bWithBlend) {
    // The pose has to be captured before the Animator is enabled and moves the joints.
    CaptureTransforms();
    Enter(ECharacterAnimMode::Animator_Shooting);
    m_fAnimModeBlend = bWithBlend ? 1 : 0;
}

void MeleeAnimator::FlushAnimations() {
    if (m_Animation) m_Animation->DestroyNow();
    m_Animation = &Object().Add<ClipPlayer>();
}

void MeleeAnimator::CaptureTransforms() {
    for (MeleeTransform& joint : m_Transforms) joint.Capture();
}

void MeleeAnimator::SetMeleeOrigin(Vec3 position, Quat rotation) {
    m_vMeleeOriginPos = position;
    m_qMeleeOriginRotation = rotation;
}

void MeleeAnimator::OnLateFrame(float dt) {
    if (m_fAnimModeBlend <= 0) return;
    for (const MeleeTransform& joint : m_Transforms) joint.Blend(m_fAnimModeBlend);
    // From a weight of 1, the blend lasts about two thirds of a second.
    m_fAnimModeBlend -= dt * m_fBlendSpeed;
}
