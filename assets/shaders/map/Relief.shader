// The campaign map's land: a relief of light, with a line at every step of its height and a grid drawn over it.
#include "Common"
#pragma rigidUnless
#pragma default _Color #0d2029
#pragma default _HighColor #235260
#pragma default _LineColor #6fd6e8
#pragma default _Steps 3
#pragma default _HalfSize 75 30 0 14

uniform vec4 _Color;
uniform vec4 _HighColor;
uniform vec4 _LineColor;
uniform float _Steps;     // lines for each metre of height
uniform vec4 _HalfSize;   // of the table, in x and z, and then its middle: the light fades towards its edges
varying vec3 v_position;  // in the model's space
varying vec3 v_color;
varying float v_light;
varying float v_sweep;

#pragma vertex
void main() {
    v_position = a_position;
    float slope = max(dot(WorldNormal(), normalize(vec3(-0.5, 0.75, -0.45))), 0.0);
    vec2 inside = clamp((_HalfSize.xy - abs(a_position.xz - _HalfSize.zw)) * vec2(0.3, 0.07), 0.0, 1.0);
    v_light = inside.x * inside.y;
    v_color = mix(_Color.rgb, _HighColor.rgb, clamp(a_position.y * 0.42, 0.0, 1.0)) * (0.35 + 0.85 * slope * slope);
    // Every ten seconds a band of light passes over the lines, from west to east.
    float behind = (fract(u_time.y * 0.1) * 3.0 - 1.5) * _HalfSize.x - a_position.x;
    v_sweep = behind > 0.0 ? exp2(-behind * 0.22) : exp2(behind * 2.0);
    gl_Position = u_worldToClip * u_localToWorld * vec4(a_position, 1.0);
}

#pragma fragment
float Line(float at, float width) {
    float change = fwidth(at);  // none where the land is flat, which may lie at the very height of a line
    return change > 0.0 ? clamp(width - abs(fract(at - 0.5) - 0.5) / change, 0.0, 1.0) : 0.0;
}

void main() {
    float contour = Line(v_position.y * _Steps, 1.1);
    float grid = max(Line(v_position.x * 0.25, 0.9), Line(v_position.z * 0.25, 0.9));
    o_color = vec4((v_color + _LineColor.rgb * ((0.3 + 0.45 * v_sweep) * contour + (0.1 + 0.3 * v_sweep) * grid)) * v_light, 1.0);
}
