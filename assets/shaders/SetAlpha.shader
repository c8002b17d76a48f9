// Makes a picture opaque and leaves its colours.
#include "Blit"
#pragma colorWrite Alpha

#pragma fragment
void main() { o_color = vec4(1.0); }
