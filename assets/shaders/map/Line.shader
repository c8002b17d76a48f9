// A line on the campaign map, drawn from its start as far as the length _RevealV, with a bright tip.
#include "Canvas"
#pragma default _RevealV 1000

uniform float _RevealV;

#pragma fragment
void main() {
    float ahead = _RevealV - v_uv.y;
    float edge = 1.0 - abs(v_uv.x * 2.0 - 1.0);
    float tip = 1.0 - clamp(ahead * 4.0, 0.0, 1.0);
    vec4 strip = texture(_MainTex, v_uv) * v_color;
    o_color = vec4(strip.rgb + tip * 0.4, strip.a * clamp(edge * 2.5, 0.0, 1.0) * step(0.0, ahead));
}
