#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

// The air and the sky of a place, and the light that comes from all round.
struct Atmosphere {
    Color ambientSky{0.46f, 0.5f, 0.6f};  // on what faces up
    Color ambientGround{0.26f, 0.24f, 0.24f};

    bool fog = false;
    Color fogColor{0.75f, 0.78f, 0.82f};
    float fogStart = 20;  // metres
    float fogEnd = 400;

    // The sky rises from the fog's colour, so that far things melt into it.
    bool sky = false;
    Color skyLow{0.62f, 0.72f, 0.85f};
    Color skyHigh{0.22f, 0.38f, 0.66f};
    float sunGlow = 0.5f;  // how far the sun colours the sky and the fog round it
    float sunSize = 2;     // degrees across; 0 for no disc
};

// Gives a scene its atmosphere. A camera takes the one enabled last among those for a layer that it sees.
class Environment final : public Component, public Atmosphere {
public:
    static void Describe(Fields<Environment>& f);
    static Environment* For(LayerMask seen = LayerMask::Everything());

    Environment() { fog = sky = true; }

    void OnEnabled() override;
    void OnDisabled() override;

    LayerMask layers = LayerMask::Everything();
};
