// The air before a surface. The vertex stage calls PrepareFog, which for small faces does all the work.
#include "Common"

#ifdef SMALL_FACES
varying vec4 v_fog;
#endif
varying vec3 v_position;

#ifdef VERTEX
void PrepareFog(vec3 position) {
    v_position = position;
#ifdef SMALL_FACES
    v_fog = FogTo(position);
#endif
}
#endif

#ifdef SMALL_FACES
vec4 Fog() { return v_fog; }
#else
vec4 Fog() { return FogTo(v_position); }
#endif

vec3 Fogged(vec3 color) {
    vec4 fog = Fog();
    return mix(color, fog.rgb, fog.a);
}
