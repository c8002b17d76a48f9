#pragma once

#include <span>
#include <vector>

#include "engine/core/Service.h"
#include "engine/scene/StepList.h"

// Keeps the rules of a component's life: when it is loaded, created, enabled, stepped, disabled and destroyed.
// Memory is freed only in FinishFrame, so within a frame a plain pointer is safe to hold across any step.
class World : public Service<World> {
public:
    ~World();

    void RunFrameSteps();
    void RunLateSteps();
    void FinishFrame();  // destroys what was doomed

    // Calls a step on every running component of every scene.
    static void TellAll(void (Component::*step)());

private:
    friend class Component;
    friend class Scene;
    friend class SceneObject;
    using Components = std::vector<Component*>;

    // The first steps of trees that have just been built.
    void Launch(std::span<SceneObject* const> roots);
    // Makes the tree follow its active flags, with the steps that are due.
    void RefreshActivity(SceneObject& object);
    void RefreshRunning(Component& component);
    void Create(Component& component);
    void Destroy(SceneObject& object);
    void Destroy(Component& component);

    static void MarkActivity(SceneObject& object, bool active, Components& affected);
    static void CollectLoaded(SceneObject& object, Components& found);
    static void Revoke(SceneObject& object);
    void Wake(Components& components);
    void RunDestroyedSteps(SceneObject& object);
    void RunDestroyedStep(Component& component);
    void RunFirstFrames();

    StepList m_firstFrameSteps{Step::FirstFrame, 0};
    StepList m_frameSteps{Step::Frame, 1};
    StepList m_lateSteps{Step::LateFrame, 2};
    std::vector<Ref<SceneObject>> m_doomedObjects;
    std::vector<Ref<Component>> m_doomedComponents;
    std::vector<SceneObject*> m_deadObjects;
    Components m_deadComponents;
    std::vector<Components> m_spareLists;  // kept for their memory; several, since a step may show or hide more
};
