// Flames that climb behind a duel's prize, on a canvas. Global advances the two times, also while the game is paused.
#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off
#pragma default _Color #ffffff
#include "Common"

uniform vec4 _Color;
uniform float _PVPFlameScrollXUnscaledTime;  // wraps at 5
uniform float _PVPFlameScrollYUnscaledTime;  // wraps at 2.5
varying vec2 v_uv;
varying vec4 v_color;

#pragma vertex
void main() {
    v_uv = a_uv;
    v_color = a_color;
    gl_Position = u_worldToClip * u_localToWorld * vec4(a_position, 1.0);
}

#pragma fragment
void main() {
    const float kTurn = 6.2831853;
    float sway = sin(kTurn * (v_uv.y * 1.5 - _PVPFlameScrollYUnscaledTime * 0.8));
    float tongues = 0.6 + 0.25 * sin(kTurn * (v_uv.x * 4.0 + _PVPFlameScrollXUnscaledTime * 0.4) + sway * 1.5);
    float heat = clamp(1.0 - v_uv.y / tongues, 0.0, 1.0) * (1.0 - smoothstep(0.35, 0.5, abs(v_uv.x - 0.5)));
    o_color = vec4(_Color.rgb + heat * heat * 0.6, min(heat * 2.0, 1.0)) * v_color;
}
