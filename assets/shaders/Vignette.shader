// A backdrop on a canvas with a clear hole at `_MaskPos`.
#include "Canvas"
#include "Hole"
#pragma default _MaskPos 1.5385 0.8654 -0.2692 0.0673

uniform vec4 _MaskPos;

#pragma fragment
void main() {
    vec2 screen = (gl_FragCoord.xy - u_viewport.xy) / u_viewport.zw;
    o_color = vec4(texture(_MainTex, v_uv).rgb, Veil(screen, _MaskPos)) * v_color;
}
