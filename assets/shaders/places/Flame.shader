// Tongues of fire in a model. Their uv runs from root to tip: uv="0 0 1 1" uvFrom="0 0 1".
#include "Fog"
#pragma rigidUnless FLICKER

varying vec3 v_flame;

#pragma vertex
void main() {
    vec3 position = WorldPosition();
    float height = a_uv.y;
#ifdef FLICKER
    float phase = dot(position, vec3(1.7, -1.1, 2.3)) + u_time.x * 7.0;
    position += height * vec3(0.3 * sin(phase), 0.5 * sin(phase * 1.37 + 2.0) + 0.25 * sin(phase * 2.3), 0.3 * sin(phase * 0.83));
#endif
    v_flame = mix(vec3(1.7, 1.15, 0.3), vec3(1.15, 0.16, 0.04), sqrt(max(height, 0.0))) * a_color.rgb;
    PrepareFog(position);
    gl_Position = u_worldToClip * vec4(position, 1.0);
}

#pragma fragment
void main() { o_color = vec4(mix(v_flame, Fogged(v_flame), 0.6), 1.0); }
