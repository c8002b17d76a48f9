#pragma once

#include "game/ui/widgets/ZRContextDependentObject.h"

class ParticleEmitter;

// Switches the ripple under a demonstrated tap on or off, by what the player is pointing with.
class BaseTutorial_ToggleRipple final : public ZRContextDependentObject {
public:
    struct RippleToggleParams {
        static void Describe(Fields<RippleToggleParams>& f);
        bool enable = false;
    };

    static void Describe(Fields<BaseTutorial_ToggleRipple>& f);

    void SwapState(RippleToggleParams params);
    void ResetState() { SwapState({m_defaultEnableState}); }

private:
    void Init() override;
    void Refresh(ContextFlags flags) override;

    RippleToggleParams m_desktopMouse, m_ipadPencil, m_fingerTouch;

    Ref<ParticleEmitter> m_myParticleSys;  // on its own object
    bool m_defaultEnableState = false;
};
