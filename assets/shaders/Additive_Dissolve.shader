// A glow on a body that burns away, such as that of a hot barrel: it is out before the body has gone.
#include "Transparent"
#pragma blend Additive

uniform float _DissolveAmount;

#pragma fragment
void main() {
    vec4 surface = SurfaceColor();
    float left = clamp(1.0 - 2.0 * _DissolveAmount, 0.0, 1.0);
    o_color = vec4(surface.rgb, clamp(surface.a, 0.0, 1.0) * left * (1.0 - Fog().a));
}
