// A missile's tube of smoke: thin and glowing at the front, where u is 1, and swelling as it fades behind.
#include "Common"
#include "combat/Heat"
#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off

uniform vec4 _Color;
varying vec4 v_color;

#pragma vertex
void main() {
    const float kSwell = 0.7;  // metres
    float young = a_uv.x;
    vec3 position = WorldPosition();
    position += a_normal * (kSwell * (1.0 - young) * (1.0 + 0.35 * sin(dot(position, vec3(1.9, 2.3, 1.7)))));
    vec3 smoke = _Color.rgb * (0.85 + 0.15 * dot(a_normal, u_toSun));
    v_color = vec4(Fogged(Flame(smoke, young * 4.0 - 3.3), position), 0.75 * young);
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() { o_color = v_color; }
