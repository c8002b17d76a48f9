#pragma once

#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

class Camera;

// Freezes the game, silent and without a camera, while something that is not its own covers the screen.
class ThirdPartyGamePause final : public Component {
public:
    static void Describe(Fields<ThirdPartyGamePause>& f);
    static ThirdPartyGamePause* GetInstance() { return s_instance; }  // the first one made

    // Frozen twice it thaws at once.
    void PauseGameContext();
    void ResumeGameContext();

    Signal<> OnPauseGameContext, OnResumeGameContext;

    void OnCreated() override;

private:
    static float TimeScaleAfter(float scaleBefore);

    static inline Ref<ThirdPartyGamePause> s_instance;

    bool m_isFrozen = false;
    float m_timeScaleBefore = 1;
    std::vector<Ref<Camera>> m_cameras;  // those that were switched off
};
