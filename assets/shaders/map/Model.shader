// The solid part of the campaign map's models. Whatever a thing is painted, it looks cut from one piece of light; only
// what glows keeps its colour.
#pragma queue Transparent-20
#pragma blend Alpha
#include "Common"
#pragma rigidUnless
#pragma default _Color #7fa6b8
#pragma default _MapAlpha 1

uniform vec4 _Color;
uniform float _MapAlpha;  // how much of the model there is
varying vec4 v_color;

#pragma vertex
void main() {
    vec3 position = WorldPosition(), normal = WorldNormal();
    float facing = clamp(dot(normal, normalize(u_eye - position)), 0.0, 1.0);
    float edge = (1.0 - facing) * (1.0 - facing);
    float light = 0.42 + 0.75 * max(dot(normal, normalize(vec3(-0.5, 0.75, -0.45))), 0.0) + 0.35 * edge;
    float paint = 0.1 + 1.25 * dot(a_color.rgb, vec3(0.35, 0.5, 0.15));
    vec3 glow = a_color.rgb * max(a_glow - 0.5, 0.0);
    v_color = vec4(_Color.rgb * u_tint.rgb * (paint * light) + glow, _MapAlpha * _MapAlpha);
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() { o_color = v_color; }
