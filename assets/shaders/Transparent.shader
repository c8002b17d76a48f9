#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off
#pragma mixes SMALL_FACES TEXTURED NO_FOG
#include "Unlit"
