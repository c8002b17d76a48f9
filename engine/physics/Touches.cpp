#include "engine/physics/Touches.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"

namespace {

// Those of `touches` whose pair is not among `others`, each pair once.
RecycledVector<ColliderTouch> TouchesNotAmong(const RecycledVector<ColliderTouch>& touches,
                                              const RecycledVector<ColliderTouch>& others) {
    using Pair = std::pair<const Collider*, const Collider*>;
    std::set<Pair, std::less<>, RecyclingAllocator<Pair>> seen;
    const auto isNew = [&seen](const ColliderTouch& touch) {
        return seen.insert(std::minmax({touch.first.Get(), touch.second.Get()}, std::less())).second;
    };
    for (const ColliderTouch& touch : others) isNew(touch);
    RecycledVector<ColliderTouch> rest;
    for (const ColliderTouch& touch : touches)
        if (isNew(touch)) rest.push_back(touch);
    return rest;
}

// Any step may destroy either collider.
template <class Hear>
void TellOf(const Ref<Collider>& collider, const Ref<Collider>& other, Hear hear) {
    if (!collider) return;
    const RigidBody* body = collider->Body();
    const Ref<SceneObject> bodyObject = body && &body->Object() != &collider->Object() ? &body->Object() : nullptr;
    const auto tell = [&](Component& component) {
        if (other) hear(component, *other);
    };
    collider->Object().ForEachRunning(tell);
    if (bodyObject) bodyObject->ForEachRunning(tell);
}

void TellBoth(const RecycledVector<ColliderTouch>& touches, void (Component::*step)(Collider&)) {
    for (const ColliderTouch& touch : touches) {
        TellOf(touch.first, touch.second, std::mem_fn(step));
        TellOf(touch.second, touch.first, std::mem_fn(step));
    }
}

}  // namespace

void Touches::ReportContacts(RecycledVector<ColliderTouch> contacts) {
    const RecycledVector<ColliderTouch> begun = TouchesNotAmong(contacts, m_contacts);
    m_contacts = std::move(contacts);
    for (const ColliderTouch& touch : begun) {
        TellOf(touch.first, touch.second, [&touch](Component& component, Collider& other) {
            component.OnContact({other, touch.point, touch.normal, touch.relativeVelocity});
        });
        TellOf(touch.second, touch.first, [&touch](Component& component, Collider& other) {
            component.OnContact({other, touch.point, -touch.normal, -touch.relativeVelocity});
        });
    }
}

void Touches::ReportTriggerOverlaps(RecycledVector<ColliderTouch> overlaps) {
    const RecycledVector<ColliderTouch> before = std::exchange(m_overlaps, std::move(overlaps));
    TellBoth(TouchesNotAmong(before, m_overlaps), &Component::OnTriggerLeft);
    TellBoth(TouchesNotAmong(m_overlaps, before), &Component::OnTriggerEntered);
}
