#include "engine/scene/Scene.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"

Scene::~Scene() {
    if (m_state == State::Running) Clear();
    for (SceneObject* root : m_roots) delete root;
}

SceneObject& Scene::CreateRoot(std::string name) {
    auto* root = new SceneObject(std::move(name));
    root->Link(nullptr, this);
    root->m_activeInHierarchy = m_state == State::Running;
    return *root;
}

void Scene::Run() {
    assert(m_state == State::Building);
    m_state = State::Running;
    World::Instance().Launch(m_roots);
}

void Scene::Clear() {
    // A destroyed step may make new roots, or move one to another scene.
    while (!m_roots.empty())
        for (SceneObject* root : std::vector(m_roots))
            if (root->m_scene == this) root->DestroyNow();
}
