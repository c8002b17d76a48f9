/*
 * Turns a unit's loss of health into a damage level on its materials and passes the health on to
 * the DamageFXElements below it. OnAttacked sets the target, and OnFrame raises the shown level
 * towards it and then disables the component. Init must come first, as it supplies the unit.
 */
#include "game/combat/effects/DamageFX.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/effects/DamageFXElement.h"

namespace {
constexpr float kDamageLevelRate = 0.5f;  // per second
}

void DamageFX::Describe(Fields<DamageFX>& f) {
    f.Base<Component>();
    FIELD(MaxTextureDamageAmount);
}

void DamageFX::Init(AttackableObject& unit) {
    m_attackable = &unit;
    m_damageValue = m_damageValueTarget = 0;
    m_elements.clear();
    // Hidden ones are included because each element's Init switches its object off, and a later
    // Init must find them again.
    for (DamageFXElement* element : Object().GetAllBelow<DamageFXElement>(Hidden::Include)) {
        m_elements.emplace_back(element);
        element->Init();
    }
    SetEnabled(false);

    OnAttacked(nullptr);  // a worn walker begins damaged
    m_damageValue = m_damageValueTarget;
    // Level and target are equal here, so without the flag OnFrame would return before it wrote
    // the level to the materials.
    m_forceUpdate = m_damageValue > 0;
    OnFrame(0);
}

void DamageFX::OnAttacked(const AttackInfo* /*attack*/) {
    if (!m_attackable) return;
    m_attackable->m_Materials.UseInstancedMaterials();
    const float health = m_attackable->GetHP() / m_attackable->GetInitialHP();
    if (health > 1) return;
    // With the maximum at 0.6, half health gives 0.3 and none gives 0.6.
    m_damageValueTarget = Math::Lerp(MaxTextureDamageAmount, 0.f, health);
    // The shown level only rises: after healing the target is lower and OnFrame leaves the level
    // alone. At 0.5 per second, going from 0 to 0.6 takes 1.2 seconds.
    if (m_damageValueTarget > m_damageValue) SetEnabled(true);
    for (DamageFXElement* element : m_elements) {
        if (element && health <= 0) element->Stop();
        if (element && health > 0) element->CheckForActivation(health);
    }
}

void DamageFX::OnFrame(float dt) {
    if (!m_attackable || (m_damageValueTarget <= m_damageValue && !m_forceUpdate)) return;
    m_forceUpdate = false;
    m_damageValue = std::min(m_damageValue + kDamageLevelRate * dt, m_damageValueTarget);
    m_attackable->m_Materials.SetFloat("_DamageLevel", m_damageValue);
    if (m_damageValue >= m_damageValueTarget) SetEnabled(false);
}

void EnemyDissolver::Describe(Fields<EnemyDissolver>& f) { f.Base<Component>(); }
