// What the passes that paint a knight share.
#include "Blit"

#ifdef FRAGMENT
// Where a primary or secondary ramp has its pure colour: the grey of a clean plate in a diffuse map.
const float kPlateGrey = 220.0 / 255.0;

// A mask is white where it holds; black and clear both count as nothing.
float Masked(sampler2D mask) {
    vec4 pixel = texture(mask, v_uv);
    return pixel.r * pixel.a;
}

// The paint for that grey, with an alpha of 0 when there is no ramp: a real one begins black, a missing one is white.
vec4 Paint(sampler2D ramp, float grey) {
    return vec4(texture(ramp, vec2(grey, 0.5)).rgb, step(texelFetch(ramp, ivec2(0), 0).r, 0.5));
}
#endif
