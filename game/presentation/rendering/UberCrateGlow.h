#pragma once

#include <vector>
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class ClipPlayer;
class Renderer;

// Lets a crate's glows flare up with the clip that is played on its object.
class UberCrateGlow final : public Component {
public:
    static void Describe(Fields<UberCrateGlow>& f);

    void OnCreated() override;
    void OnLateFrame(float dt) override;

    std::vector<Ref<Renderer>> m_glowObjects;
    Curve m_alphaCurve;  // over the clip, from 0 to 1

private:
    float Alpha() const;

    Ref<ClipPlayer> m_Animation;
};
