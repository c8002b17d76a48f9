// Three jagged strands that are pinned at both ends, and jump to new places many times a second.
#include "combat/Ribbon"

uniform float _AnimTime;  // seconds

#pragma vertex
void main() { PrepareRibbon(); }

#pragma fragment
vec3 Chance(vec3 at) { return fract(fract(at * 0.1031) * (at * 7.31 + 33.33) * fract(at * 0.0973 + 0.31)) * 2.0 - 1.0; }

vec3 Zigzag(vec3 at) { return mix(Chance(floor(at)), Chance(floor(at) + 1.0), fract(at)); }

void main() {
    const float kJumpsPerSecond = 18.0;
    vec3 seed = mod(floor(_AnimTime * kJumpsPerSecond), 61.0) * vec3(7.0, 11.0, 13.0) + vec3(3.0, 29.0, 71.0);
    float pinned = min(min(v_ribbon.z, _Control.z * 0.5 - v_ribbon.z) * 0.6 + 0.05, 1.0);
    vec3 strands = (Zigzag(v_ribbon.z * 0.35 + seed) * 0.55 + Zigzag(v_ribbon.z * 1.3 + seed) * 0.2) * pinned;
    vec3 away = abs(v_ribbon.y - strands * vec3(0.6, 1.0, 1.0));
    float core = dot(1.0 - smoothstep(vec3(0.02, 0.005, 0.005), vec3(0.08, 0.04, 0.03), away), vec3(1.0, 0.6, 0.4));
    float glow = max(1.0 - away.x * 1.8, 0.0);
    o_color = vec4((_Color.rgb * (glow * glow * 1.1 + core * 1.5) + core * 1.5) * u_tint.rgb, _Color.a * _Control.w);
}
