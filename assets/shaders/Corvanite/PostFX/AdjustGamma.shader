#include "Blit"

uniform float _OneOverGamma;

#pragma fragment
void main() {
    vec4 color = SourcePixel();
    o_color = vec4(pow(max(color.rgb, 1e-5), vec3(_OneOverGamma)), color.a);
}
