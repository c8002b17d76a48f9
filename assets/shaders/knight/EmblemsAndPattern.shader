// The second pass: the pattern in the secondary colour, wherever the layout allows it, and the emblem over that.
#pragma blend Premultiplied
#pragma colorWrite Rgb
#include "knight/Bake"

#pragma fragment
uniform sampler2D _PatternTex;
uniform sampler2D _PatternMask;
uniform sampler2D _TrimMask;
uniform sampler2D _SecondaryCol;
uniform sampler2D _EmblemOverlay;
uniform sampler2D _EmblemMask;

void main() {
    float cut = Masked(_EmblemMask);
    vec4 secondary = Paint(_SecondaryCol, PixelOf(_MainTex).g);
    secondary.a *= Masked(_PatternTex) * Masked(_PatternMask) * (1.0 - Masked(_TrimMask)) * (1.0 - cut);
    vec4 emblem = PixelOf(_EmblemOverlay);
    o_color = mix(vec4(secondary.rgb, 1.0) * secondary.a, vec4(emblem.rgb, 1.0), emblem.a * cut);
}
