// Solid puffs that cool from flame to smoke. A vertex's colour is the smoke's, and its alpha the heat. Being opaque and
// lit at the corners, a heap of them costs little.
#include "Common"
#include "combat/Heat"

varying vec3 v_color;

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    vec3 normal = WorldNormal();
    vec3 smoke = a_color.rgb * u_tint.rgb * (0.72 + 0.3 * dot(normal, u_toSun) + 0.16 * normal.y);
    // Hottest where the eye looks deepest into it, and underneath.
    float depth = abs(dot(normal, normalize(u_eye - position)));
    float heat = a_color.a * (0.5 + 0.6 * depth - 0.18 * normal.y);
    vec4 fog = FogTo(position);
    v_color = mix(Flame(smoke, heat), fog.rgb, fog.a * (1.0 - 0.7 * a_color.a));
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() { o_color = vec4(v_color, 1.0); }
