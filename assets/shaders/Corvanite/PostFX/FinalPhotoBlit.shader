// Lays a glow over a photo. It screens, so that a bright sky does not burn out.
#include "Blit"
#include "Glow"
#pragma blend Screen
#pragma colorWrite Rgb

#pragma fragment
void main() { o_color = vec4(texture(_MainTex, v_uv).rgb * kGlowRange, 1.0); }
