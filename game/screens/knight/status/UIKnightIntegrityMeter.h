#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;

// A small knight in the colour of its soundness, which glows the faster the worse it is. In a mission it only shows, in
// the place of the usual sign, when the knight is weakened.
class UIKnightIntegrityMeter final : public Component {
public:
    enum State { FullStrength, Reduced, NearCritical, Critical };

    static void Describe(Fields<UIKnightIntegrityMeter>& f);
    static State StateOf(float integrity);

    static void RepairKnight();

    void OnFrame(float dt) override;

private:
    static constexpr float c_glowRateYellow = 3;  // radians per second
    static constexpr float c_glowRateOrange = 6;
    static constexpr float c_glowRateRed = 12;

    static State StateInMission();  // an event weakens no knight
    void ShowInHud(bool visible);

    Ref<Image> m_outerImage, m_innerImage, m_glowImage;
    Ref<Image> m_KnightHead;               // the usual sign
    std::vector<Color> m_integrityColors;  // by State
    bool m_isInGameplayHud = false;

    float m_integrity = -1;
    State m_iState = FullStrength;
    bool m_isVisible = false;
};
