#include "game/enemies/large/NPCMeleeWeapon.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/SceneUtil.h"

void NPCMeleeWeapon::Describe(Fields<NPCMeleeWeapon>& f) {
    f.Base<Component>();
    FIELD(m_largeEnemy);
    FIELD(m_InactiveObject);
    FIELD(m_ActiveObject);
    FIELD(m_UVScrollingBlade);
    FIELD(m_UVScrollRate);
}

void NPCMeleeWeapon::SetWeapon(SceneObject* sheathed, SceneObject* drawn, Renderer* scrollingBlade) {
    m_InactiveObject = sheathed;
    m_ActiveObject = drawn;
    m_UVScrollingBlade = scrollingBlade;
}

void NPCMeleeWeapon::OnFrame(float dt) {
    const bool drawn = m_largeEnemy && m_largeEnemy->IsInMeleeOrMeleeable();
    SceneUtil::SetActive(m_ActiveObject, drawn);
    SceneUtil::SetActive(m_InactiveObject, !drawn);
    if (drawn && m_UVScrollingBlade) m_vUVScroll.Advance(*m_UVScrollingBlade, m_UVScrollRate * dt);
}
