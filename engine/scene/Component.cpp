#include "engine/scene/Component.h"

#include "engine/data/Fields.h"
#include "engine/scene/Routines.h"
#include "engine/scene/World.h"

void Component::Describe(Fields<Component>& f) { OPERATION(SetEnabled); }

bool Component::Overrides(Step step) const { return (m_class->steps & static_cast<uint32_t>(step)) != 0; }

void Component::SetEnabled(bool enabled) {
    m_enabled = enabled;
    if (m_created) World::Instance().RefreshRunning(*this);
}

void Component::Destroy() { World::Instance().m_doomedComponents.emplace_back(this); }

void Component::DestroyNow() { World::Instance().Destroy(*this); }

void* Component::WholeObject() const {
    return reinterpret_cast<char*>(const_cast<Component*>(this)) - m_class->componentOffset;
}

void* Component::As(ClassId id) const { return m_class->Cast(WholeObject(), id); }

bool Component::Call(std::string_view operation, std::span<const Argument> arguments) {
    const OperationInfo* found = m_class->FindOperation(operation, arguments);
    if (!found) found = m_class->FindOperation(operation, arguments = {});
    if (found) found->call(static_cast<char*>(WholeObject()) + found->offset, arguments);
    return found != nullptr;
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (m_dying || !m_object->IsActiveInHierarchy()) return {};
    return Routines::Instance().Start(*this, std::move(routine));
}

void Component::StopAllRoutines() {
    if (m_routineCount > 0) Routines::Instance().StopAll(*this);
}
