// The one flame behind the sign of the knight that leads in fury.
#include "Canvas"
#pragma default _Color #ffffff

uniform vec4 _Color;

#pragma fragment
void main() {
    float sway = sin(v_uv.y * 9.0 - u_time.y * 9.0) * 0.09 * v_uv.y;
    float licks = 0.08 * sin(v_uv.x * 31.0 + u_time.y * 7.0) * v_uv.y;
    vec2 fromCore = vec2((v_uv.x - 0.5 + sway) * (2.0 + 1.6 * v_uv.y), (v_uv.y - 0.35) * (v_uv.y > 0.35 ? 1.6 : 2.9));
    float heat = clamp(1.0 - length(fromCore) + licks, 0.0, 1.0);
    o_color = vec4(_Color.rgb + heat * heat, min(heat * 3.0, 1.0)) * v_color;
}
