#pragma once

#include "engine/scene/Component.h"

// The base of every dialog. There is none yet.
class ZRUIDialogBase : public Component {};
