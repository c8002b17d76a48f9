// Picture and glow together.
#include "Blit"
#include "Dither"
#include "Glow"

uniform sampler2D _BloomTex;
uniform float _Vignette;

#pragma fragment
void main() {
    vec3 color = Burnt(SourcePixel().rgb + texture(_BloomTex, v_uv).rgb * kGlowRange);
    vec2 fromMiddle = v_uv - 0.5;
    float corner = 2.0 * dot(fromMiddle, fromMiddle);
    o_color = vec4(color * (1.0 - _Vignette * corner * corner) + Dither(gl_FragCoord.xy), 1.0);
}
