#pragma once

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

// A widget whose file leaves out a part that it cannot do without says so, and switches itself off.
bool HasItsParts(Component& widget, const auto&... parts) {
    if ((... && parts)) return true;
    if (widget.IsEnabled()) Log::Slip(widget.Object().AuthoredAt(), widget.Object().Path() + " lacks one of its parts");
    widget.SetEnabled(false);
    return false;
}
