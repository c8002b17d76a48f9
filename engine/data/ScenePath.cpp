#include "engine/data/ScenePath.h"

#include <fmt/format.h>

#include "engine/data/ClassRegistry.h"
#include "engine/scene/Template.h"

namespace {

// `from` is none above the roots of `scene`.
ScenePath WalkPath(std::string_view steps, SceneObject* from, const Scene* scene) {
    for (std::string_view step : Strings::Words(steps, "/")) {
        if (step == ".") continue;
        if (step == "..") {
            if (!from || (!from->Parent() && !scene)) return {.problem = "it leads above the top"};
            from = from->Parent();
            continue;
        }
        SceneObject* match = nullptr;
        for (SceneObject* child : from ? from->Children() : scene->Roots()) {
            if (child->Name() != step) continue;
            if (match) return {.problem = fmt::format("it is ambiguous: several objects are named {}", step)};
            match = child;
        }
        if (!match) return {.problem = fmt::format("no such object: {}", step)};
        from = match;
    }
    return from ? ScenePath{from} : ScenePath{.problem = "it names no object"};
}

// Going up from `self`, the first object that has the path's first name, or has a child of that name.
ScenePath WalkFromNearest(std::string_view steps, SceneObject& self, const Scene* scene) {
    const std::string_view name = steps.substr(0, steps.find('/'));
    for (SceneObject* above = &self; above; above = above->Parent()) {
        if (above != &self && above->Name() == name) return WalkPath(steps.substr(name.size()), above, scene);
        if (above->FindChild(name)) return WalkPath(steps, above, scene);
    }
    if (scene) return WalkPath(steps, nullptr, scene);
    return {.problem = fmt::format("no such object: {}", name)};
}

ScenePath FindPathObject(std::string_view path, SceneObject* self, const PathTop* top) {
    if (path.starts_with('@')) {
        const size_t inside = std::min(path.find('#'), path.size());
        SceneObject* root = Template::Find(path.substr(1, inside - 1));
        if (!root) return {.problem = "no such template"};
        return WalkPath(path.substr(std::min(inside + 1, path.size())), root, nullptr);
    }
    if (!self) return {.problem = "only templates (\"@path\") can be referred to from here"};
    const PathTop ownTop = top ? *top : PathTop{.root = &self->Root()};
    if (path.starts_with('^')) return WalkFromNearest(path.substr(1), *self, ownTop.scene);
    return WalkPath(path, path.starts_with('/') ? ownTop.root : self, ownTop.scene);
}

}  // namespace

ScenePath ScenePath::Follow(std::string_view path, SceneObject* self, const PathTop* top) {
    const size_t colon = path.rfind(':');
    ScenePath result = FindPathObject(path.substr(0, colon), self, top);
    if (!result.object || colon == path.npos) return result;

    const std::string_view className = path.substr(colon + 1);
    result.namedClass = ClassRegistry::Find(className);
    return result.namedClass ? result : ScenePath{.problem = fmt::format("no such class: {}", className)};
}
