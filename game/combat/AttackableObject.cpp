#include "game/combat/AttackableObject.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableObjectManager.h"

void AttackableObject::Describe(Fields<AttackableObject>& f) {
    f.Base<Component>();
    FIELD(Friendly);
    FIELD(LookedAt);
    FIELD(ApproxHeight);
    FIELD(ApproxRadius);
}

void AttackableObject::OnEnabled() { AttackableObjectManager::Register(*this); }

void AttackableObject::OnDisabled() { AttackableObjectManager::Unregister(*this); }
