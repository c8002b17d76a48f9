#include "Surface"
#include "Fog"
#pragma rigidUnless
#pragma default _Brightness 1

uniform float _Brightness;

#pragma vertex
void main() {
    PrepareSurface();
    v_color.rgb *= _Brightness * max(a_glow, 1.0);
    PrepareFog(WorldPosition());
    gl_Position = u_worldToClip * vec4(v_position, 1.0);
}

#pragma fragment
void main() {
    vec4 surface = SurfaceColor();
    o_color = vec4(Fogged(surface.rgb), clamp(surface.a, 0.0, 1.0));
}
