// What stands beyond the fog and keeps its distance (Skydome): hills, far towns, clouds. It rises out of the haze.
#include "Common"
#pragma rigidUnless
#pragma default _HazeHeight 45

uniform float _HazeHeight;  // metres above the eye at which it is clear
varying vec3 v_color;
varying vec4 v_haze;

#pragma vertex
void main() {
    vec3 position = WorldPosition(), ray = position - u_eye;
    vec3 air = Haze(normalize(ray));
    float sunlit = max(dot(WorldNormal(), u_toSun), 0.0);
    v_color = a_color.rgb * u_tint.rgb * max(a_glow, 1.0) + u_sunGlow.rgb * (0.22 * sunlit) + air * 0.6;
    v_haze = vec4(FogColor() + air, ray.y / _HazeHeight);
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() {
    float height = clamp(v_haze.a, 0.0, 1.0);
    o_color = vec4(mix(v_haze.rgb, v_color, height * (2.0 - height)), 1.0);
}
