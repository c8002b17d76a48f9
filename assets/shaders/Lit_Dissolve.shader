// Lit, burning away as `_DissolveAmount` goes from 0 to 1.
#define DISSOLVE 1
#ifdef SHADOW_CASTER  // asked about so that its shadow gets the holes too
#endif
#include "Lit"
