// A bell seven steps of `_SampleOfs` wide, out of four filtered looks.
#include "Blit"
#include "Glow"

uniform vec2 _SampleOfs;
uniform float _Multiplier;  // 1/6 keeps the brightness
uniform float _Desaturate;
uniform vec3 _Tint;

vec3 BothSides(float steps) {
    return texture(_MainTex, v_uv + _SampleOfs * steps).rgb + texture(_MainTex, v_uv - _SampleOfs * steps).rgb;
}

vec3 SixLooks() { return 2.0 * BothSides(0.6) + BothSides(2.3); }

#pragma pass
#pragma fragment
void main() { o_color = vec4(SixLooks() / 6.0, 1.0); }

// The last pass of a glow also gives it its strength and colour.
#pragma pass
#pragma fragment
void main() {
    vec3 color = SixLooks() * _Multiplier;
    o_color = vec4(mix(color, vec3(Luma(color)), _Desaturate) * _Tint, 1.0);
}
