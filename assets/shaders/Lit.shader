// The shader of the world. It counts as rigid in the wind too, which hardly turns a face.
#include "Surface"
#include "Lighting"
#include "World"
#include "Wear"
#pragma rigidUnless
#pragma default _Shine 0.12
#pragma default _Rim 0.12

uniform vec3 _Emission;
uniform float _Shine;
uniform float _Rim;
uniform float _Fill;       // of units, which have DAMAGE
uniform float _LightsOut;  // 1 in a wreck, whose lamps are dead
varying float v_glow;

// Of a plain surface with small faces only shadows and lamps are left for the pixels, which saves half of their time.
#if defined(SMALL_FACES) && !defined(TEXTURED) && !defined(LIGHTMAP) && !defined(DAMAGE) && !defined(DISSOLVE)
#define LIT_AT_CORNERS 1
varying vec4 v_shaded;   // the colour without sun and lamps
varying vec4 v_sunlit;   // what the sun adds, and how far inside the shadows' ball it is
varying vec3 v_lamplit;  // what a white lamp adds
#endif

#pragma vertex
void main() {
    vec3 position = Blown(WorldPosition());
    vec3 normal = WorldNormal();
    PrepareSurface();
    PrepareLight(position, normal);
    PrepareWear();
    v_color.rgb = mix(Covered(v_color.rgb, normal), v_color.rgb, min(a_glow, 1.0));
    v_color.rgb *= mix(PlaceTint(position), vec3(1.0), min(a_glow, 1.0));
    v_ambient += VertexLight(position, normal);
#ifdef DAMAGE
    v_ambient += _Fill * FillLight(position, normal);
#endif
    v_glow = a_glow;
#ifdef DISSOLVE
    v_color.rgb *= 1.0 - 0.9 * _LightsOut * min(a_glow, 1.0);
    v_glow *= 1.0 - _LightsOut;
#endif
    gl_Position = u_worldToClip * vec4(position, 1.0);

#ifdef LIT_AT_CORNERS
    float unglowing = max(1.0 - a_glow, 0.0), seen = unglowing * (1.0 - v_fog.a);
    vec3 shaded = OfAmbient(v_color.rgb, v_exposure, v_ambient, _Rim) * unglowing + v_color.rgb * a_glow + _Emission;
    v_shaded = vec4(Fogged(shaded), clamp(v_color.a, 0.0, 1.0));
    v_sunlit = vec4(OfSun(v_color.rgb, v_exposure, _Shine) * seen, v_exposure.w);
    v_lamplit = v_color.rgb * seen;
#endif
}

#pragma fragment
void main() {
#ifdef LIT_AT_CORNERS
    o_color = v_shaded + vec4(v_sunlit.rgb * Sunlit(v_sunlit.w) + v_lamplit * LampLight(v_normal), 0.0);
#else
    vec4 surface = SurfaceColor();
    vec3 emission = _Emission + Wear(surface.rgb);
    // What glows takes that much less from other lights, and so keeps its hue in sun and in shadow.
    vec3 color = Shade(surface.rgb, _Shine, _Rim) * max(1.0 - v_glow, 0.0) + surface.rgb * v_glow + emission;
    o_color = vec4(Fogged(color), clamp(surface.a, 0.0, 1.0));
#endif
}
