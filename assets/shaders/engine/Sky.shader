#pragma depthWrite false
#pragma cull Off
#include "Common"
#include "Dither"

uniform mat4 u_clipToWorld;  // from the eye
uniform vec3 u_skyLow;
uniform vec3 u_skyHigh;
varying vec3 v_color;
varying vec4 v_sun;  // from the sun's middle to the ray, and how much of it is above the fog

#pragma vertex
void main() {
    vec2 corner = a_position.xy * 2.0 - 1.0;
    gl_Position = vec4(corner, 1.0, 1.0);

    vec3 ray = normalize((u_clipToWorld * vec4(corner, 0.0, 1.0)).xyz);
    float height = max(ray.y, 0.0);
    float clear = 1.0 - smoothstep(0.0, 1.0, 1.0 - min(height * 5.0, 1.0));
    float high = min(height * 1.5, 1.0);
    vec3 color = mix(FogColor(), mix(u_skyLow, u_skyHigh, high * (2.0 - high) * clear), clear);
    color += Haze(ray) * (1.0 - 0.6 * high);

    // The sun and its halo sink into the fog at the horizon.
    v_sun = vec4(ray - u_toSun, min(height * 20.0, 1.0));
    v_color = color;
}

#pragma fragment
void main() {
    float awaySquared = dot(v_sun.xyz, v_sun.xyz);
    float disc = clamp((u_sunGlow.w - sqrt(awaySquared)) * 600.0, 0.0, 1.0);
    float halo = 0.006 / (awaySquared + 0.012);
    o_color = vec4(v_color + u_sunGlow.rgb * ((disc * 4.0 + halo) * v_sun.w) + Dither(gl_FragCoord.xy), 1.0);
}
