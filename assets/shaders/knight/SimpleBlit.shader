// A livery that comes ready painted.
#include "knight/Bake"

#pragma fragment
uniform sampler2D _SpecMap;

void main() { o_color = vec4(PixelOf(_MainTex).rgb, Masked(_SpecMap)); }
