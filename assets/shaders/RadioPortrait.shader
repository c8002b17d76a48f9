// A speaker's face as the radio brings it: scan lines, and a grain that is laid anew in every frame.
#include "Canvas"
#pragma default _NoiseOfsAndScale 2 3 0 0

uniform vec4 _NoiseOfsAndScale;  // the grain's scale, then its offset

#pragma fragment
void main() {
    vec2 cell = floor(v_uv * _NoiseOfsAndScale.xy * 32.0) + _NoiseOfsAndScale.zw * 97.0;
    float grain = fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453) - 0.5;
    float lines = 0.95 + 0.05 * sin(v_uv.y * 220.0);
    vec4 face = texture(_MainTex, v_uv);
    o_color = vec4(face.rgb * lines + grain * 0.07, face.a) * v_color;
}
