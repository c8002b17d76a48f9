#include "game/foundation/runtime/SceneUtil.h"

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"

SceneObject* SceneUtil::FindChildObjectRecursive(const SceneObject& parent, std::string_view name, bool useContains) {
    if (!useContains) return parent.FindDescendant(name);
    for (SceneObject* child : parent.Children()) {
        if (child->Name().find(name) != std::string::npos) return child;
        if (SceneObject* found = FindChildObjectRecursive(*child, name, useContains)) return found;
    }
    return nullptr;
}

void SceneUtil::SetLayerRecursive(SceneObject& object, int layer) {
    object.SetLayer(layer);
    for (SceneObject* child : object.Children()) SetLayerRecursive(*child, layer);
}

bool SceneUtil::IsDescendantOf(const SceneObject& parent, const SceneObject& object) { return object.IsWithin(parent); }

void SceneUtil::SetActive(SceneObject* object, bool active) {
    if (object) object->SetActive(active);
}

void SceneUtil::SetActive(const Component* component, bool active) {
    if (component) component->Object().SetActive(active);
}

void SceneUtil::SetActive(std::span<const Ref<SceneObject>> objects, bool active) {
    for (const Ref<SceneObject>& object : objects) SetActive(object, active);
}

void SceneUtil::ShowOnly(std::span<const Ref<SceneObject>> objects, int index) {
    for (int i = 0; i < std::ssize(objects); ++i) SetActive(objects[i], i == index);
}

void SceneUtil::SetText(TextLabel* label, std::string_view text) {
    if (label) label->SetText(text);
}
