#pragma queue Transparent
#pragma blend Alpha
#pragma depthWrite false
#pragma cull Off
#include "Unlit"
