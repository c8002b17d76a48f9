#pragma once

#include <memory>

#include "engine/core/Ref.h"

class AttackableObject;

// How others keep a unit: valid while the unit is on the field. It outlives its unit, and is valid again when a pooled
// unit comes back for another life, so whoever must not follow that one lets go the first time it is invalid.
class AttackableObjectReference {
public:
    AttackableObject* Attackable() const { return m_attackable; }  // none while it is invalid
    bool IsValid() const { return m_attackable != nullptr; }

    void OnObjectAdd(AttackableObject& unit);
    void OnObjectRemoved() { m_attackable = nullptr; }

private:
    Ref<AttackableObject> m_attackable;
};

using AttackableRef = std::shared_ptr<AttackableObjectReference>;

// None for no handle, and for one that is invalid.
inline AttackableObject* UnitOf(const AttackableRef& handle) { return handle ? handle->Attackable() : nullptr; }
