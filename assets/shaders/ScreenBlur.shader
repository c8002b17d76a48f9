// Across, then down, in texels of the target. The looks zigzag, so that a far larger source does not sparkle.
#include "Blit"
#pragma default _Spread 0.8

uniform vec4 u_viewport;
uniform float _Spread;

vec4 Blurred(vec2 along) {
    vec3 sum = vec3(0.0);
    float total = 0.0;
    for (int look = -5; look <= 5; ++look) {
        float weight = exp(-0.075 * float(look * look));
        vec2 offset = along * (float(look) * _Spread) + along.yx * (float(look & 1) * 0.5 - 0.25);
        sum += min(texture(_MainTex, v_uv + offset / u_viewport.zw).rgb, 1.0) * weight;
        total += weight;
    }
    return vec4(sum / total, 1.0);
}

#pragma pass
#pragma fragment
void main() { o_color = Blurred(vec2(1.0, 0.0)); }

#pragma pass
#pragma fragment
void main() { o_color = Blurred(vec2(0.0, 1.0)); }
