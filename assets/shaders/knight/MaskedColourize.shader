// The first pass of a knight's own paint: primary colour and trim. Trim gives way to an emblem.
#include "knight/Bake"

#pragma fragment
uniform sampler2D _BaseColMask;
uniform sampler2D _SpecMap;
uniform sampler2D _TrimMask;
uniform sampler2D _EmblemMask;
uniform sampler2D _PrimaryCol;
uniform sampler2D _TrimCol;

void main() {
    const float kTrimGrey = 180.0 / 255.0;  // where a trim ramp has its pure colour
    vec3 color = PixelOf(_MainTex).rgb;
    vec4 primary = Paint(_PrimaryCol, color.g);
    vec4 trim = Paint(_TrimCol, color.g * kTrimGrey / kPlateGrey);
    color = mix(color, primary.rgb, primary.a * Masked(_BaseColMask));
    color = mix(color, trim.rgb, trim.a * Masked(_TrimMask) * (1.0 - Masked(_EmblemMask)));
    o_color = vec4(color, Masked(_SpecMap));
}
