// The colours that a flame passes through as it cools.
#pragma default _Hot 3.0 2.1 0.8
#pragma default _Warm 2.0 0.62 0.07
#pragma default _Cool 0.62 0.13 0.03

uniform vec3 _Hot;
uniform vec3 _Warm;
uniform vec3 _Cool;

// At a heat of 0 it is `smoke`, at 1 white hot.
vec3 Flame(vec3 smoke, float heat) {
    vec3 color = mix(smoke, _Cool, smoothstep(0.08, 0.3, heat));
    color = mix(color, _Warm, smoothstep(0.28, 0.62, heat));
    return mix(color, _Hot, smoothstep(0.62, 1.05, heat));
}
