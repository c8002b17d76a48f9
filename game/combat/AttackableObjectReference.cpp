/*
 * Makes the handle valid by storing the unit, at once for everyone who shares it.
 */
#include "game/combat/AttackableObjectReference.h"

#include "game/combat/AttackableObject.h"

void AttackableObjectReference::OnObjectAdd(AttackableObject& unit) { m_attackable = &unit; }
