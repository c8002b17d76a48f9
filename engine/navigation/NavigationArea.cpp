/*
 * Describes a box of walkable space and decides which colliders count as its ground; enabling it
 * hands it to the navigation, disabling takes it back.
 */
#include "engine/navigation/NavigationArea.h"

#include "engine/data/Fields.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"

void NavigationArea::Describe(Fields<NavigationArea>& f) {
    f.Base<Component>();
    f.Field("center", &NavigationArea::m_center);
    f.Field("size", &NavigationArea::m_size);
    f.Field("layers", &NavigationArea::m_layers);
}

Bounds NavigationArea::WorldBounds() const {
    // Bounds take half the size, and abs lets a negative size work like a positive one.
    return Bounds{m_center, glm::abs(m_size) / 2.f}.Transformed(Object().LocalToWorld());
}

bool NavigationArea::IsMadeOf(const Collider& collider) const {
    const SceneObject& object = collider.Object();
    // A trigger or a collider with a body is left out even on a static object.
    return (object.IsStatic() || m_layers.Has(object.Layer())) && !collider.IsTrigger() && !collider.Body();
}

void NavigationArea::OnEnabled() { Navigation::Instance().AddArea(*this); }

void NavigationArea::OnDisabled() { Navigation::Instance().RemoveArea(*this); }
