#pragma once

#include <string>
#include <string_view>

class ClassInfo;
class Scene;
class SceneObject;

// What "/" means in a file: the place above a scene's roots, or a template's root itself.
struct PathTop {
    const Scene* scene = nullptr;
    SceneObject* root = nullptr;
};

// Where a reference in a file leads:
//
//     "."  "Buttons/Play"  "../Label"    from the object on which it stands
//     "^Actions"  "^Card/Title"          from the nearest of that name above it: an ancestor, or the child of one
//     "/Home/Buttons"                    from the file's top
//     "@ui/Row"  "@ui/Row#Label"         a template, or an object inside it
//     "Buttons/Play:Button"              any of these, and which of its components
struct ScenePath {
    static ScenePath Follow(std::string_view path, SceneObject* self, const PathTop* top);

    SceneObject* object = nullptr;
    const ClassInfo* namedClass = nullptr;
    std::string problem;  // why there is no object
};
