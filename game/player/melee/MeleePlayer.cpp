#include "game/player/melee/MeleePlayer.h"

#include "engine/data/Fields.h"

void MeleePlayer::Describe(Fields<MeleePlayer>& f) {
    f.Base<MeleeAnimator>();
    FIELD(WeaponTransform);
    FIELD(ChestTransform);
    FIELD(m_meleeInteractionTutorialTemplate);
}

void MeleePlayer::OnCreated() {}
void MeleePlayer::OnFrame(float) {}
void MeleePlayer::BeginMelee(AttackableObject&, MeleeEnemy&, bool, bool) {}
void MeleePlayer::OnTap() {}
void MeleePlayer::ReleaseMeleeEnemyIndicator() {}
bool MeleePlayer::IsMeleeMarkerInHitWindow() const { return false; }
float MeleePlayer::InvMeleeTimeScale() const { return 1; }
