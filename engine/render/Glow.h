#pragma once

#include "engine/math/Color.h"
#include "engine/math/Math.h"

class Material;
class RenderTexture;
class Texture;

// The light that spills from what is bright in a picture: the first half of any bloom. Its materials are of the shaders
// "engine/Bright" and "engine/Blur", or of ones that include them.
struct Glow {
    // Leaves the glow in `buffer`. `scratch` has the same size.
    void Render(Texture& source, RenderTexture& buffer, RenderTexture& scratch, Material& bright, Material& blur) const;

    // Across and then down, `passes` times, from `source` into `buffer`; the two may be one.
    static void Blur(Texture& source, RenderTexture& buffer, RenderTexture& scratch, Material& blur, int passes,
                     float spread);

    float threshold = 1;
    Vec2 sampleOffset;  // how far to each side the source is looked at, as a fraction of its size
    int passes = 2;     // with none it is neither blurred nor coloured
    float spread = 1;   // texels of the buffer
    float strength = 1;
    float desaturate = 0;
    Color tint = Color::White();
};
