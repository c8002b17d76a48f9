// The shader of the world.
#include "Surface"
#include "Lighting"
#include "World"
#include "Wear"
#pragma default _Shine 0.12
#pragma default _Rim 0.12

uniform vec3 _Emission;
uniform float _Shine;
uniform float _Rim;
varying float v_glow;

#pragma vertex
void main() {
    vec3 position = Blown(WorldPosition());
    vec3 normal = WorldNormal();
    PrepareSurface();
    PrepareLight(position, normal);
    PrepareWear();
    v_color.rgb *= mix(PlaceTint(position), vec3(1.0), min(a_glow, 1.0));
    v_ambient += VertexLight(position, normal);
    v_glow = a_glow;
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() {
    vec4 surface = SurfaceColor();
    vec3 emission = _Emission + Wear(surface.rgb);
    // What glows takes that much less from other lights, and so keeps its hue in sun and in shadow.
    vec3 color = Shade(surface.rgb, _Shine, _Rim) * max(1.0 - v_glow, 0.0) + surface.rgb * v_glow + emission;
    o_color = vec4(Fogged(color, v_position), clamp(surface.a, 0.0, 1.0));
}
