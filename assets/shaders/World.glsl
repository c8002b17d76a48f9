// What the game's scenes do to each vertex: moving lights, the shade of a canopy, and wind. Each costs nothing until
// its keyword is on.
#include "Common"
#pragma default _Sway 2.8

#ifdef VERTEX
// From ZRLightManager. The four lights lie side by side in each vector.
uniform vec4 _VtxLightPosX;
uniform vec4 _VtxLightPosY;
uniform vec4 _VtxLightPosZ;
uniform vec4 _VtxLightAttenSq;
uniform vec3 _VtxLightCol0;
uniform vec3 _VtxLightCol1;
uniform vec3 _VtxLightCol2;
uniform vec3 _VtxLightCol3;

vec3 VertexLight(vec3 position, vec3 normal) {
#ifdef VERTEX_LIGHTS
    vec4 x = _VtxLightPosX - position.x, y = _VtxLightPosY - position.y, z = _VtxLightPosZ - position.z;
    vec4 spanSquared = x * x + y * y + z * z + 1e-4;
    vec4 facing = (x * normal.x + y * normal.y + z * normal.z) * inversesqrt(spanSquared);
    vec4 share = max(facing * 0.75 + 0.25, 0.0) / (1.0 + spanSquared * _VtxLightAttenSq);
    vec3 light = _VtxLightCol0 * share.x + _VtxLightCol1 * share.y + _VtxLightCol2 * share.z + _VtxLightCol3 * share.w;
    return light / (1.0 + 0.45 * max(light.r, max(light.g, light.b)));  // as a lamp, it does not burn out close by
#else
    return vec3(0.0);
#endif
}

// From EnvironmentModifier.
uniform vec3 _CanopyColor;
uniform float _CanopyRange;    // metres of height below which things lie in its shade
uniform float _CanopyFallOff;  // metres in which the shade deepens
uniform float _CanopyMul;      // clearings a metre
uniform vec3 _ARKitAmbientColour;

vec3 PlaceTint(vec3 position) {
    vec3 tint = vec3(1.0);
#ifdef CANOPY
    vec2 wave = sin((position.xz + position.zx * vec2(0.6, -0.4)) * (_CanopyMul * 6.2832));
    float below = clamp((_CanopyRange - position.y) / max(_CanopyFallOff, 0.01), 0.0, 1.0);
    tint = mix(tint, _CanopyColor, below * (0.75 + 0.25 * wave.x * wave.y));
#endif
#ifdef ARKIT_AMBIENT_ON
    tint *= _ARKitAmbientColour;
#endif
    return tint;
}

// From GroundCover: its colour, and how thickly it lies.
uniform vec4 _GroundCover;
uniform vec4 _RoadCover;

// What lies underneath still shows as light and dark.
vec3 Covered(vec3 color, vec3 normal) {
#if defined(ROAD_COVER)
    color = mix(color, _RoadCover.rgb * (1.6 * color.g), _RoadCover.a);
#elif defined(GROUND_COVER)
    vec3 cover = _GroundCover.rgb * (0.72 + 0.6 * dot(color, vec3(0.3, 0.55, 0.15)));
    color = mix(color, cover, _GroundCover.a * smoothstep(0.45, 0.75, normal.y));
#endif
    return color;
}

// From WindZoneModifier.
uniform vec3 _WindDirection;
uniform float _WindStrength;
uniform float _Sway;  // metres that a tip gives, for each unit of strength

// What sways has a uv that runs from 0, where it is held, to 1 at its tip. Gusts travel with the wind.
vec3 Blown(vec3 position) {
#ifdef WIND
    float phase = u_time.x * 2.1 - dot(position, _WindDirection) * 0.1;
    float gust = 0.5 + 0.35 * sin(phase) + 0.15 * sin(phase * 2.7 + position.x * 0.2 + position.z * 0.3);
    position += _WindDirection * (_WindStrength * _Sway * gust * a_uv.y);
#endif
    return position;
}
#endif
