// Marks on the scenery. A vertex's second uv holds when its mark ends and when it began, or -1 for one that is there
// at once.
#include "Common"
#pragma queue Transparent-50
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off

uniform sampler2D _MainTex;
uniform float _DecalTimer;
varying vec2 v_uv;
varying float v_strength;

#pragma vertex
void main() {
    const float kFadeIn = 0.6, kFadeOut = 2.0;  // seconds
    const float kClearance = 0.12;              // metres off the collider, above which roads lie a little
    vec3 position = WorldPosition();
    vec3 toEye = normalize(u_eye - position);
    float lift = clamp(kClearance / max(abs(dot(WorldNormal(), toEye)), 1e-3), 0.3, 2.5);
    float shown = a_uv2.y < 0.0 ? 1.0 : (_DecalTimer - a_uv2.y) / kFadeIn;
    v_strength = clamp(min(shown, (a_uv2.x - _DecalTimer) / kFadeOut), 0.0, 1.0) * (1.0 - FogAmount(position));
    v_uv = a_uv;
    gl_Position = u_worldToClip * vec4(position + toEye * lift, 1.0);
}

#pragma fragment
void main() { o_color = texture(_MainTex, v_uv) * vec4(1.0, 1.0, 1.0, v_strength); }
