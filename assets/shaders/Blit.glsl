// The vertex stage of whatever covers its target: see Graphics::Blit.

uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
varying vec2 v_uv;

#ifdef FRAGMENT
// Unfiltered, for a pass that keeps the size.
vec4 SourcePixel() { return texelFetch(_MainTex, ivec2(v_uv * _MainTex_TexelSize.zw), 0); }
#endif

#pragma vertex
void main() {
    v_uv = a_uv;
    gl_Position = vec4(a_position.xy * 2.0 - 1.0, 0.0, 1.0);
}
