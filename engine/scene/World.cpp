#include "engine/scene/World.h"

#include <algorithm>
#include <utility>

#include "engine/core/Time.h"
#include "engine/data/ClassInfo.h"
#include "engine/scene/Scenes.h"

namespace {
constexpr size_t kShortList = 128;  // sorted in place, so that showing a pooled object allocates nothing

void SortByStepOrder(std::vector<Component*>& components) {
    const auto order = [](const Component* component) { return component->Class().stepOrder; };
    if (std::ranges::is_sorted(components, {}, order)) return;
    if (components.size() > kShortList) return void(std::ranges::stable_sort(components, {}, order));
    for (auto next = components.begin(); next != components.end(); ++next)
        std::rotate(std::ranges::upper_bound(components.begin(), next, order(*next), {}, order), next, next + 1);
}
}  // namespace

World::~World() { FinishFrame(); }

void World::RunFrameSteps() {
    RunFirstFrames();
    m_frameSteps.Walk([dt = Time::Delta()](Component& component) { component.OnFrame(dt); });
}

void World::RunLateSteps() {
    RunFirstFrames();
    m_lateSteps.Walk([dt = Time::Delta()](Component& component) { component.OnLateFrame(dt); });
}

void World::TellAll(void (Component::*step)()) {
    Components all = Scenes::FindAll<Component>();
    SortByStepOrder(all);
    for (Component* component : all)
        if (component->m_running) (component->*step)();
}

// A first-frame step may show further objects, whose own must run before the pass that follows.
void World::RunFirstFrames() {
    for (bool ranAny = true; std::exchange(ranAny, false);) {
        m_firstFrameSteps.Walk([&](Component& component) {
            m_firstFrameSteps.Remove(component);
            component.m_hadFirstFrame = true;
            component.OnFirstFrame();
            ranAny = true;
        });
    }
}

void World::FinishFrame() {
    while (!m_doomedObjects.empty() || !m_doomedComponents.empty()) {
        for (const Ref<Component>& component : std::exchange(m_doomedComponents, {}))
            if (component) Destroy(*component);
        for (const Ref<SceneObject>& object : std::exchange(m_doomedObjects, {}))
            if (object) Destroy(*object);
    }
    while (!m_deadObjects.empty() || !m_deadComponents.empty()) {
        for (Component* component : std::exchange(m_deadComponents, {})) delete component;
        for (SceneObject* object : std::exchange(m_deadObjects, {})) delete object;
    }
}

void World::Launch(std::span<SceneObject* const> roots) {
    Components loaded;
    Components awake;
    for (SceneObject* root : roots) {
        CollectLoaded(*root, loaded);
        if (root->ShouldBeActive()) MarkActivity(*root, true, awake);
    }
    SortByStepOrder(loaded);
    for (Component* component : loaded)
        if (!component->m_dying) component->OnLoaded();
    Wake(awake);
}

void World::CollectLoaded(SceneObject& object, Components& found) {
    for (Component* component : object.m_components)
        if (component->Overrides(Step::Loaded)) found.push_back(component);
    for (SceneObject* child : object.Children()) CollectLoaded(*child, found);
}

void World::RefreshActivity(SceneObject& object) {
    const bool active = object.ShouldBeActive();
    if (active == object.m_activeInHierarchy) return;
    Components affected;
    if (!m_spareLists.empty()) {
        affected = std::move(m_spareLists.back());
        m_spareLists.pop_back();
    }
    MarkActivity(object, active, affected);
    if (active) {
        Wake(affected);
    } else {
        for (Component* component : affected) component->StopAllRoutines();
        for (Component* component : affected) RefreshRunning(*component);
    }
    affected.clear();
    m_spareLists.push_back(std::move(affected));
}

void World::MarkActivity(SceneObject& object, bool active, Components& affected) {
    object.m_activeInHierarchy = active;
    affected.insert(affected.end(), object.m_components.begin(), object.m_components.end());
    for (SceneObject* child : object.Children())
        if (child->m_activeInHierarchy != child->ShouldBeActive()) MarkActivity(*child, active, affected);
}

// All are created, also those that an earlier one hides, before any is enabled.
void World::Wake(Components& components) {
    SortByStepOrder(components);
    for (Component* component : components) Create(*component);
    for (Component* component : components) RefreshRunning(*component);
}

void World::Create(Component& component) {
    if (component.m_created || component.m_dying) return;
    component.m_created = true;
    component.OnCreated();
}

void World::RefreshRunning(Component& component) {
    const bool running =
        component.m_created && component.m_enabled && !component.m_dying && component.m_object->m_activeInHierarchy;
    if (running == component.m_running) return;
    component.m_running = running;
    if (running) {
        if (!component.m_hadFirstFrame) m_firstFrameSteps.Add(component);
        m_frameSteps.Add(component);
        m_lateSteps.Add(component);
        component.OnEnabled();
    } else {
        for (StepList* list : {&m_firstFrameSteps, &m_frameSteps, &m_lateSteps}) list->Remove(component);
        component.OnDisabled();
    }
}

void World::Destroy(SceneObject& object) {
    if (object.m_dying) return;
    RunDestroyedSteps(object);
    SceneObject* parent = object.Parent();
    object.Unlink();
    Revoke(object);
    m_deadObjects.push_back(&object);
    if (parent) parent->ForEachRunning(&Component::OnChildrenChanged);
}

// From the top down, so that a step can still rescue a child, such as a pooled one, by giving it another parent.
void World::RunDestroyedSteps(SceneObject& object) {
    object.m_dying = true;
    RefreshActivity(object);
    const auto isSpared = [](const auto* thing) { return !thing->m_dying; };
    for (auto& own = object.m_components;;) {
        const auto next = std::ranges::find_if(own, isSpared);
        if (next == own.end()) break;
        RunDestroyedStep(**next);
    }
    // Steps may add, move and remove children: go round until none is left out.
    const auto& children = object.Children();
    while (std::ranges::any_of(children, isSpared))
        for (size_t i = 0; i < children.size(); ++i)
            if (isSpared(children[i])) RunDestroyedSteps(*children[i]);
}

void World::RunDestroyedStep(Component& component) {
    component.m_dying = true;
    component.StopAllRoutines();
    RefreshRunning(component);
    if (component.m_created) component.OnDestroyed();
}

void World::Revoke(SceneObject& object) {
    object.RevokeRefs();
    for (Component* component : object.m_components) component->RevokeRefs();
    for (SceneObject* child : object.Children()) Revoke(*child);
}

void World::Destroy(Component& component) {
    if (component.m_dying) return;
    RunDestroyedStep(component);
    std::erase(component.m_object->m_components, &component);
    component.RevokeRefs();
    m_deadComponents.push_back(&component);
}
