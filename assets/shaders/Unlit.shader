#include "Surface"
#pragma default _Brightness 1

uniform float _Brightness;
varying vec3 v_position;

#pragma vertex
void main() {
    PrepareSurface();
    v_color.rgb *= _Brightness * max(a_glow, 1.0);
    v_position = WorldPosition();
    gl_Position = u_worldToClip * vec4(v_position, 1.0);
}

#pragma fragment
void main() {
    vec4 surface = SurfaceColor();
    o_color = vec4(Fogged(surface.rgb, v_position), clamp(surface.a, 0.0, 1.0));
}
