// Solid puffs that cool from flame to smoke. A vertex's colour is the smoke's, and its alpha the heat. Being opaque, a heap
// of them costs little.
#include "Common"
#include "combat/Heat"

varying vec4 v_smoke;  // and the heat

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    vec3 normal = WorldNormal();
    vec3 smoke = a_color.rgb * u_tint.rgb * (0.72 + 0.3 * dot(normal, u_toSun) + 0.16 * normal.y);
    // Hottest where the eye looks deepest into it, and underneath.
    float depth = abs(dot(normal, normalize(u_eye - position)));
    float heat = a_color.a * (0.32 + 0.78 * depth * depth - 0.22 * normal.y);
    v_smoke = vec4(Fogged(smoke, position), heat);
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() { o_color = vec4(Flame(v_smoke.rgb, v_smoke.a), 1.0); }
