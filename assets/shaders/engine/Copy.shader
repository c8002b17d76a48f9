#include "Blit"

#pragma fragment
void main() { o_color = texture(_MainTex, v_uv); }
