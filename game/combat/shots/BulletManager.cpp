#include "game/combat/shots/BulletManager.h"

#include "engine/data/Fields.h"
#include "game/combat/shots/BulletDef.h"

void BulletManager::Describe(Fields<BulletManager>& f) {
    f.Base<Component>();
    FIELD(DefaultDef);
}

void BulletManager::Launch(const std::shared_ptr<BulletDef>& def, Vec3 vFrom, Vec3 vAt, const AttackableObject& parent,
                           int iNPCAttackID, bool bApplyDamageModifier, FactionType sourceFaction) {
    if (!s_Instance || (!def && !s_Instance->DefaultDef)) return;
    s_Instance->m_Bullets.emplace_back().Launch(def ? def : s_Instance->DefaultDef, vFrom, vAt, parent, sourceFaction,
                                                iNPCAttackID, bApplyDamageModifier);
}

void BulletManager::OnFrame(float dt) {
    for (size_t i = m_Bullets.size(); i-- > 0;) {
        Bullet bullet = std::move(m_Bullets[i]);  // what it hits may fire back, and so move the list
        if (bullet.Update(dt)) {
            m_Bullets.erase(m_Bullets.begin() + i);
        } else {
            m_Bullets[i] = std::move(bullet);
        }
    }
}
