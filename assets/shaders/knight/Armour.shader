// A knight and its wargear. Until it is dressed it shows the model's own colours. Then the main coat shows the baked
// texture, the second coat and the trim each show one swatch of it, and bare metal stays as it is.
#include "Surface"
#include "Lighting"
#include "World"
#include "Wear"
#pragma rigidUnless
#pragma default _Shine 0.35
#pragma default _Rim 0.3
#pragma default _Fill 0.5
#pragma default _Swatches 0.0625 0.953 0.1875 0.953

uniform vec4 _Swatches;  // the uv of the second coat, and of the trim
uniform vec3 _FEGlow;
uniform float _Shine;
uniform float _Rim;
uniform float _Fill;
varying float v_glow;
varying float v_painted;

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    vec3 normal = WorldNormal();
    PrepareSurface();
    PrepareLight(position, normal);
    PrepareWear();
    v_painted = 0.0;
#ifdef TEXTURED
    float coat = a_extra.x, shade = a_extra.y;
    if (coat > 0.5) {
        v_painted = 1.0;
        v_color.rgb = shade * _Color.rgb * u_tint.rgb;
    }
    if (coat > 1.5) v_uv = coat > 2.5 ? _Swatches.zw : _Swatches.xy;
#endif
    v_color.rgb *= mix(PlaceTint(position), vec3(1.0), min(a_glow, 1.0));
    v_ambient += VertexLight(position, normal) + _Fill * FillLight(position, normal);
    v_glow = a_glow;
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() {
    vec3 albedo = v_color.rgb;
    float shine = _Shine;
#ifdef TEXTURED
    vec4 paint = mix(vec4(1.0, 1.0, 1.0, 0.5), texture(_MainTex, v_uv), v_painted);
    albedo *= paint.rgb;
    shine *= 2.0 * paint.a;
#endif
    vec3 emission = Wear(albedo);
#if defined(MAGMA_FX_ON) && defined(DAMAGE)
    float crack = 1.0 - smoothstep(0.0, 0.012, abs(Blotches(v_wear * 1.3) - 0.42));
    emission += _EmberColor * (crack * v_painted * (0.3 + 0.12 * sin(u_time.x * 1.6 + v_wear.y * 2.0)));
#endif
#ifdef FRONTEND_FX
    emission += _FEGlow * 0.55;
#endif
    vec3 color = Shade(albedo, shine, _Rim) * max(1.0 - v_glow, 0.0) + albedo * v_glow + emission;
    o_color = vec4(Fogged(color), 1.0);
}
