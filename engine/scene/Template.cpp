#include "engine/scene/Template.h"

#include "engine/assets/Assets.h"

SceneObject* Template::Find(std::string_view path) {
    const auto found = Assets::Load<Template>(path);
    return found && !found->m_scene.Roots().empty() ? &found->Root() : nullptr;
}
