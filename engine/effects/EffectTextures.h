#pragma once

#include <memory>

#include "engine/core/EnumNames.h"

class Texture;

// White pictures that particles, lines and trails can have without any file.
enum class EffectPicture {
    None,  // the material's own texture, or a plain square
    Glow,
    Disc,
    Ring,
    Star,
    Beam,  // bright along its middle, for lines and trails
};
ENUM_NAMES(EffectPicture, None, Glow, Disc, Ring, Star, Beam);

std::shared_ptr<Texture> TextureOf(EffectPicture picture);
