// The hangar's walls, floor and fittings. Its lamps never move, so they are known here by their places in the model, and
// shine on vertices only: a pixel costs no more than an unlit one. A large face needs vertices in between.
#undef LAMPS
#undef SEVERAL_LAMPS
#undef SMALL_FACES
#include "Lighting"
#pragma rigidUnless

uniform vec3 _LowAir;   // the light that is everywhere, at the floor
uniform vec3 _HighAir;  // and under the roof
uniform vec3 _Haze;
uniform vec3 _PillarLight;
uniform vec3 _ForgeLight;
uniform vec3 _GateLight;
uniform vec3 _Spotlight;  // on the turntable, from the sun's side: the knight's shadow falls in it
varying vec4 v_color;
varying vec3 v_spotlit;

#pragma vertex
const vec3 kForge = vec3(17.0, 4.0, -17.0), kGate = vec3(0.0, 9.0, -36.0);

float Reach(vec3 lamp, float range) {
    vec3 toLamp = lamp - a_position;
    float span = length(toLamp) + 1e-4;
    float near = max(1.0 - span / range, 0.0);
    return near * near * max(dot(a_normal, toLamp) / span * 0.65 + 0.35, 0.0);
}

// Of the eight, only the nearest reaches a place.
vec3 PillarLamp() {
    vec2 place = abs(a_position.x) > abs(a_position.z) ? vec2(27.7, 11.5) : vec2(11.5, 27.7);
    return vec3(place.x * sign(a_position.x + 1e-3), 7.0, place.y * sign(a_position.z + 1e-3));
}

void main() {
    vec3 position = WorldPosition(), normal = WorldNormal();
    PrepareLight(position, normal);
    gl_Position = u_worldToClip * vec4(position, 1.0);

    float high = clamp(a_position.y / 24.0, 0.0, 1.0);
    float flicker = 0.9 + 0.06 * sin(u_time.x * 7.0) + 0.04 * sin(u_time.x * 17.0);
    vec3 light = _PillarLight * Reach(PillarLamp(), 17.0) + _ForgeLight * (flicker * Reach(kForge, 22.0)) + _GateLight * Reach(kGate, 32.0);
    light /= 1.0 + 0.3 * light.r;  // close by it does not burn out
    light += mix(_LowAir, _HighAir, high) * (0.85 + 0.3 * a_normal.y + 0.12 * a_normal.x);
    vec3 color = a_color.rgb * u_tint.rgb;
    vec3 ray = position - u_eye;
    float span = length(ray);
    float haze = clamp((span - 22.0) / 90.0, 0.0, 1.0) * (0.45 + 0.55 * high);
    v_color = vec4(mix(mix(color * light, _Haze, haze), color * a_glow, min(a_glow, 1.0)), 1.0);
    float onTurntable = 1.0 - smoothstep(5.0, 17.0, length(a_position.xz));
    v_spotlit = color * _Spotlight * (onTurntable * max(dot(normal, u_toSun), 0.0));
#ifdef WET
    v_color.a = 0.62 + 0.3 * abs(ray.y) / span;  // it mirrors best where it is seen at a slant
#endif
}

#pragma fragment
void main() { o_color = v_color + vec4(v_spotlit * Sunlit(1.0), 0.0); }
