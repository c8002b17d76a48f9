#pragma depthWrite false
#pragma cull Off
#include "Common"
#include "Dither"

uniform mat4 u_clipToWorld;  // from the eye
uniform vec3 u_skyLow;
uniform vec3 u_skyHigh;
varying vec3 v_ray;

#pragma vertex
void main() {
    vec2 corner = a_position.xy * 2.0 - 1.0;
    v_ray = (u_clipToWorld * vec4(corner, 0.0, 1.0)).xyz;
    gl_Position = vec4(corner, 1.0, 1.0);
}

#pragma fragment
void main() {
    vec3 ray = normalize(v_ray);
    float height = max(ray.y, 0.0);
    float clear = 1.0 - smoothstep(0.0, 1.0, 1.0 - min(height * 5.0, 1.0));
    float high = min(height * 1.5, 1.0);
    vec3 color = mix(FogColor(), mix(u_skyLow, u_skyHigh, high * (2.0 - high) * clear), clear);
    color += Haze(ray) * (1.0 - 0.6 * high);

    // The sun and its halo sink into the fog at the horizon.
    float away = length(ray - u_toSun);
    float disc = clamp((u_sunGlow.w - away) * 600.0, 0.0, 1.0);
    float halo = 0.006 / (away * away + 0.012);
    color += u_sunGlow.rgb * ((disc * 4.0 + halo) * min(height * 20.0, 1.0));
    o_color = vec4(color + Dither(gl_FragCoord.xy), 1.0);
}
