// What the passes that paint a knight share.
#include "Blit"

#ifdef FRAGMENT
// Where a primary or secondary ramp has its pure colour: the grey of a clean plate in a diffuse map.
const float kPlateGrey = 220.0 / 255.0;

// Sources are laid on pixel for pixel, and fetching them so is much the faster where the processor draws.
vec4 PixelOf(sampler2D source) { return texelFetch(source, ivec2(v_uv * vec2(textureSize(source, 0))), 0); }

// A mask is white where it holds; black and clear both count as nothing.
float Masked(sampler2D mask) {
    vec4 pixel = PixelOf(mask);
    return pixel.r * pixel.a;
}

// The paint for that grey, with an alpha of 0 when there is no ramp: a missing texture is a single white pixel.
vec4 Paint(sampler2D ramp, float grey) {
    int width = textureSize(ramp, 0).x;
    return vec4(texelFetch(ramp, ivec2(min(int(grey * float(width)), width - 1), 0), 0).rgb, float(width > 1));
}
#endif
