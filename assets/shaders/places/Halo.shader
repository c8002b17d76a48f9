// The glow round a lamp, or the pool of light under it, on a panel with uv="0 0 1 1". Far cheaper than a real light.
#pragma queue Transparent
#pragma blend Additive
#pragma depthWrite false
#pragma cull Off
#include "Common"

uniform float _Flicker;  // the share of its light that comes and goes
varying vec4 v_color;
varying vec2 v_fromMiddle;

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    float phase = u_time.x * 9.0 + position.x * 0.3 + position.z * 0.2;
    float steady = 1.0 - _Flicker * (0.5 + 0.3 * sin(phase) + 0.2 * sin(phase * 2.7));
    v_color = vec4(a_color.rgb * u_tint.rgb, a_color.a * steady * (1.0 - 0.85 * FogAmount(position)));
    v_fromMiddle = a_uv * 2.0 - 1.0;
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() {
    float near = max(1.0 - dot(v_fromMiddle, v_fromMiddle), 0.0);
    o_color = vec4(v_color.rgb, v_color.a * near * near * near);
}
