#include "game/combat/shots/ProjectileLumeCannon.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/effects/LightningArc.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/presentation/audio/ZRAudio.h"

namespace lume_cannon {
namespace {

constexpr float kReachAhead = 1;      // metres beyond its drawn end
constexpr float kShortestArc = 1.5f;  // metres
constexpr float kNever = 100;         // seconds
constexpr float kLatestStart = 100;   // seconds into the shader's flicker
constexpr float kLaserRepeatsPerMetre = 0.15f;
constexpr float kLightningRepeatsPerMetre = 0.02f;

float ArcReach() {
    const GameData& data = GameData::GetInstance();
    const float factor =
        data.IsMultiplayerActive() ? CoreValues::Get().MultiplayerValues.LightningCannonBlastRadiusMultiplier : 1;
    return data.GetPlayerData().GetStats().m_fCannonBlastRadius * factor;
}

// The shield stops only a beam that the player has chosen to block.
LayerMask WithShieldIfBlocked(LayerMask layers, int attackID) {
    const Player* walker = Game::GetWalker();
    const LayerMask shield = LayerMask::Of(LayerHelper::GetShieldLayer());
    const bool blocked = walker && walker->GetShield() && walker->GetShield()->IsAttackBlocked(attackID);
    return blocked ? layers | shield : layers & ~shield;
}

}  // namespace
}  // namespace lume_cannon

void ProjectileLumeCannon::Describe(Fields<ProjectileLumeCannon>& f) {
    f.Base<Projectile>();
    FIELD(Style);
    FIELD(MeshObject);
    FIELD(Duration);
    FIELD(TimePerTick);
    FIELD(OneDamageTickOnly);
    FIELD(Speed);
    FIELD(MaxRange);
    FIELD(FadeSpeed);
    FIELD(ZRAudioID);
    FIELD(ArcTemplate);
    FIELD(ArcCount);
    FIELD(ArcAttackDef);
    FIELD(ImpactEffects);
    FIELD(ImpactEffectRoot);
}

void ProjectileLumeCannon::Launch(AttackableObject& parent, const Shot& shot) {
    Projectile::Launch(parent, shot);
    Begin(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    m_beam = {.source = parent.GetRef(),
              .timeToLive = Duration,
              .animTimer = SharedRandom::Range(0.f, lume_cannon::kLatestStart)};
    ZRAudio::Play(ZRAudioID, shot.vFrom);

    const Renderer* renderer = MeshObject ? MeshObject->Get<Renderer>() : nullptr;
    if (renderer && renderer->SharedMaterial()) m_beam.initialColor = renderer->SharedMaterial()->MainColor();
    Effects::StopAndClear(ImpactEffects);
    Effects::Play(ImpactEffects);
    Show(0, /*hitting=*/false);
    if (MeshObject) MeshObject->SetActive(false);  // until its launcher has given it the barrel

    if (!ArcAttackDef) return;
    ArcAttackDef->GetAttackInfo(m_beam.arcAttack, m_flight.level);
    m_beam.arcAttack.NPCAttackID = shot.iNPCAttackID;
    m_beam.arcAttack.SourceUnitID = parent.UnitID;
    m_beam.arcAttack.SourceFaction = shot.sourceFaction;
}

void ProjectileLumeCannon::OnFrame(float dt) {
    bool hitting = false;
    if (m_flight.state == EState::Dead) {
        if (!Fade(m_beam.intensity, FadeSpeed, dt)) return ZRPoolManager::ReturnToPool(Object());
    } else if ((m_beam.timeToLive -= dt) <= 0 || !UnitOf(m_beam.source)) {
        Die();
    } else {
        hitting = Burn(dt);
    }
    Show(dt, hitting);
}

bool ProjectileLumeCannon::Burn(float dt) {
    using namespace lume_cannon;
    if (m_flight.launchTransform) Object().SetPosition(m_flight.launchTransform->Position());
    if (MeshObject) MeshObject->SetLocalPosition({});

    const Ray ray{Object().Position(), MeshObject ? MeshObject->Forward() : Object().Forward()};
    const std::optional<RayHit> hit = Physics::Raycast(
        ray, m_beam.length + kReachAhead, WithShieldIfBlocked(m_flight.collisionLayers, m_flight.attack.NPCAttackID));
    if (hit) {
        AttackableObject* unit = GetAttackable(hit->collider->Object());
        if (unit && m_beam.timeToTick <= 0) Tick(*unit, *hit);
        if (ArcCount > 0 && !std::exchange(m_beam.arcingDone, true)) DoArcing(hit->point, unit);
    }
    if (m_beam.ticking) m_beam.timeToTick = std::max(0.f, m_beam.timeToTick - dt);
    m_beam.length = std::min({m_beam.length + dt * Speed, hit ? hit->distance : MaxRange, MaxRange});
    return hit.has_value();
}

void ProjectileLumeCannon::Tick(AttackableObject& unit, const RayHit& hit) {
    m_beam.timeToTick = OneDamageTickOnly ? lume_cannon::kNever : TimePerTick;
    m_beam.ticking = !OneDamageTickOnly;
    AttackInfo attack = m_flight.attack;  // shield and armour change it, and the next tick is to be as strong
    attack.SetHit(hit, m_flight.from);
    if (PlayerShield* shield = GetShield(&unit)) shield->TestForBlock(attack);
    AttackableObjectManager::ApplyDamage(attack, &unit);
}

void ProjectileLumeCannon::DoArcing(Vec3 impact, const AttackableObject* firstHit) {
    const float reach = lume_cannon::ArcReach();
    m_candidates.clear();
    AttackableObjectManager::GetEnemyObjects(m_candidates);
    std::erase_if(m_candidates, [&](const AttackableObject* unit) {
        const float distance = glm::distance(unit->GetWorldTargetingCenterPos(0.5f), impact);
        const bool isEnemy = unit->Faction == FactionType::Zovov || unit->Faction == FactionType::Ulvek;
        return unit == firstHit || !isEnemy || distance <= lume_cannon::kShortestArc || distance >= reach;
    });

    for (int thrown = 0; thrown < ArcCount && !m_candidates.empty();) {
        const auto drawn = m_candidates.begin() + SharedRandom::Range(0, static_cast<int>(m_candidates.size()));
        AttackableObject& unit = **drawn;
        m_candidates.erase(drawn);
        if (!unit.GetRef()->IsValid()) continue;  // an earlier arc's victim has taken it along
        ++thrown;

        const Vec3 centre = unit.GetWorldTargetingCenterPos(0.5f);
        SceneObject* effect = Effects::Spawn(ArcTemplate, impact);
        if (auto* arc = effect ? effect->Get<LightningArc>() : nullptr) arc->Init(impact, centre);
        if (!ArcAttackDef) continue;
        AttackInfo attack = m_beam.arcAttack;
        attack.SetHit({.point = centre, .normal = Math::Normalized(impact - centre)}, impact);
        AttackableObjectManager::ApplyDamage(attack, &unit);
    }
}

void ProjectileLumeCannon::Show(float dt, bool hitting) {
    using namespace lume_cannon;
    for (ParticleEmitter* emitter : ImpactEffects)
        if (emitter) emitter->emitting = hitting;
    if (!MeshObject) return;

    const float length = m_beam.length;
    MeshObject->SetLocalScale({Vec2(MeshObject->LocalScale()), length});
    MeshObject->SetActive(length > 0);
    if (ImpactEffectRoot) {
        ImpactEffectRoot->SetLocalPosition({Vec2(MeshObject->LocalPosition()), length});
        ImpactEffectRoot->SetLocalRotation(MeshObject->LocalRotation());
    }

    Renderer* renderer = MeshObject->Get<Renderer>();
    if (!renderer) return;
    const bool lightning = Style == EStyle::Lightning;
    if (lightning) renderer->values.SetFloat("_AnimTime", m_beam.animTimer += dt);
    const float repeats = length * (lightning ? kLightningRepeatsPerMetre : kLaserRepeatsPerMetre);
    renderer->values.SetVector("_Control", {repeats, 2 * length, 2 * length, m_beam.intensity});
    renderer->values.SetColor("_Color", m_beam.initialColor.WithAlpha(m_beam.initialColor.a * m_beam.intensity));
}
