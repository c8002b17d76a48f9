#pragma once

#include <vector>

#include "engine/scene/Component.h"

class CanvasGroup;
class Image;

// A duel's ring that runs down over and over, in unscaled time, for a tutorial to point at.
class HUDAnimatedMeleeIndicator final : public Component {
public:
    static void Describe(Fields<HUDAnimatedMeleeIndicator>& f);

    void RestartAnim() { m_fTimer = m_fFirePulseTimer = 1; }

    void OnFrame(float dt) override;

private:
    Ref<CanvasGroup> m_CanvasGroup;
    Ref<Image> m_Ring;
    Ref<SceneObject> m_IconParent;
    std::vector<Ref<Image>> m_aChevrons;
    std::vector<Ref<SceneObject>> m_aChevronRotations;  // four

    float m_fFade = 0;
    float m_fTimer = 1;  // seconds
    float m_fFirePulseTimer = 1;
};
