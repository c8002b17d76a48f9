#pragma once

#include <string>
#include <vector>

class SceneObject;

// The owner of some trees of objects: those of a scene file, those kept across loads, or a template's one.
class Scene {
public:
    enum class State { Building, Running, Template };

    Scene(std::string name, State state) : m_name(std::move(name)), m_state(state) {}
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    const std::string& Name() const { return m_name; }
    State GetState() const { return m_state; }
    const std::vector<SceneObject*>& Roots() const { return m_roots; }

    SceneObject& CreateRoot(std::string name);
    void Run();    // ends the building: the loaded, created and enabled steps of all its objects
    void Clear();  // destroys all its objects at once

private:
    friend class SceneObject;

    std::string m_name;
    State m_state;
    std::vector<SceneObject*> m_roots;
};
