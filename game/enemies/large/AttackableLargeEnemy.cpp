#include "game/enemies/large/AttackableLargeEnemy.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/large/Wreckage.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/Player.h"
#include "game/player/melee/MeleeDef.h"
#include "game/player/melee/MeleeEnemy.h"

namespace large_enemy {

constexpr float kDeathRate = 0.25f;               // of the death timer, per second
constexpr float kLongestWaitForDeathAnim = 0.5f;  // seconds
constexpr float kExplosionProbeLength = 6;        // metres
constexpr float kDecalRange = 5;                  // metres

}  // namespace large_enemy

void AttackableLargeEnemy::Describe(Fields<AttackableLargeEnemy>& f) {
    f.Base<AttackableWaypointNPC>();
    FIELD(m_DeathDecal);
    FIELD(m_PrimaryWeapon);
    FIELD(m_MeleeIndicatorAttach);
    FIELD(m_ExplosionTemplate);
    FIELD(m_WreckageTemplate);
    FIELD(m_ExplodeAfterDeathAnim);
    FIELD(m_ExplodeAfterMeleeDeath);
    FIELD(m_ExplosionTransform);
    FIELD(m_SmokeParticles);
    FIELD(m_HideObjectsOnDeath);
}

void AttackableLargeEnemy::Init(bool forceReinitMaterials) {
    AttackableWaypointNPC::Init(forceReinitMaterials);
    ReleaseMeleeIndicator();
    m_life = {};
    m_Animator = Object().Get<Animator>();
    m_MeleeEnemy = Object().Get<MeleeEnemy>();
    if (m_MeleeEnemy) m_MeleeEnemy->Init();
    m_MovementBehaviour = Object().Get<BehaviourHandlerWaypointMovement>();
    SetHandlersEnabled(true);
    m_Hips = Object().FindDescendant("Hips");
    if (std::exchange(m_disabledColliders, false)) SetColliderEnabledRecursively(Object(), true);
    SetSmokeState(true);
    HideObjectsOnDeath(false);
}

void AttackableLargeEnemy::OnSpawn(Spawner& spawner) {
    AttackableWaypointNPC::OnSpawn(spawner);
    if (m_Animator) m_Animator->SetEnabled(true);
}

void AttackableLargeEnemy::OnDisabled() {
    ReleaseMeleeIndicator();
    AttackableWaypointNPC::OnDisabled();
}

void AttackableLargeEnemy::OnReturnToPool() {
    AttackableWaypointNPC::OnReturnToPool();
    if (auto* effects = Object().Get<CharacterEffects>()) effects->CleanUp();  // or its wound burns on in its next life
    ReleaseMeleeIndicator();
    m_life = {};
}

void AttackableLargeEnemy::SetHandlersEnabled(bool enabled) {
    if (m_MovementBehaviour) m_MovementBehaviour->SetEnabled(enabled);
    if (auto* attack = Object().Get<BehaviourHandlerAttack>()) attack->SetEnabled(enabled);
}

void AttackableLargeEnemy::ProcessCommand(const WaypointCommand& command) {
    AttackableWaypointNPC::ProcessCommand(command);
    if (command.eWaypointCommand == EWPCommand::Melee) HandleWaypointCommand_Melee(command);
    if (command.eWaypointCommand == EWPCommand::Jump) Prepare_Jump(command);
}

void AttackableLargeEnemy::HandleWaypointCommand_Melee(const WaypointCommand& command) {
    if (m_MeleeEnemy && !IsInMelee()) m_MeleeEnemy->SetMeleeDef(command.GetAssetParam<MeleeDef>());
    const auto order = static_cast<EWPCommandMelee>(Math::TruncateToInt(command.fCommandParam));
    if (m_MeleeEnemy && order != EWPCommandMelee::Disable) m_MeleeEnemy->SetConfinedSpace(command.bCommandObjParam);

    const auto offer = [&](int camera) {
        m_life.meleeAllowed = true;
        if (m_MeleeEnemy) m_MeleeEnemy->SetRequestedCameraIdx(camera);
    };
    switch (order) {
    case EWPCommandMelee::Enable_CamA: offer(0); break;
    case EWPCommandMelee::Enable_CamB: offer(1); break;
    case EWPCommandMelee::Enable_CamC: offer(2); break;
    case EWPCommandMelee::ForceInitiate: m_life.meleeAllowed = m_life.forceMelee = true; break;
    case EWPCommandMelee::Disable: m_life.meleeAllowed = false; break;
    }
    m_life.isJoustingMelee = command.bCommandObjParam2;
}

void AttackableLargeEnemy::OnFrame(float dt) {
    AttackableWaypointNPC::OnFrame(dt);
    if (!IsRunning()) return;  // a command has despawned it

    EnterMelee();  // a tap can begin the duel at any time, also in mid-jump
    switch (m_life.state) {
    case EState::Active: UpdateMeleeOffer(dt); break;
    case EState::Jumping: UpdateJump(dt); break;
    case EState::Dying: UpdateDying(dt); break;
    case EState::Melee: break;
    }
}

// If the walker has taken it on.
void AttackableLargeEnemy::EnterMelee() {
    if (IsInMelee() || m_life.state == EState::Dying || !IsDuelling()) return;
    ReleaseMeleeIndicator();  // or it would be seen again over the wreck
    if (m_MovementBehaviour) m_MovementBehaviour->SetEnabled(false);
    m_life.state = EState::Melee;
}

void AttackableLargeEnemy::UpdateMeleeOffer(float dt) {
    if (!m_MeleeEnemy) return;
    const Player* walker = Game::GetWalker();
    const bool decided = Game::GetLevelOutcome() != LevelOutcome::None;
    if (decided || (walker && walker->IsDead())) return ReleaseMeleeIndicator();
    HUD* hud = HUD::GetInstance();
    if (hud && !m_life.meleeIndicator && m_life.meleeAllowed && !m_life.isJoustingMelee) {
        m_life.meleeIndicator = hud->AllocMeleeIndicator();
        if (m_life.meleeIndicator) m_life.meleeIndicator->OnMeleeIndicatorStart(this, m_MeleeEnemy);
    }
    if (m_life.forceMelee) UpdateForcing(dt);
    if (m_life.meleeIndicator) {
        const Vec3 anchor = m_MeleeIndicatorAttach ? m_MeleeIndicatorAttach->Position() : GetCentre();
        m_life.meleeIndicator->UpdateState(anchor, m_life.meleeIndicatorTimer);
    }
    EnterMelee();
    if (IsInMelee() || m_life.meleeAllowed || !m_life.meleeIndicator) return;
    std::exchange(m_life.meleeIndicator, nullptr)->OnThreatEnded();
}

void AttackableLargeEnemy::UpdateForcing(float dt) {
    Player* walker = Game::GetWalker();
    if (!walker) return;
    if (CutsceneSequencer::IsActive()) return;  // its end would take the duel's camera away
    if (walker->IsInMeleeMode()) {  // with another: this one waits its turn, unless the level thinks better of it
        if (m_life.meleeAllowed) return;
        m_life.forceMelee = false;
        m_life.meleeIndicatorTimer = Life().meleeIndicatorTimer;
        return;
    }

    const bool inMatch = GameData::GetInstance().IsMultiplayerActive();
    if (!inMatch) m_life.meleeIndicatorTimer = std::max(0.f, m_life.meleeIndicatorTimer - dt);
    if (!inMatch && m_life.meleeIndicatorTimer > 0) return;

    m_life.forceMelee = false;
    OnMeleeForceStart.Emit();
    const bool strikesFirst = !inMatch || GetFuryPercentage() > walker->GetFuryPercentage();
    walker->BeginMelee(*this, *m_MeleeEnemy, strikesFirst, inMatch && m_life.isJoustingMelee);
}

void AttackableLargeEnemy::EndMelee() {
    if (m_life.state == EState::Dying) return;
    if (IsDead()) return OnKilled(nullptr);
    m_life.state = EState::Active;
    if (m_MovementBehaviour) m_MovementBehaviour->SetEnabled(true);
}

void AttackableLargeEnemy::ReleaseMeleeIndicator() {
    if (HUDThreatIndicator* indicator = std::exchange(m_life.meleeIndicator, nullptr)) indicator->OnThreatEliminated();
}

void AttackableLargeEnemy::OnAttacked_Internal(AttackInfo& attack, bool, bool, bool ignoreArmorBuff) {
    EnterMelee();  // a shell may land between the tap and this unit's next step
    // Its armour counts even against Kill, which makes up for that.
    if (!IsInMelee() || attack.Slot == ItemSlot::Weapon_Melee)
        return AttackableWaypointNPC::OnAttacked_Internal(
            attack, /*bAllowHitFlash=*/false, /*ResistancesAlreadyApplied=*/false, /*ignoreArmorBuff=*/false);

    ArmorDef::ApplyResistances(attack, *this);
    attack.Damage = std::min(attack.Damage, std::max(0.f, GetHP() - kDuelHitPoints));
    AttackableWaypointNPC::OnAttacked_Internal(attack, /*bAllowHitFlash=*/false, /*ResistancesAlreadyApplied=*/true,
                                               ignoreArmorBuff);
}

void AttackableLargeEnemy::Prepare_Jump(const WaypointCommand&) {
    const std::optional<Leap> jump = Leap::ToNextWaypoint(*this);
    if (!jump || m_life.state == EState::Melee || m_life.state == EState::Dying) return;
    m_life.state = EState::Jumping;
    m_life.jump = *jump;
    if (m_Animator) m_Animator->SetTrigger("Jump");
}

void AttackableLargeEnemy::UpdateJump(float dt) {
    m_life.jump.CarryToWaypoint(Object(), dt);
    if (m_life.jump.HasLanded()) m_life.state = EState::Active;
}

void AttackableLargeEnemy::OnKilled(const AttackInfo* attack) {
    const bool inMelee = IsInMelee();
    AttackableWaypointNPC::OnKilled(attack);
    ReleaseMeleeIndicator();
    SetHandlersEnabled(false);

    if (m_ExplosionTemplate) {
        const bool explodes = inMelee ? m_ExplodeAfterMeleeDeath : m_ExplodeAfterDeathAnim;
        if (explodes && inMelee) Explode();
        m_life.explodeOnDeathAnimCompleted = explodes && !inMelee;
        m_life.dissolveOnDeath = !explodes;
    }
    if (!m_DeathDecal.empty())
        DecalManager::SpawnDecal(m_DeathDecal, GetExplosionPos() + Math::kUp, Math::kUp, large_enemy::kDecalRange);
    Effects::ShakeCamera();
    if (!inMelee && m_Animator) {
        m_life.stateWhenKilled = m_Animator->StateName();
        m_Animator->SetTrigger("Dead");
    }
    SetSmokeState(false);
    HideObjectsOnDeath(true);
    m_life.state = EState::Dying;
    m_life.deathTimer = 1;
}

void AttackableLargeEnemy::UpdateDying(float dt) {
    if (m_life.explodeOnDeathAnimCompleted && !HasDeathAnimEnded(dt)) return;

    m_life.deathTimer -= large_enemy::kDeathRate * dt;
    if (m_life.dissolveOnDeath) {
        Dissolve();
    } else if (m_ExplosionTemplate) {
        m_life.deathTimer = 0;
    }
    if (std::exchange(m_life.explodeOnDeathAnimCompleted, false)) Explode();
    if (m_life.deathTimer <= 0) DespawnNow();
}

bool AttackableLargeEnemy::HasDeathAnimEnded(float dt) {
    if (!m_Animator) return true;
    // At first the animator still shows the walk, which has long run past its end.
    m_life.waitedForDeathAnim += dt;
    const bool begun = m_Animator->StateName() != m_life.stateWhenKilled;
    if (!begun && m_life.waitedForDeathAnim < large_enemy::kLongestWaitForDeathAnim) return false;
    return !m_Animator->IsInTransition() && m_Animator->NormalizedTime() >= 1;
}

void AttackableLargeEnemy::Dissolve() {
    if (!std::exchange(m_disabledColliders, true)) {
        SetColliderEnabledRecursively(Object(), false);
        m_Materials.UseInstancedMaterials();
        m_Materials.SetShaderVariant("_Dissolve");
    }
    m_Materials.SetFloat("_DissolveAmount", 1 - m_life.deathTimer);
}

void AttackableLargeEnemy::Explode() {
    Effects::Spawn(m_ExplosionTemplate, GetExplosionPos(), Math::AngleAxis(Object().Euler().y, Math::kUp));
    const SceneObject* remains = Effects::Spawn(m_WreckageTemplate, GetExplosionPos());
    if (auto* wreckage = remains ? remains->Get<Wreckage>() : nullptr) wreckage->TakeApart(Object());
}

Vec3 AttackableLargeEnemy::GetPosition() const {
    const Vec3 root = Object().Position();
    return IsInMelee() && m_Hips ? Vec3(m_Hips->Position().x, root.y, m_Hips->Position().z) : root;
}

Vec3 AttackableLargeEnemy::GetExplosionPos() const {
    if (!m_ExplosionTransform) return GetPosition();
    const Vec3 origin = m_ExplosionTransform->Position();
    const auto ground = Physics::Raycast({origin + Math::kUp, -Math::kUp}, large_enemy::kExplosionProbeLength,
                                         LayerMask::Of(LayerHelper::GetDefaultLayer()));
    return ground ? ground->point : origin;
}

void AttackableLargeEnemy::ResetParticlesOnMeleeCameraCut() {
    for (ParticleEmitter* smoke : m_SmokeParticles)
        if (smoke) smoke->Clear();
}

void AttackableLargeEnemy::SetSmokeState(bool enabled) { Effects::SetPlaying(m_SmokeParticles, enabled); }

void AttackableLargeEnemy::HideObjectsOnDeath(bool hidden) { SceneUtil::SetActive(m_HideObjectsOnDeath, !hidden); }

void AttackableLargeEnemy::SetColliderEnabledRecursively(const SceneObject& node, bool toggle) {
    for (Collider* collider : node.GetAllBelow<Collider>(Hidden::Include)) collider->SetEnabled(toggle);
}
