#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// Visits what SceneObject::GetAllBelow would list, in the same order, without taking a list from the heap.
// `visit` must not add, remove or move objects or components.
template <class T>
void ForEachBelow(const SceneObject& object, Hidden hidden, const auto& visit) {
    for (const Component* component : object.Components())
        if (T* match = component->As<T>()) visit(*match);
    for (const SceneObject* child : object.Children())
        if (hidden == Hidden::Include || child->IsActive()) ForEachBelow<T>(*child, hidden, visit);
}
