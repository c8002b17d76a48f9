#pragma once

#include <array>
#include <memory>

#include "engine/core/EnumNames.h"
#include "engine/core/Recycled.h"
#include "engine/effects/EffectTextures.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

class ParticleEmitter;
class Sprite;
template <class T>
class Fields;

// How a particle is shown as a flat picture, in the scene or in a canvas.
struct ParticleLook {
    enum class Facing {
        Viewer,
        Travel,  // to the viewer as well, but drawn out along its way: sparks, rain
        Up,      // lying flat: rings on the ground
    };
    friend ENUM_NAMES(Facing, Viewer, Travel, Up);

    struct Quad {
        std::array<Vec3, 4> corners;  // in the world, clockwise from the lower left
        Color32 color;
    };

    static void Describe(Fields<ParticleLook>& f);

    RecycledVector<Quad> Quads(const ParticleEmitter& emitter, Quat viewer) const;
    std::array<Vec2, 4> CornerUvs() const;
    std::shared_ptr<Texture> GetTexture() const;

    EffectPicture picture = EffectPicture::Glow;
    std::shared_ptr<Sprite> sprite;  // in place of the picture
    Facing facing = Facing::Viewer;
    float stretch = 0.05f;  // seconds of its way that a particle covers when it faces Travel
    float nearer = 0;       // share of its size by which it is drawn towards the viewer, lest the ground cut it
};
