// What a canvas draws with where a graphic has no material of its own.
#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off
#include "Common"

uniform sampler2D _MainTex;
varying vec2 v_uv;
varying vec4 v_color;

#pragma vertex
void main() {
    v_uv = a_uv;
    v_color = a_color * u_tint * vec4(vec3(1.0 + a_glow), 1.0);
    gl_Position = u_worldToClip * u_localToWorld * vec4(a_position, 1.0);
}

#pragma fragment
// Sprites are painted larger than they are shown; leaning to the larger mip level keeps their edges sharp.
const float kMipBias = -0.7;

void main() {
#ifdef TEXTURED
    o_color = texture(_MainTex, v_uv, kMipBias) * v_color;
#else
    o_color = v_color;
#endif
}
