#pragma once

#include "engine/scene/Component.h"

// The name, crest and frame that are printed on a photo of the knight.
class KnightPhotoOverlay : public Component {};
