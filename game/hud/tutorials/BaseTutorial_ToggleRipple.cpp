#include "game/hud/tutorials/BaseTutorial_ToggleRipple.h"

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/scene/SceneObject.h"

void BaseTutorial_ToggleRipple::RippleToggleParams::Describe(Fields<RippleToggleParams>& f) { FIELD(enable); }

void BaseTutorial_ToggleRipple::Describe(Fields<BaseTutorial_ToggleRipple>& f) {
    f.Base<ZRContextDependentObject>();
    FIELD(m_desktopMouse);
    FIELD(m_ipadPencil);
    FIELD(m_fingerTouch);
}

void BaseTutorial_ToggleRipple::Init() {
    m_myParticleSys = Object().Get<ParticleEmitter>();
    if (!m_myParticleSys) return;
    m_defaultEnableState = m_myParticleSys->playOnEnable;
    m_initialised = true;
}

void BaseTutorial_ToggleRipple::Refresh(ContextFlags flags) {
    if (flags.Mouse) return SwapState(m_desktopMouse);
    if (flags.iPadProPencilInUse) return SwapState(m_ipadPencil);
    if (flags.FingerTouch) return SwapState(m_fingerTouch);
    ResetState();
}

void BaseTutorial_ToggleRipple::SwapState(RippleToggleParams params) {
    if (!m_myParticleSys || m_myParticleSys->playOnEnable == params.enable) return;
    m_myParticleSys->playOnEnable = params.enable;
    if (!params.enable) m_myParticleSys->Stop();
}
