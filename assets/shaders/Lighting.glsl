// Sun, shadows, lamps and ambient light. The vertex stage calls PrepareLight, the fragment stage Shade.
#include "Common"

varying vec3 v_position;
varying vec3 v_normal;
varying vec3 v_ambient;  // and whatever other light is worked out for each vertex
#ifdef LIGHTMAP
varying vec2 v_lightmap;
#endif
#ifdef SHADOWS
varying vec3 v_shadow;
uniform vec3 u_shadowShape;  // texels across, metres a texel, strength
#endif

#ifdef VERTEX
uniform vec3 u_ambient[9];
uniform vec4 u_lightmapPlace;
uniform mat4 u_worldToShadow;

void PrepareLight(vec3 position, vec3 n) {
    v_position = position;
    v_normal = n;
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
#endif

uniform vec3 u_sunColor;
uniform vec4 u_shadowBall;  // its centre, and 1 / its radius squared

// From 0 at the rim of the ball in which there are shadows; they are full from 1 on.
float WithinShadows() {
    vec3 fromCenter = v_position - u_shadowBall.xyz;
    return (1.0 - dot(fromCenter, fromCenter) * u_shadowBall.w) * 4.0;
}

// What a surface gives back, in two parts that are to be added.
struct Light {
    vec3 ambient;
    vec3 sun;
};

// `shine` is the strength of the sun's glint, `rim` that of the sky on faces seen edge on.
Light Reflected(vec3 albedo, vec3 normal, vec3 ambient, float shine, float rim) {
    // Colours are as shown, not linear: the bend gives grazing light the brightness that it has in nature.
    float facing = max(dot(normal, u_toSun), 0.0);
    vec3 sun = u_sunColor * (facing * (1.45 - 0.45 * facing));
#if SHADER_DETAIL >= 100
    vec3 ray = v_position - u_eye;
    ray *= inversesqrt(dot(ray, ray) + 1e-9);
    float glint = max(dot(reflect(ray, normal), u_toSun), 0.0);
    glint *= glint;
    glint *= glint;
    float edge = 1.0 - abs(dot(normal, ray));
    return Light(ambient * (albedo + edge * edge * edge * rim), sun * (albedo + glint * glint * shine));
#else
    return Light(ambient * albedo, sun * albedo);
#endif
}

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
    vec3 normal = v_normal * inversesqrt(dot(v_normal, v_normal) + 1e-9);
#ifdef LIGHTMAP
    vec3 ambient = texture(u_lightmap, v_lightmap).rgb + v_ambient;
#else
    vec3 ambient = v_ambient;
#endif
    Light light = Reflected(albedo, normal, ambient, shine, rim);
    return light.ambient + light.sun * Sunlit(WithinShadows()) + albedo * LampLight(normal);
}
#endif
