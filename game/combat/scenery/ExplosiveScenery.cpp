#include "game/combat/scenery/ExplosiveScenery.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObjectManager.h"

void ExplosiveScenery::Describe(Fields<ExplosiveScenery>& f) {
    f.Base<AttackableSceneryItem>();
    FIELD(m_Blast);
    FIELD(m_BlastDelay);
}

void ExplosiveScenery::OnKilled(const AttackInfo* attack) {
    AttackableSceneryItem::OnKilled(attack);
    m_fuse = m_BlastDelay;
}

void ExplosiveScenery::OnFrame(float dt) {
    AttackableSceneryItem::OnFrame(dt);
    if (!m_fuse || (*m_fuse -= dt) > 0) return;
    m_fuse.reset();
    Blast();
}

void ExplosiveScenery::Blast() {
    if (!m_Blast) return;
    AttackInfo blast;
    m_Blast->GetAttackInfo(blast, m_iLevel);
    blast.HitPos = blast.SourcePos = blast.OriginPos = GetPosition();
    blast.HitNormal = Math::kUp;
    blast.SourceFaction = FactionType::Duskwarden;  // the walker set it off, and may walk through it
    AttackableObjectManager::ApplyDamage(blast, nullptr);
}
