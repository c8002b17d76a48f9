#include "Surface"
#pragma default _Brightness 1

uniform float _Brightness;
varying vec3 v_position;
#ifdef SMALL_FACES
varying vec4 v_fog;
vec4 Fog() { return v_fog; }
#else
vec4 Fog() { return FogTo(v_position); }
#endif

#pragma vertex
void main() {
    PrepareSurface();
    v_color.rgb *= _Brightness * max(a_glow, 1.0);
    v_position = WorldPosition();
#ifdef SMALL_FACES
    v_fog = FogTo(v_position);
#endif
    gl_Position = u_worldToClip * vec4(v_position, 1.0);
}

#pragma fragment
void main() {
    vec4 surface = SurfaceColor(), fog = Fog();
    o_color = vec4(mix(surface.rgb, fog.rgb, fog.a), clamp(surface.a, 0.0, 1.0));
}
