#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

// The first of the listed components whose object has that name.
template <class T>
T* ListedByName(const std::vector<Ref<T>>& list, std::string_view name) {
    for (T* entry : list)
        if (entry && entry->Object().Name() == name) return entry;
    return nullptr;
}
