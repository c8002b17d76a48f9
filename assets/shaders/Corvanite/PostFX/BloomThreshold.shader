#include "engine/Bright"
