#include "game/player/PlayerCameraAnimator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"

void PlayerCameraAnimator::Describe(Fields<PlayerCameraAnimator>& f) {
    f.Base<Component>();
    FIELD(m_CameraPosObj);
    FIELD(m_Animation);
    FIELD(m_FoV);
}

void PlayerCameraAnimator::ResetAnimations() {
    SceneObject& owner = m_Animation ? m_Animation->Object() : Object();
    if (m_Animation) m_Animation->DestroyNow();
    m_Animation = &owner.Add<ClipPlayer>();
}

void PlayerCameraAnimator::ResetNodeThatShouldntReallyHaveBeenAnimated() {
    SceneObject* node = m_CameraPosObj ? m_CameraPosObj->Parent() : nullptr;
    if (!node) return;
    node->SetLocalRotation({});
    node->SetLocalPosition({});
}
