#pragma once

#include <cstdint>
#include <span>

#include "engine/core/ClassId.h"
#include "engine/core/Ref.h"

class Camera;
class Collider;
class RenderTexture;
class Routine;
class RoutineHandle;
class SceneObject;
struct Argument;
struct Contact;
template <class T>
class Fields;

// The steps for which it matters whether a class overrides them.
enum class Step : uint32_t {
    Loaded = 1,
    FirstFrame = 2,
    Frame = 4,
    LateFrame = 8,
    RenderImage = 16,
    Contact = 32,
};

// One piece of what a scene object is and does. Constructors also run for templates, so they only set defaults; work
// begins in the steps. Every class has a Describe of its own (see Fields.h) and is added to the ClassRegistry.
class Component : public Referable {
public:
    static void Describe(Fields<Component>& f);
    static constexpr int kStepOrder = 0;  // hide it in a subclass to step before (less) or after (more) the others

    // Once for each component of a scene or a copy, hidden ones too, before any OnCreated. Never for templates.
    virtual void OnLoaded() {}
    // Once, when its object is first active in the hierarchy, switched on or not. Values and references are in.
    virtual void OnCreated() {}
    // Whenever it begins and ends to run: switched on, on an object that is active in the hierarchy.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    virtual void OnFirstFrame() {}
    virtual void OnFrame(float /*dt*/) {}  // scaled seconds
    virtual void OnLateFrame(float /*dt*/) {}
    virtual void OnDestroyed() {}  // only after OnCreated; Refs to it and to its tree still hold

    // The rest reach running components only.
    virtual void OnTriggerEntered(Collider& /*other*/) {}
    virtual void OnTriggerLeft(Collider& /*other*/) {}
    virtual void OnContact(const Contact&) {}
    virtual void OnBeforeRender(Camera&) {}  // of a camera on the same object
    virtual void OnAfterRender(Camera&) {}
    virtual void OnRenderImage(RenderTexture& /*source*/, RenderTexture& /*destination*/) {}
    virtual void OnApplicationPaused() {}
    virtual void OnApplicationResumed() {}
    virtual void OnApplicationQuitting() {}
    virtual void OnReparented() {}       // its object, or one above it
    virtual void OnChildrenChanged() {}  // one came, went, was shown, hidden or put in another place of the order
    virtual void OnLayerChanged() {}
    virtual void OnFieldsWritten() {}  // by a clip, which goes round the setters

    SceneObject& Object() const { return *m_object; }
    const ClassInfo& Class() const { return *m_class; }
    bool Overrides(Step step) const;

    bool IsEnabled() const { return m_enabled; }  // its own switch
    void SetEnabled(bool enabled);
    bool IsRunning() const { return m_running; }  // between OnEnabled and OnDisabled

    void Destroy();     // at the end of the frame
    void DestroyNow();  // its memory still lasts until then

    // This as a T, which may be a base class or an interface; null when it is none.
    template <class T>
    T* As() const {
        return static_cast<T*>(As(kClassId<T>));
    }
    void* As(ClassId id) const;
    void* WholeObject() const;  // what the offsets of Class() count from

    // Calls the described operation of that name for these arguments, or else one that takes none. False for neither.
    bool Call(std::string_view operation, std::span<const Argument> arguments);

    // Runs up to its first wait at once. It ends when the object is hidden or this is destroyed, but goes on while
    // this is only switched off. On a hidden object it does not start. See Routine.h.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

protected:
    Component() = default;

private:
    friend class SceneObject;
    friend class World;
    friend class StepList;
    friend class Routines;
    friend class ObjectCopier;

    SceneObject* m_object = nullptr;
    const ClassInfo* m_class = nullptr;
    uint32_t m_listPlaces[3] = {};  // in the StepLists that hold it
    uint16_t m_routineCount = 0;
    bool m_enabled = true;
    bool m_created = false;
    bool m_running = false;
    bool m_hadFirstFrame = false;
    bool m_dying = false;
};
