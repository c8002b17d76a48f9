#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/core/StackMemory.h"
#include "engine/core/Strings.h"
#include "engine/data/ClassInfo.h"
#include "engine/scene/Layers.h"
#include "engine/scene/ObjectCopier.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"

SceneObject::~SceneObject() {
    for (Component* component : m_components) delete component;
    for (SceneObject* child : m_children) delete child;
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    if (!parent) return Scenes::Active().CreateRoot(std::move(name));
    auto* object = new SceneObject(std::move(name));
    object->m_layer = parent->m_layer;
    object->m_static = parent->m_static;
    object->m_activeInHierarchy = parent->m_activeInHierarchy;
    object->Link(parent, nullptr);
    object->TellParent();
    return *object;
}

SceneObject& SceneObject::Copy(const CopyOptions& options) const {
    SceneObject& copy = ObjectCopier::CopyTree(*this);
    copy.Link(options.parent, options.parent ? nullptr : &Scenes::Active());
    if (options.keep == Keep::WorldPlace) copy.TakeWorldPlace(Position(), Rotation(), WorldScale());
    if (options.position) copy.SetPosition(*options.position);
    if (options.rotation) copy.SetRotation(*options.rotation);
    if (copy.GetScene().GetState() != Scene::State::Running) return copy;

    SceneObject* const root = &copy;
    World::Instance().Launch({&root, 1});
    copy.TellParent();
    return copy;
}

void SceneObject::Destroy() { World::Instance().m_doomedObjects.emplace_back(this); }

void SceneObject::DestroyNow() { World::Instance().Destroy(*this); }

void SceneObject::KeepAcrossScenes() {
    SetParent(nullptr);
    if (m_dying || m_parent) return;
    Unlink();
    Link(nullptr, &Scenes::Persistent());
}

void SceneObject::SetLayer(int layer) {
    assert(layer >= 0 && layer < Layers::kCount);
    if (layer == m_layer) return;
    m_layer = static_cast<uint8_t>(layer);
    ForEachRunning(&Component::OnLayerChanged);
}

void SceneObject::SetStatic(bool isStatic) {
    m_static = isStatic;
    for (SceneObject* child : m_children) child->SetStatic(isStatic);
}

std::string SceneObject::Path() const { return (m_parent ? m_parent->Path() : std::string()) + '/' + m_name; }

Scene& SceneObject::GetScene() const {
    if (m_parent) return m_parent->GetScene();
    return m_scene ? *m_scene : Scenes::Persistent();  // one that was destroyed in this frame has none
}

bool SceneObject::IsTemplate() const { return GetScene().GetState() == Scene::State::Template; }

bool SceneObject::ShouldBeActive() const {
    if (!m_active || m_dying) return false;
    return m_parent ? m_parent->m_activeInHierarchy : m_scene && m_scene->GetState() == Scene::State::Running;
}

void SceneObject::SetActive(bool active) {
    if (active == m_active) return;
    m_active = active;
    if (ShouldBeActive() == m_activeInHierarchy) return;
    World::Instance().RefreshActivity(*this);
    TellParent();
}

SceneObject& SceneObject::Root() { return m_parent ? m_parent->Root() : *this; }

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == m_parent || m_dying || (parent && !parent->IsAlive())) return;
    if (parent && parent->IsWithin(*this)) return Log::Error(Path() + " cannot be put under itself");

    const Vec3 position = Position();
    const Quat rotation = Rotation();
    const Vec3 scale = WorldScale();
    SceneObject* former = m_parent;
    Scene* scene = parent ? nullptr : &GetScene();
    Unlink();
    Link(parent, scene);
    if (keep == Keep::WorldPlace) TakeWorldPlace(position, rotation, scale);

    // Those that go on running hear of it; the others learn it by being enabled or disabled.
    if (m_activeInHierarchy && ShouldBeActive()) {
        TellReparented();
    } else if (m_activeInHierarchy || ShouldBeActive()) {
        World::Instance().RefreshActivity(*this);
    }
    if (former) former->ForEachRunning(&Component::OnChildrenChanged);
    TellParent();
}

void SceneObject::TakeWorldPlace(Vec3 position, Quat rotation, Vec3 scale) {
    SetPlace(position, rotation);
    const Vec3 before = m_localScale;
    SetLocalScale(Vec3(1));
    const Vec3 inherited = WorldScale();
    for (int axis = 0; axis < 3; ++axis)
        scale[axis] = inherited[axis] != 0 ? scale[axis] / inherited[axis] : before[axis];
    SetLocalScale(scale);
}

bool SceneObject::IsWithin(const SceneObject& ancestor) const {
    return this == &ancestor || (m_parent && m_parent->IsWithin(ancestor));
}

SceneObject& SceneObject::Child(int index) const {
    assert(index >= 0 && index < ChildCount());
    return *m_children[index];
}

std::vector<SceneObject*>& SceneObject::Siblings() const { return m_parent ? m_parent->m_children : m_scene->m_roots; }

int SceneObject::SiblingIndex() const {
    if (!IsAlive()) return 0;
    return static_cast<int>(std::ranges::find(Siblings(), this) - Siblings().begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!IsAlive()) return;
    auto& siblings = Siblings();
    index = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (siblings[index] == this) return;
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + index, this);
    TellParent();
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    auto* found = const_cast<SceneObject*>(this);
    for (std::string_view step : Strings::Words(path, "/")) {
        if (step == "..") {
            found = found->m_parent;
        } else if (step != ".") {
            const auto child = std::ranges::find(found->m_children, step, &SceneObject::m_name);
            found = child == found->m_children.end() ? nullptr : *child;
        }
        if (!found) return nullptr;
    }
    return found;
}

SceneObject* SceneObject::FindDescendant(std::string_view name) const {
    for (SceneObject* child : m_children) {
        if (child->m_name == name) return child;
        if (SceneObject* found = child->FindDescendant(name)) return found;
    }
    return nullptr;
}

Component& SceneObject::Attach(ClassId id) {
    assert(id->info && id->info->create && "the component's class is not in the ClassRegistry");
    return Attach(*id->info);
}

Component& SceneObject::Attach(const ClassInfo& info) {
    auto* component = reinterpret_cast<Component*>(static_cast<char*>(info.create()) + info.componentOffset);
    component->m_object = this;
    component->m_class = &info;
    m_components.push_back(component);
    return *component;
}

void SceneObject::Launch(Component& component) {
    if (GetScene().GetState() != Scene::State::Running) return;
    component.OnLoaded();
    if (!m_activeInHierarchy) return;
    World::Instance().Create(component);
    World::Instance().RefreshRunning(component);
}

void SceneObject::Link(SceneObject* parent, Scene* scene) {
    m_parent = parent;
    m_scene = scene;
    Siblings().push_back(this);
    Invalidate();
}

void SceneObject::Unlink() {
    if (!m_parent && !m_scene) return;
    auto& siblings = Siblings();
    // Short-lived objects are the ones that go, and they are at the end.
    siblings.erase(std::find(siblings.rbegin(), siblings.rend(), this).base() - 1);
    m_parent = nullptr;
    m_scene = nullptr;
}

void* SceneObject::Get(ClassId id) const {
    for (const Component* component : m_components)
        if (void* match = component->As(id)) return match;
    return nullptr;
}

void* SceneObject::GetAbove(ClassId id, Hidden hidden) const {
    for (const SceneObject* object = this; object; object = object->m_parent) {
        if (object != this && hidden == Hidden::Skip && !object->m_activeInHierarchy) continue;
        if (void* match = object->Get(id)) return match;
    }
    return nullptr;
}

void* SceneObject::GetBelow(ClassId id, Hidden hidden) const {
    if (void* match = Get(id)) return match;
    for (const SceneObject* child : m_children) {
        if (hidden == Hidden::Skip && !child->m_active) continue;
        if (void* match = child->GetBelow(id, hidden)) return match;
    }
    return nullptr;
}

void SceneObject::VisitBelow(ClassId id, Hidden hidden, const std::function<void(void*)>& visit) const {
    for (const Component* component : m_components)
        if (void* match = component->As(id)) visit(match);
    for (const SceneObject* child : m_children)
        if (hidden == Hidden::Include || child->m_active) child->VisitBelow(id, hidden, visit);
}

int SceneObject::Send(std::string_view operation, std::initializer_list<Argument> arguments) {
    return Send(operation, std::span(arguments));
}

int SceneObject::Send(std::string_view operation, std::span<const Argument> arguments) {
    int count = 0;
    StackMemory memory;
    for (Component* component : std::pmr::vector<Component*>(m_components.begin(), m_components.end(), &memory))
        count += component->IsAlive() && component->Call(operation, arguments);
    return count;
}

void SceneObject::ForEachRunning(const std::function<void(Component&)>& step) {
    if (!m_activeInHierarchy) return;
    StackMemory memory;
    for (Component* component : std::pmr::vector<Component*>(m_components.begin(), m_components.end(), &memory))
        if (component->IsRunning()) step(*component);
}

void SceneObject::TellParent() {
    if (m_parent) m_parent->ForEachRunning(&Component::OnChildrenChanged);
}

void SceneObject::TellReparented() {
    StackMemory memory;
    std::pmr::vector<Component*> components(&memory);
    VisitBelow(kClassId<Component>, Hidden::Skip,
               [&](void* match) { components.push_back(static_cast<Component*>(match)); });
    for (Component* component : components)
        if (component->IsRunning()) component->OnReparented();
}
