// The last pass of ZRMultiPostFX.
#include "Blit"
#include "Dither"
#include "Glow"
#include "Hole"

uniform sampler2D _BloomTex;
uniform sampler2D _BlurTex;
uniform sampler2D _BlurMaskTex;
uniform vec4 _BlurMaskPos;
uniform float _BlurMaskAlpha;
uniform sampler2D _LUTTex;
uniform vec4 _LUTTex_TexelSize;
uniform float _LUTStrength;

#pragma fragment
float Mask() {
#ifdef ROUND_MASK
    return Veil(v_uv, _BlurMaskPos);
#else
    return textureLod(_BlurMaskTex, clamp(v_uv * _BlurMaskPos.xy + _BlurMaskPos.zw, 0.01, 0.99), 0.0).r;
#endif
}

// Red runs across each square, green up it, and blue from square to square.
vec3 LookedUp(vec3 color) {
    float side = _LUTTex_TexelSize.w;
    vec3 cell = clamp(color, 0.0, 1.0) * (side - 1.0);
    float square = min(floor(cell.b), side - 2.0);
    vec2 uv = (cell.rg + vec2(square * side + 0.5, 0.5)) * _LUTTex_TexelSize.xy;
    vec2 next = uv + vec2(side * _LUTTex_TexelSize.x, 0.0);
    return mix(textureLod(_LUTTex, uv, 0.0).rgb, textureLod(_LUTTex, next, 0.0).rgb, cell.b - square);
}

void main() {
    vec3 color = SourcePixel().rgb;
#ifdef APPLY_MASKEDBLUR
    color = mix(color, texture(_BlurTex, v_uv).rgb, clamp(Mask() * _BlurMaskAlpha, 0.0, 1.0));
#endif
#ifdef APPLY_BLOOM
    color = Burnt(color + texture(_BloomTex, v_uv).rgb * kGlowRange) + Dither(gl_FragCoord.xy);
#endif
#ifdef APPLY_LUT
    color = mix(color, LookedUp(color), _LUTStrength);
#endif
    o_color = vec4(color, 1.0);
}
