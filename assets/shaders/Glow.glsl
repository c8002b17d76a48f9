// What the passes of a bloom agree on.

// A glow is kept in bytes, which a software driver filters far faster than floats. This is how bright a full one is.
const float kGlowRange = 2.0;

float Peak(vec3 color) { return max(color.r, max(color.g, color.b)); }

float Luma(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }

// What is too bright to show keeps most of its hue, and burns to white only slowly.
vec3 Burnt(vec3 color) {
    float peak = max(Peak(color), 1.0);
    return min(mix(color / peak, min(color, 1.0), 0.5) + (peak - 1.0) * 0.06, 1.0);
}
