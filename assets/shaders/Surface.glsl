// The colour of a surface before any light: vertex, renderer, material and texture.
#include "Common"
#pragma default _Color #ffffff

uniform vec4 _Color;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST;
varying vec4 v_color;
varying vec2 v_uv;

#ifdef VERTEX
void PrepareSurface() {
    v_color = a_color * _Color * u_tint;
    v_uv = a_uv * _MainTex_ST.xy + _MainTex_ST.zw;
}
#endif

#ifdef FRAGMENT
vec4 SurfaceColor() {
#ifdef TEXTURED
    return v_color * texture(_MainTex, v_uv);
#else
    return v_color;
#endif
}
#endif
