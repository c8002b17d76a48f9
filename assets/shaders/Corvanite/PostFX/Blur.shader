#include "engine/Blur"
