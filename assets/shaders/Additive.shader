#include "Transparent"
#pragma blend Additive

#pragma fragment
void main() {
    vec4 surface = SurfaceColor();
    o_color = vec4(surface.rgb, clamp(surface.a, 0.0, 1.0) * (1.0 - Fog().a));
}
