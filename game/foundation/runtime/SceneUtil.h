#pragma once

#include <span>
#include <string_view>

#include "engine/core/Ref.h"

class SceneObject;

// Work on a whole tree of objects.
namespace SceneUtil {

// Depth first, without `parent` itself. With `useContains` a part of the name is enough.
SceneObject* FindChildObjectRecursive(const SceneObject& parent, std::string_view name, bool useContains = false);
void SetLayerRecursive(SceneObject& object, int layer);
bool IsDescendantOf(const SceneObject& parent, const SceneObject& object);  // true for the object itself

// Both pass over what is missing.
void SetActive(SceneObject* object, bool active);
void SetActive(std::span<const Ref<SceneObject>> objects, bool active);

}  // namespace SceneUtil
