// A knight's armour, burning away as `_DissolveAmount` goes from 0 to 1. It begins late, so that the knight is seen to fall.
#define DISSOLVE 1
#ifdef SHADOW_CASTER  // asked about so that its shadow gets the holes too
#endif
#include "knight/Armour"
#pragma default _DissolveDelay 0.4
