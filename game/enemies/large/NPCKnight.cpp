#include "game/enemies/large/NPCKnight.h"

#include "engine/data/Fields.h"
#include "engine/physics/RigidBody.h"
#include "game/combat/AttackInfo.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/Player.h"
#include "game/player/effects/ShellEjector.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace npc_knight {

// Once either knight has less of his hit points than this share, the rival breaks off the shooting and charges: the
// duel is to decide.
constexpr float kNearlyBeaten = 0.35f;
constexpr float kChargeSpeed = 1.3f;  // times his own

float ShareLeft(const AttackableObject& knight) { return knight.GetHP() / knight.GetInitialHP(); }

float OpponentStat(float (KnightState::*total)() const) {
    const auto& opponent = GameData::GetInstance().GetMultiplayerData().GetCurrentOpponent();
    return opponent && opponent->m_knightState ? (*opponent->m_knightState.*total)() : 1;
}

// A weapon is known by the name of its object, in this order.
constexpr std::pair<std::string_view, CannonSubType> kCannons[] = {{"BattleCannon", CannonSubType::BattleCannon},
                                                                   {"GatlingCannon", CannonSubType::GatlingCannon},
                                                                   {"ThermalCannon", CannonSubType::ThermalCannon},
                                                                   {"LightningCannon", CannonSubType::LightningCannon}};
constexpr std::pair<std::string_view, GunSubType> kGuns[] = {
    {"Scorva", GunSubType::Scorva}, {"Brennet", GunSubType::Brennet}, {"Rovededu", GunSubType::Rovededu}};

void Configure(const BehaviourHandlerAttack& handler, std::string_view weaponName, const KnightWeaponEffects& effects) {
    for (const auto& [name, kind] : kCannons) {
        if (weaponName.find(name) == weaponName.npos) continue;
        if (auto* cannon = handler.As<BehaviourHandlerNPCKnightCannon>()) cannon->Setup(kind, effects);
        return;
    }
    for (const auto& [name, kind] : kGuns) {
        if (weaponName.find(name) == weaponName.npos) continue;
        if (auto* gun = handler.As<BehaviourHandlerNPCKnightGun>()) gun->Setup(kind, effects);
        return;
    }
}

}  // namespace npc_knight

void NPCKnight::Describe(Fields<NPCKnight>& f) {
    f.Base<AttackableLargeEnemy>();
    FIELD(m_AttackBehaviours);
}

void NPCKnight::OnCreated() {
    if (auto* body = Object().Get<RigidBody>())
        body->SetInterpolated(PerformanceManager::GetPhysicsInterpolationMode());
    Friendly = false;
    AttackableLargeEnemy::OnCreated();
}

void NPCKnight::OnFirstFrame() {
    AttackableLargeEnemy::OnFirstFrame();
    Init(true);
}

void NPCKnight::Init(bool) { AttackableLargeEnemy::Init(true); }

void NPCKnight::OnSpawn(Spawner& spawner) {
    AttackableLargeEnemy::OnSpawn(spawner);
    m_match = {};
    // The dresser keeps the last opponent that it has seen, whose armour the knights of the story must not wear.
    if (!GameData::GetInstance().IsMultiplayerActive()) return;
    Dress();
    if (const HUD* hud = HUD::GetInstance()) m_match.furyMeter = hud->GetOpponentFuryMeter();
    m_match.playerWargearStatDmgMultiplier = Player::GetMultiplayerWargearStatOpponentDmgMultiplier();
    m_match.npcKnightWargearStatDmgResistance =
        npc_knight::OpponentStat(&KnightState::CalcMultiplayerDamageTakenFactor);
}

void NPCKnight::Dress() {
    WargearManager& dresser = WargearManagers::Get(KnightInstance::Opponent);
    const std::shared_ptr<KnightState> state = dresser.GetKnightState();
    if (!state) return;
    dresser.Init(state, &Object(), nullptr, false);
    FindRenderers();
    m_Materials.Init(Renderers, true);
    const bool magma = state->m_knightMesh == KnightModel::MeshType::VezidIverod;
    m_Materials.SetShaderKeyword("MAGMA_FX_ON", magma);
    m_Materials.SetShaderKeyword("MAGMA_FX_OFF", !magma);
}

void NPCKnight::OnFrame(float dt) {
    using namespace npc_knight;
    const Player* walker = Game::GetWalker();
    const bool hasToDecide = m_match.furyMeter && walker && !m_match.charges && GetState() == EState::Active;
    if (hasToDecide && !walker->HasFallen() && std::min(ShareLeft(*this), ShareLeft(*walker)) < kNearlyBeaten) Charge();
    AttackableLargeEnemy::OnFrame(dt);
}

void NPCKnight::Charge() {
    for (EBHWeaponType slot : EnumValues<EBHWeaponType>())
        ProcessCommand({BehaviourHandlerAttack::GetEWPCommandForWeaponType(slot), 0});
    m_match.charges = true;
    ZRAudio::Play(m_SpawnAudioID, GetPosition());
    auto* movement = Object().Get<BehaviourHandlerWaypointMovement>();
    if (!movement) return;
    movement->m_bPaused = false;
    movement->SetTargetSpeedMultiplier(npc_knight::kChargeSpeed);
}

void NPCKnight::OnReturnToPool() {
    AttackableLargeEnemy::OnReturnToPool();
    m_Materials.SetShaderKeyword("MAGMA_FX_ON", false);
    m_Materials.SetShaderKeyword("MAGMA_FX_OFF", false);
    m_match = {};
}

void NPCKnight::SetNPCWeapon(NPCWeapon& weapon, EBHWeaponType slot, const KnightWeaponEffects& effects) {
    const auto index = static_cast<size_t>(slot);
    BehaviourHandlerAttack* handler = index < m_AttackBehaviours.size() ? m_AttackBehaviours[index].Get() : nullptr;
    if (!handler) return;
    weapon.SetEnabled(true);
    handler->SetNPCWeapon(&weapon);
    weapon.Init(this);  // a knight that is spawned again gets no second Init
    npc_knight::Configure(*handler, weapon.Object().Name(), effects);
    if (slot == EBHWeaponType::Primary) m_PrimaryWeapon = &weapon;
}

void NPCKnight::ProcessCommand(const WaypointCommand& command) {
    const EWPCommand kind = command.eWaypointCommand;
    if (m_match.charges && kind != EWPCommand::MP_MeleeStartingSoon && kind != EWPCommand::Melee) return;
    AttackableLargeEnemy::ProcessCommand(command);
    HUD* hud = HUD::GetInstance();
    if (!hud) return;
    if (command.eWaypointCommand == EWPCommand::Melee) hud->StopMeleeWarningHUDAnim();
    if (command.eWaypointCommand != EWPCommand::MP_MeleeStartingSoon || !m_PathTracker) return;
    hud->StartMeleeWarningHUDAnim(m_MeleeIndicatorAttach ? m_MeleeIndicatorAttach.Get() : &Object(), &Object(),
                                  m_PathTracker->GetPositionNextWaypointWithCommand(EWPCommand::Melee));
}

void NPCKnight::OnAttacked_Internal(AttackInfo& attack, bool bAllowHitFlash, bool ResistancesAlreadyApplied,
                                    bool ignoreArmorBuff) {
    if (attack.Source == AttackSource::Player)
        attack.Damage *= m_match.playerWargearStatDmgMultiplier * m_match.npcKnightWargearStatDmgResistance;
    AttackableLargeEnemy::OnAttacked_Internal(attack, bAllowHitFlash, ResistancesAlreadyApplied, ignoreArmorBuff);
    if (m_match.furyMeter) m_match.furyMeter->ApplyDamageTakeFury(attack.Damage);
}

// The less a shot would leave him the less it takes, and never all.
void NPCKnight::ApplyArmorBuff(AttackInfo& attack) {
    AttackableLargeEnemy::ApplyArmorBuff(attack);
    if (!m_match.furyMeter) return;
    attack.Damage *= std::min(1.f, GetHP() / (npc_knight::kNearlyBeaten * GetInitialHP() + attack.Damage));
}

// Who falls first has lost.
void NPCKnight::OnKilled(const AttackInfo* attack) {
    Player* walker = Game::GetWalker();
    if (walker && GameData::GetInstance().IsMultiplayerActive()) walker->WinMatch();
    AttackableLargeEnemy::OnKilled(attack);
    // Its weapons break off their bursts, and only the end of one would stop the cases.
    for (ShellEjector* ejector : Object().GetAllBelow<ShellEjector>()) ejector->SetContinuousEjection(false);
}

float NPCKnight::GetFuryPercentage() const { return m_match.furyMeter ? m_match.furyMeter->GetFuryPercentage() : 0; }

float NPCKnight::GetMultiplayerWargearStatOpponentDmgMultiplier() {
    return npc_knight::OpponentStat(&KnightState::CalcTotalMultiplayerOpponentDmgMultiplier);
}

float NPCKnight::GetMultiplayerWargearStatOpponentDmgResistance() {
    return npc_knight::OpponentStat(&KnightState::CalcTotalMultiplayerOpponentDmgResistance);
}

float NPCKnight::GetMultiplayerWargearStatFuryBuildupMultiplier() {
    return npc_knight::OpponentStat(&KnightState::CalcTotalMultiplayerFuryMeterBuildupMultiplier);
}

float NPCKnight::GetMultiplayerWargearStatFuryBuildupResistance() {
    return npc_knight::OpponentStat(&KnightState::CalcTotalMultiplayerFuryMeterBuildupResistance);
}
