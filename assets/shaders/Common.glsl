// What the engine tells every shader, and the air between the eye and a thing.

uniform mat4 u_localToWorld;
uniform mat3 u_normalToWorld;
uniform mat4 u_worldToView;
uniform mat4 u_worldToClip;
uniform vec3 u_eye;
uniform vec4 u_tint;      // the renderer's colour
uniform vec2 u_time;      // scaled and unscaled seconds; both begin anew at 7100, which rates in whole tenths hide
uniform vec4 u_viewport;  // x, y, width, height in pixels

uniform vec3 u_toSun;
uniform vec4 u_sunGlow;  // its colour in the air, and its radius in radians
uniform vec3 u_fogColor;
uniform vec2 u_fogRange;  // where it begins, and 1 / its depth

#ifdef VERTEX
uniform float _AnimBlend;

vec3 WorldPosition() {
#ifdef MORPH
    return (u_localToWorld * vec4(mix(a_position, a_nextPosition, _AnimBlend), 1.0)).xyz;
#else
    return (u_localToWorld * vec4(a_position, 1.0)).xyz;
#endif
}

vec3 WorldNormal() {
#ifdef MORPH
    vec3 normal = u_normalToWorld * mix(a_normal, a_nextNormal, _AnimBlend);
#else
    vec3 normal = u_normalToWorld * a_normal;
#endif
    return normal * inversesqrt(max(dot(normal, normal), 1e-30));
}
#endif

// What the sun adds to the air in a direction.
vec3 Haze(vec3 direction) {
    float near = max(dot(direction, u_toSun), 0.0);
    near *= near;
    return u_sunGlow.rgb * (near * near * 0.4);
}

// An EnvironmentModifier's fog takes the place of the Environment's.
#ifdef ZR_VERTEX_FOG
uniform vec3 _FogColor;
uniform float _FogRange;  // metres at which nothing can be made out
vec3 FogColor() { return _FogColor; }
vec2 FogSpan() { return vec2(0.0, 1.0 / max(_FogRange, 0.01)); }
#else
vec3 FogColor() { return u_fogColor; }
vec2 FogSpan() { return u_fogRange; }
#endif

// 0 in clear air, 1 where nothing can be made out.
float FogAmount(vec3 position) {
#ifdef NO_FOG
    return 0.0;
#else
    float depth = clamp((length(position - u_eye) - FogSpan().x) * FogSpan().y, 0.0, 1.0);
    return depth * (2.0 - depth);
#endif
}

// The fog's colour on the way to a place, and its amount.
vec4 FogTo(vec3 position) {
    vec3 ray = position - u_eye;
    return vec4(FogColor() + Haze(ray * inversesqrt(dot(ray, ray) + 1e-9)), FogAmount(position));
}

vec3 Fogged(vec3 color, vec3 position) {
    vec4 fog = FogTo(position);
    return mix(color, fog.rgb, fog.a);
}
