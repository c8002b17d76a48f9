#pragma once

#include <span>
#include <string_view>

#include "engine/core/Ref.h"

class Component;
class SceneObject;
class TextLabel;

// Work on a whole tree of objects, and on parts that a layout may lack.
namespace SceneUtil {

// Depth first, without `parent` itself. With `useContains` a part of the name is enough.
SceneObject* FindChildObjectRecursive(const SceneObject& parent, std::string_view name, bool useContains = false);
void SetLayerRecursive(SceneObject& object, int layer);
bool IsDescendantOf(const SceneObject& parent, const SceneObject& object);  // true for the object itself

// These pass over what is missing.
void SetActive(SceneObject* object, bool active);
void SetActive(const Component* component, bool active);  // its object
void SetActive(std::span<const Ref<SceneObject>> objects, bool active);
void ShowOnly(std::span<const Ref<SceneObject>> objects, int index);  // none for an index outside
void SetText(TextLabel* label, std::string_view text);

}  // namespace SceneUtil
