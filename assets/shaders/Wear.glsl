// Scorching and burning away. The pattern is fixed to the mesh, so it moves with it.
#include "Common"
#pragma default _EmberColor 3.2 0.95 0.18
#pragma default _WearScale 0.9

#if defined(DAMAGE) || defined(DISSOLVE)
uniform float _DamageLevel;     // 0 whole, 1 wrecked
uniform float _DissolveAmount;  // up to 0 solid, 1 gone
uniform float _DissolveDelay;   // the amount up to which it stays whole all the same
uniform float _WearScale;       // patches a metre
uniform vec3 _EmberColor;
varying vec3 v_wear;
#endif

#ifdef VERTEX
void PrepareWear() {
#if defined(DAMAGE) || defined(DISSOLVE)
    vec3 scale = vec3(length(u_localToWorld[0].xyz), length(u_localToWorld[1].xyz), length(u_localToWorld[2].xyz));
    v_wear = a_position * scale * _WearScale;
#endif
}
#endif

#ifdef FRAGMENT
vec3 Ripples(vec3 at) {
    vec3 saw = abs(fract(at) * 2.0 - 1.0);
    return saw * saw * (6.0 - 4.0 * saw) - 1.0;
}

// Between 0 and 1: ripples bent by ripples, which is cheaper than any lattice of random numbers.
float Blotches(vec3 at) {
    const mat3 kSkew = mat3(0.0, 0.8, 0.6, -0.8, 0.36, -0.48, -0.6, -0.48, 0.64);
    vec3 coarse = kSkew * at * 0.37;
    vec3 fine = Ripples(kSkew * coarse * 3.3 + 0.22 * Ripples(coarse.zxy * 6.1));
    return 0.5 + dot(Ripples(coarse + 0.2 * Ripples(coarse.yzx * 1.7) + 0.05 * fine), vec3(0.135)) + dot(fine, vec3(0.03));
}

// Blackens `albedo`, and gives the light of the embers.
vec3 Wear(inout vec3 albedo) {
    vec3 embers = vec3(0.0);
#ifdef DAMAGE
    if (_DamageLevel > 0.0) {
        float depth = min(_DamageLevel, 1.0) * 0.62 - Blotches(v_wear + 7.0);
        albedo *= (1.0 - 0.25 * min(_DamageLevel, 1.0)) * (1.0 - 0.82 * smoothstep(-0.04, 0.12, depth) * min(_DamageLevel * 8.0, 1.0));
        float flicker = 0.75 + 0.25 * Ripples(vec3(u_time.x * 0.7 + v_wear.y * 0.3)).x;
        embers = _EmberColor * (smoothstep(0.3, 0.52, depth) * flicker);
    }
#endif
#ifdef DISSOLVE
    const float kEdge = 0.05, kChar = 0.14;
    float gone = (_DissolveAmount - _DissolveDelay) / (1.0 - _DissolveDelay);
    float left = Blotches(v_wear) - mix(0.08, 0.92, gone);
    if (gone > 0.0 && (left < 0.0 || gone >= 1.0)) discard;
    float burning = clamp(gone * 12.0, 0.0, 1.0);
    albedo *= 1.0 - burning * 0.85 * (1.0 - smoothstep(kEdge, kChar, left));
    embers += _EmberColor * (burning * (1.0 - smoothstep(0.0, kEdge, left)));
#endif
    return embers;
}
#endif
