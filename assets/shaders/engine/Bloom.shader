#include "Blit"
#include "Dither"

uniform float _Threshold;
uniform sampler2D _BloomTex;
uniform vec3 _BloomTint;
uniform float _Vignette;

float Peak(vec3 color) { return max(color.r, max(color.g, color.b)); }

// The mean of four filtered looks, `reach` texels out along the diagonals.
vec3 Around(float reach) {
    vec4 offset = _MainTex_TexelSize.xyxy * vec4(reach, reach, -reach, -reach);
    return 0.25 * (texture(_MainTex, v_uv + offset.xy).rgb + texture(_MainTex, v_uv + offset.zy).rgb +
                   texture(_MainTex, v_uv + offset.xw).rgb + texture(_MainTex, v_uv + offset.zw).rgb);
}

vec3 Bright(vec2 offset) {
    vec3 color = clamp(texture(_MainTex, v_uv + offset * _MainTex_TexelSize.xy).rgb, 0.0, 8.0);
    float peak = Peak(color);
    return color * (max(peak - _Threshold, 0.0) / (peak + 1e-4));
}

// What is above the threshold, at a quarter of the size.
#pragma pass
#pragma fragment
void main() {
    o_color = vec4(0.25 * (Bright(vec2(1, 1)) + Bright(vec2(-1, 1)) + Bright(vec2(1, -1)) + Bright(vec2(-1, -1))), 1.0);
}

// Half the size.
#pragma pass
#pragma fragment
void main() { o_color = vec4(Around(1.0), 1.0); }

// Back up, on top of the finer level.
#pragma pass
#pragma blend Add
#pragma fragment
void main() { o_color = vec4(Around(0.7) * 0.85, 1.0); }

// Picture and glow together.
#pragma pass
#pragma blend Off
#pragma fragment
void main() {
    vec3 color = texelFetch(_MainTex, ivec2(v_uv * _MainTex_TexelSize.zw), 0).rgb;
    color += texture(_BloomTex, v_uv).rgb * _BloomTint * 0.7;
    // What is too bright to show keeps most of its hue, and burns to white only slowly.
    float peak = max(Peak(color), 1.0);
    color = mix(color / peak, min(color, 1.0), 0.5) + (peak - 1.0) * 0.06;
    vec2 fromMiddle = v_uv - 0.5;
    float corner = 2.0 * dot(fromMiddle, fromMiddle);
    o_color = vec4(min(color, 1.0) * (1.0 - _Vignette * corner * corner) + Dither(gl_FragCoord.xy), 1.0);
}
