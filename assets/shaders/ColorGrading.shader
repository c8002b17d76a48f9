#include "Blit"
#include "Glow"

uniform float _Saturation;
uniform float _Contrast;
uniform vec3 _Shadows;
uniform vec3 _Highlights;

#pragma fragment
void main() {
    vec3 color = SourcePixel().rgb;
    float luma = Luma(color);
    color = mix(vec3(luma), color, _Saturation) * mix(_Shadows, _Highlights, min(luma, 1.0));
    o_color = vec4(max((color - 0.5) * _Contrast + 0.5, 0.0), 1.0);
}
