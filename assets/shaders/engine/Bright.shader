// Keeps what is above the threshold, from four looks along the diagonals.
#include "Blit"
#include "Glow"

uniform float _Threshold;
uniform vec2 _SampleOfs;

#pragma fragment
vec3 Bright(float x, float y) {
    vec3 color = clamp(texture(_MainTex, v_uv + vec2(x, y) * _SampleOfs).rgb, 0.0, 8.0);
    float peak = Peak(color);
    return color * (max(peak - _Threshold, 0.0) / (peak + 1e-4));
}

void main() {
    vec3 color = (Bright(1.0, 1.0) + Bright(-1.0, 1.0) + Bright(1.0, -1.0) + Bright(-1.0, -1.0)) / (4.0 * kGlowRange);
    o_color = vec4(color / max(Peak(color), 1.0), 1.0);
}
