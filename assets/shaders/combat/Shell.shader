// The shells and spikes of an explosion: flame that tears open as it burns away.
#include "Wear"
#include "combat/Heat"
#pragma default _EffectParams 0 1 0 0

uniform vec4 _EffectParams;  // its heat, and how far it has burnt away
uniform vec3 _CentrePos;     // so that no two explosions tear alike
varying vec3 v_pattern;
varying float v_depth;

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    v_pattern = a_position * 3.6 + fract(_CentrePos * 0.37) * 9.0;
    v_depth = abs(dot(WorldNormal(), normalize(u_eye - position)));
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() {
    float left = Blotches(v_pattern) - mix(0.1, 0.9, _EffectParams.y);
    if (left < 0.0 || _EffectParams.y >= 1.0) discard;
    o_color = vec4(Flame(vec3(0.1, 0.08, 0.08), _EffectParams.x * (0.3 + 0.45 * v_depth + 1.1 * left)), 1.0);
}
