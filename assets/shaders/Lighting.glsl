// Sun, shadows, lamps and ambient light. The vertex stage calls PrepareLight, the fragment stage Shade.
#include "Fog"

varying vec3 v_normal;
varying vec3 v_ambient;  // and whatever other light is worked out for each vertex
#ifdef LIGHTMAP
varying vec2 v_lightmap;
#endif
#ifdef SHADOWS
varying vec3 v_shadow;
uniform vec3 u_shadowShape;  // texels across, metres a texel, strength
#endif

#ifdef SMALL_FACES
varying vec4 v_exposure;
#endif

uniform vec3 u_sunColor;
uniform vec4 u_shadowBall;  // its centre, and 1 / its radius squared

// How a surface lies to sun and eye: its share of the sun (x), of the sun's glint (y) and of the sky's rim (z), and
// how far it is inside the ball in which there are shadows (w; they are full from 1 on).
vec4 Exposure(vec3 normal) {
    // Colours are as shown, not linear: the bend gives grazing light the brightness that it has in nature.
    float facing = max(dot(normal, u_toSun), 0.0);
    vec3 fromCenter = v_position - u_shadowBall.xyz;
    vec4 exposure = vec4(facing * (1.45 - 0.45 * facing), 0.0, 0.0, 4.0 - 4.0 * dot(fromCenter, fromCenter) * u_shadowBall.w);
#if SHADER_DETAIL >= 100
    vec3 ray = v_position - u_eye;
    ray *= inversesqrt(dot(ray, ray) + 1e-9);
    float glint = max(dot(reflect(ray, normal), u_toSun), 0.0);
    glint *= glint;
    glint *= glint;
    float edge = 1.0 - abs(dot(normal, ray));
    exposure.yz = vec2(glint * glint, edge * edge * edge);
#endif
    return exposure;
}

// What a surface gives back. `shine` is the strength of the sun's glint, `rim` that of the sky on faces seen edge on.
vec3 OfSun(vec3 albedo, vec4 exposure, float shine) { return u_sunColor * exposure.x * (albedo + exposure.y * shine); }
vec3 OfAmbient(vec3 albedo, vec4 exposure, vec3 ambient, float rim) { return ambient * (albedo + exposure.z * rim); }

#ifdef VERTEX
uniform vec3 u_ambient[9];
uniform vec4 u_lightmapPlace;
uniform mat4 u_worldToShadow;

void PrepareLight(vec3 position, vec3 n) {
    PrepareFog(position);
    v_normal = n;
#ifdef SMALL_FACES
    v_exposure = Exposure(n);
#endif
#ifdef LIGHTMAP
    v_lightmap = a_uv2 * u_lightmapPlace.xy + u_lightmapPlace.zw;
    v_ambient = vec3(0.0);
#else
    v_ambient = max(u_ambient[0] + u_ambient[1] * n.y + u_ambient[2] * n.z + u_ambient[3] * n.x +
                    u_ambient[4] * (n.x * n.y) + u_ambient[5] * (n.y * n.z) + u_ambient[6] * (3.0 * n.z * n.z - 1.0) +
                    u_ambient[7] * (n.x * n.z) + u_ambient[8] * (n.x * n.x - n.y * n.y), 0.0);
#endif
#ifdef SHADOWS
    // Lifted off the surface by as much as the filter reaches into it, so that nothing shades itself.
    float facing = dot(n, u_toSun);
    float lift = u_shadowShape.y * (0.3 + 1.7 * sqrt(max(1.0 - facing * facing, 0.0)));
    v_shadow = (u_worldToShadow * vec4(position + n * lift, 1.0)).xyz;
#endif
}

// More of the ambient light on what faces the eye and not the sun, so that a fighter seen against the light is no blot.
vec3 FillLight(vec3 position, vec3 n) {
    float facing = max(dot(n, normalize(u_eye - position)), 0.0);
    const float kAtNight = 0.45;  // the least light that it is reckoned from
    return max(u_ambient[0], kAtNight) * (facing * clamp(1.0 - 1.5 * dot(n, u_toSun), 0.0, 1.0));
}
#endif

#ifdef FRAGMENT
uniform sampler2D u_lightmap;
uniform sampler2DShadow u_shadowMap;
uniform int u_lampCount;
uniform vec4 u_lampPlaces[4];  // with 1 / the range
uniform vec3 u_lampColors[4];

// 1 in the sun, less in shadow.
float Sunlit(float withinShadows) {
#ifdef SHADOWS
#if SHADER_DETAIL >= 200
    // Two filtered looks, set askew so that they smooth the steps of an edge whichever way it runs.
    vec3 apart = vec3(0.45, 0.3, 0.0) / u_shadowShape.x;
    float lit = 0.5 * (texture(u_shadowMap, v_shadow + apart) + texture(u_shadowMap, v_shadow - apart));
#else
    float lit = texture(u_shadowMap, v_shadow);
#endif
    return mix(1.0, lit, clamp(withinShadows, 0.0, 1.0) * u_shadowShape.z);
#else
    return 1.0;
#endif
}

vec3 Lamp(int index, vec3 normal) {
    vec3 toLamp = u_lampPlaces[index].xyz - v_position;
    float span = length(toLamp) + 1e-4;
    float reach = max(1.0 - span * u_lampPlaces[index].w, 0.0);
    // It wraps a little round corners, as the light of a fire does.
    return u_lampColors[index] * (reach * reach * max(dot(normal, toLamp) / span * 0.75 + 0.25, 0.0));
}

vec3 LampLight(vec3 normal) {
    vec3 light = vec3(0.0);
#ifdef LAMPS
    light = Lamp(0, normal);  // outside the loop, which costs the software driver twice as much as a lamp
#ifdef SEVERAL_LAMPS
    for (int i = 1; i < u_lampCount; ++i) light += Lamp(i, normal);
#endif
    light /= 1.0 + 0.45 * max(light.r, max(light.g, light.b));  // close by it keeps its hue and does not burn out
#endif
    return light;
}

vec3 Shade(vec3 albedo, float shine, float rim) {
#ifdef SMALL_FACES
    vec3 normal = v_normal;
    vec4 exposure = v_exposure;
#else
    vec3 normal = v_normal * inversesqrt(dot(v_normal, v_normal) + 1e-9);
    vec4 exposure = Exposure(normal);
#endif
#ifdef LIGHTMAP
    vec3 ambient = texture(u_lightmap, v_lightmap).rgb + v_ambient;
#else
    vec3 ambient = v_ambient;
#endif
    return OfAmbient(albedo, exposure, ambient, rim) + OfSun(albedo, exposure, shine) * Sunlit(exposure.w) +
           albedo * LampLight(normal);
}
#endif
