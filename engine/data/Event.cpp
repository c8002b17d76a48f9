/*
 * Runs the calls bound to an event in list order, passing each its own constant if it has one and
 * otherwise the event's value.
 */
#include "engine/data/Event.h"

#include "engine/data/ClassInfo.h"
#include "engine/scene/SceneObject.h"

Argument::Argument(SceneObject* object) : value(Ref<SceneObject>(object)) {}

void BoundCalls::RunCalls(std::span<const Argument> ownValue) const {
    // A call may replace the list.
    for (const BoundCall& call : std::vector(m_calls)) {
        const std::span<const Argument> arguments = call.constant ? std::span(&*call.constant, 1) : ownValue;
        if (call.target) {
            call.target->Call(call.operation, arguments);
            continue;
        }
        // An object needs a bool as the first argument; without one the call does nothing.
        const bool* active = arguments.empty() ? nullptr : std::get_if<bool>(&arguments.front().value);
        if (call.object && active && call.operation == BoundCall::kSetActive) call.object->SetActive(*active);
    }
}
