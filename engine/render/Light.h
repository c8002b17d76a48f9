#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

// A sun, shining along its object's +z, or a lamp. A camera takes the brightest sun that shines on a layer it sees;
// each thing takes the four lamps that reach it best.
class Light final : public Component {
public:
    enum class Kind { Directional, Point };
    friend ENUM_NAMES(Kind, Directional, Point);

    static void Describe(Fields<Light>& f);
    static const std::vector<Light*>& All();  // the running ones

    void OnEnabled() override;
    void OnDisabled() override;

    Kind kind = Kind::Directional;
    Color color = Color::White();
    float intensity = 1;
    float range = 10;      // metres, of a lamp
    bool shadows = false;  // of a sun
    float shadowStrength = 1;
    LayerMask layers = LayerMask::Everything();
};
