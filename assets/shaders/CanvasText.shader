// Letters from a distance field, which reads 0.5 on their edge. a_uv2 moves that edge outwards (x) and blurs it (y).
#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off
#include "Common"

uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
varying vec2 v_texel;
varying vec2 v_edge;
varying vec4 v_color;

#pragma vertex
void main() {
    v_texel = a_uv * _MainTex_TexelSize.zw;
    v_edge = a_uv2;
    v_color = a_color * u_tint;
    gl_Position = u_worldToClip * u_localToWorld * vec4(a_position, 1.0);
}

#pragma fragment
const float kFieldPerTexel = 1.0 / 16.0;  // from FontFace::kSpread
const float kWeight = 0.08;               // pixels; without it thin strokes of small text fade

void main() {
    float fieldPerPixel = kFieldPerTexel * 0.5 * (length(dFdx(v_texel)) + length(dFdy(v_texel)));
    float blur = 0.6 * fieldPerPixel + v_edge.y;
    float edge = max(0.5 - v_edge.x - kWeight * fieldPerPixel, min(blur + 0.01, 0.5));
    float field = texture(_MainTex, v_texel * _MainTex_TexelSize.xy).r;
    o_color = vec4(v_color.rgb, v_color.a * smoothstep(edge - blur, edge + blur, field));
}
