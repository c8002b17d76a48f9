#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Log.h"
#include "engine/data/Argument.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

class Scene;

enum class Keep { LocalPlace, WorldPlace };
enum class Hidden { Skip, Include };

struct CopyOptions {
    SceneObject* parent = nullptr;  // none: a root of the active scene
    Keep keep = Keep::LocalPlace;
    std::optional<Vec3> position;  // in the world
    std::optional<Quat> rotation;
};

// A named thing in a scene: a place, children, and the components that make it what it is. Its scene owns it; everyone
// else keeps a Ref.
class SceneObject final : public Referable, public Transform {
public:
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    // The whole tree with the present values of its described fields, under the same name. References into the tree
    // point into the copy. The copy's first steps have run when this returns.
    SceneObject& Copy(const CopyOptions& options = {}) const;
    void Destroy();           // at the end of the frame; until then it is alive to everyone
    void DestroyNow();        // steps run, Refs read as none; its memory still lasts until the end of the frame
    void KeepAcrossScenes();  // makes it a root that no scene load takes away

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; }
    void SetLayer(int layer);
    bool IsStatic() const { return m_static; }  // it, or one above it, is promised never to move: static="true"
    void SetStatic(bool isStatic);
    std::string Path() const;  // "/Home/Buttons/Play"
    SourcePlace AuthoredAt() const { return m_authoredAt; }
    void SetAuthoredAt(SourcePlace place) { m_authoredAt = place; }
    Scene& GetScene() const;
    bool IsTemplate() const;  // or a part of one: it can be asked and copied, but never runs

    bool IsActive() const { return m_active; }  // its own flag
    bool IsActiveInHierarchy() const { return m_activeInHierarchy; }
    void SetActive(bool active);

    SceneObject* Parent() const { return m_parent; }
    SceneObject& Root();
    void SetParent(SceneObject* parent, Keep keep = Keep::WorldPlace);
    bool IsWithin(const SceneObject& ancestor) const;  // true for itself
    // Take a copy before adding, moving or at once destroying children while walking it.
    const std::vector<SceneObject*>& Children() const { return m_children; }
    int ChildCount() const { return static_cast<int>(m_children.size()); }
    void ReserveChildren(int count) { m_children.reserve(count); }  // so that adding them allocates nothing
    SceneObject& Child(int index) const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                           // clamped
    SceneObject* FindChild(std::string_view path) const;       // "Buttons/Play", "..", hidden ones too
    SceneObject* FindDescendant(std::string_view name) const;  // depth first, hidden ones too

    // `setUp` runs before the component's first steps, as a file's values would.
    template <class T>
    T& Add(const std::function<void(T&)>& setUp = {}) {
        Component& component = Attach(kClassId<T>);
        if (setUp) setUp(static_cast<T&>(component));
        Launch(component);
        return static_cast<T&>(component);
    }
    template <class T>
    T& GetOrAdd() {
        T* component = Get<T>();
        return component ? *component : Add<T>();
    }

    // T is a class, a base class or an interface. "Above" and "below" begin with the object itself, hidden or not;
    // below is depth first, parents before children.
    template <class T>
    T* Get() const {
        return static_cast<T*>(Get(kClassId<T>));
    }
    template <class T>
    T* GetAbove(Hidden hidden = Hidden::Include) const {
        return static_cast<T*>(GetAbove(kClassId<T>, hidden));
    }
    template <class T>
    T* GetBelow(Hidden hidden = Hidden::Skip) const {
        return static_cast<T*>(GetBelow(kClassId<T>, hidden));
    }
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> found;
        for (const Component* component : m_components)
            if (T* match = component->As<T>()) found.push_back(match);
        return found;
    }
    template <class T>
    std::vector<T*> GetAllBelow(Hidden hidden = Hidden::Skip) const {
        std::vector<T*> found;
        VisitBelow(kClassId<T>, hidden, [&](void* match) { found.push_back(static_cast<T*>(match)); });
        return found;
    }
    void* Get(ClassId id) const;
    const std::vector<Component*>& Components() const { return m_components; }  // in authored order

    // Component::Call on every component. Says how many had the operation.
    int Send(std::string_view operation, std::initializer_list<Argument> arguments = {});
    int Send(std::string_view operation, std::span<const Argument> arguments);

    // Calls `step` for each running component; safe against whatever the step does.
    void ForEachRunning(const std::function<void(Component&)>& step);

private:
    friend class World;
    friend class Component;
    friend class ObjectCopier;
    friend class SceneBuilder;
    friend class Scene;
    friend class StandIns;

    explicit SceneObject(std::string name) : m_name(std::move(name)) {}
    ~SceneObject() override;

    Component& Attach(ClassId id);
    Component& Attach(const ClassInfo& info);
    void Launch(Component& component);
    bool ShouldBeActive() const;
    void Link(SceneObject* parent, Scene* scene);  // one of the two
    void TakeWorldPlace(Vec3 position, Quat rotation, Vec3 scale);
    void Unlink();
    std::vector<SceneObject*>& Siblings() const;
    void* GetAbove(ClassId id, Hidden hidden) const;
    void* GetBelow(ClassId id, Hidden hidden) const;
    void VisitBelow(ClassId id, Hidden hidden, const std::function<void(void*)>& visit) const;
    void TellParent();
    void TellReparented();

    std::vector<Component*> m_components;  // owned, as the children are
    Scene* m_scene = nullptr;              // of roots
    std::string m_name;
    std::string m_tag;
    SourcePlace m_authoredAt;
    uint8_t m_layer = 0;
    bool m_active = true;
    bool m_activeInHierarchy = false;
    bool m_static = false;
    bool m_dying = false;
};

// Copies the component's object and gives the copy's own component.
template <class T>
requires std::is_base_of_v<Component, T> T& CopyOf(const T& original, const CopyOptions& options = {}) {
    const auto& components = original.Object().Components();
    size_t index = 0;
    while (components[index] != &original) ++index;
    return static_cast<T&>(*original.Object().Copy(options).Components()[index]);
}
