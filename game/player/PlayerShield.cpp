#include "game/player/PlayerShield.h"

#include "engine/data/Fields.h"

void PlayerShield::Describe(Fields<PlayerShield>& f) { f.Base<AttackableObject>(); }
void PlayerShield::BlockNPCAttackID(int) {}
EShieldHitResult PlayerShield::TestForBlock(AttackInfo&) { return {}; }
bool PlayerShield::IsAttackBlocked(int) const { return {}; }
void PlayerShield::OnFailedToBlockAttack() {}
