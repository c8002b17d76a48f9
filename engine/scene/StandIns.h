#pragma once

#include <string_view>
#include <vector>

#include "engine/core/ClassId.h"

class Component;
class RefBase;
class SceneObject;

// What a required Ref leads to when its file names nothing for it: a blank object or component of the wanted class,
// hidden for good. Its user, and whoever calls that one, go on unharmed, and only the missing part is not seen.
class StandIns {
public:
    // Gives the names of the fields that needed one.
    static std::vector<std::string_view> SupplyTo(Component& component);

private:
    static RefBase FindOrAdd(SceneObject& standIn, ClassId wanted);
};
